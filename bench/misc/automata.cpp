// Counts the numbers in a text of 16 MB: with an automaton, beside a loop written for it and std::regex.

#include <misc/automata/vxSyntaxChecker.h>

#include <tests/support/AutomatonDescription.h>

#include <benchmark/benchmark.h>

#include <iterator>
#include <regex>
#include <sstream>

namespace
{

// Each line below has 32 characters with its newline, so 500,000 lines make 16,000,000 bytes.
constexpr std::size_t LineCount = 500'000;
// Three numbers stand in each line, which makes 1,500,000 in all. Whoever changes the line in
// GetText has to change this factor too, or Measure reports a miscount.
constexpr std::size_t NumberCount = 3 * LineCount;
// The loop and the regular expression below spell out the same set of characters. The three have
// to agree, or their counts no longer mean the same.
const std::string Digits = "+-.0123456789Ee";

// Builds the text on the first call and hands out the same one afterwards. Measure calls it ahead
// of its loop, so building is not timed.
const std::string& GetText()
{
    static const std::string text = []
    {
        std::string lines;
        for (std::size_t count = 0; count < LineCount; ++count)
            lines += "    vx 123.456 -78.901 1.25e+01\n";
        return lines;
    }();
    return text;
}

/// State 0 lies outside the numbers, state 1 in one. Each number emits one symbol.
std::string MakeDescription()
{
    // Together with Digits this covers each character of the text, so the four transitions below
    // are enough for the whole run.
    const std::string others = " vx\n";
    // The output hangs on the step from state 0 to state 1 alone. For "123.456" the symbol comes
    // with the 1, and the other six characters stay in state 1 without output.
    return tests::AutomatonDescription{
        .stateCount = 3,
        .errorState = 2,
        .transitions = {{0, others, 0}, {0, Digits, 1}, {1, Digits, 1}, {1, others, 0}},
        .outputs = {{0, Digits, {0}}},
        .outputNames = {"{Number}"},
    }
        .ToSparse();
}

template <class Automaton>
class Counter : public Automaton
{
public:
    using Automaton::Automaton;

    // The callback gets the base class. The cast down holds because Run registers the function
    // only with an automaton that is itself a Counter.
    static void CountNumber(misc::vxFunctionalAsciiFSM& automaton) { ++static_cast<Counter&>(automaton).count; }

    std::size_t count = 0;
};

// Checks the result in each iteration, so a way of counting that is fast but wrong shows up as an
// error and not as a good time.
template <class Count>
void Measure(benchmark::State& state, const Count& count)
{
    const std::string& text = GetText();
    for ([[maybe_unused]] const auto _ : state)
        if (count(text) != NumberCount)
            state.SkipWithError("miscounted");
    state.SetBytesProcessed(static_cast<std::int64_t>(state.iterations() * text.size()));
}

// Registers the callback before the first symbol, since numbers passed before that would not be
// counted. The cast keeps characters from turning negative where char is signed.
template <class Automaton>
std::size_t Run(Automaton& automaton, const std::string& text)
{
    automaton.RegisterFunction("Number", Automaton::CountNumber);
    for (const char symbol : text)
        automaton.ProcessSymbol(static_cast<unsigned char>(symbol));
    return automaton.count;
}

void FunctionalAutomaton(benchmark::State& state)
{
    Measure(state,
            [](const std::string& text)
            {
                std::istringstream description(MakeDescription());
                // A new automaton for each iteration starts with a count of 0. Making and reading
                // the description is therefore part of the time.
                Counter<misc::vxFunctionalAsciiFSM> automaton(description, true, nullptr);
                return Run(automaton, text);
            });
}
BENCHMARK(FunctionalAutomaton)->Unit(benchmark::kMillisecond);

void SyntaxChecker(benchmark::State& state)
{
    Measure(state,
            [](const std::string& text)
            {
                std::istringstream description(MakeDescription());
                Counter<misc::vxSyntaxChecker> checker(description, misc::vxstring());
                return Run(checker, text);
            });
}
BENCHMARK(SyntaxChecker)->Unit(benchmark::kMillisecond);

// Counts the places where a number begins. In " -78.901 " only the minus has a character outside a
// number before it, so the count rises once.
void HandWrittenLoop(benchmark::State& state)
{
    Measure(state,
            [](const std::string& text)
            {
                std::size_t count = 0;
                bool wasNumber = false;
                for (const char symbol : text)
                {
                    const bool isNumber = (symbol >= '0' && symbol <= '9') || symbol == '.' || symbol == '-' ||
                                          symbol == '+' || symbol == 'e' || symbol == 'E';
                    if (isNumber && !wasNumber)
                        ++count;
                    wasNumber = isNumber;
                }
                return count;
            });
}
BENCHMARK(HandWrittenLoop)->Unit(benchmark::kMillisecond);

void Regex(benchmark::State& state)
{
    Measure(state,
            [](const std::string& text)
            {
                // Compiled in each iteration, as the automata are built in each. The plus is
                // greedy, so a whole run of number characters is one match.
                const std::regex number("[-+.0-9Ee]+", std::regex::optimize);
                const std::sregex_iterator begin(text.begin(), text.end(), number);
                return static_cast<std::size_t>(std::distance(begin, std::sregex_iterator()));
            });
}
BENCHMARK(Regex)->Unit(benchmark::kMillisecond);

} // namespace
