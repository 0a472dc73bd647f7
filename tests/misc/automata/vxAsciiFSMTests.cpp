/*
 * Tests an automaton that is built from a binary description and then fed one byte at a time.
 * AutomatonDescription yields the bytes in a sparse or a dense form, and the parameterized tests
 * run once for each, so both must behave alike. Recorder turns the calls of the hooks into text,
 * which lets a test compare their order and arguments at once. Further tests cut the bytes short
 * or damage their numbers and expect a certain error code.
 */
#include <misc/automata/vxAsciiFSM.h>
#include <misc/core/codes.h>

#include <tests/support/AutomatonDescription.h>
#include <tests/support/Exceptions.h>

#include <gmock/gmock.h>

#include <sstream>

using namespace std::string_literals;
using tests::AutomatonDescription;
using tests::Pack;
using tests::Raises;

namespace
{

/// Writes down what the hooks are told.
class Recorder : public misc::vxAsciiFSM
{
public:
    using vxAsciiFSM::GetSpecification;
    using vxAsciiFSM::vxAsciiFSM;

    std::string log;

private:
    void OnSymbol(unsigned char symbol) override
    {
        // Ends without a line break, because the outputs follow on the same line and OnTransition
        // closes it. The current state is already the new one here: the step from 1 to 2 is logged
        // as in 2.
        log += std::to_string(GetPreviousSymbol()) + " " + std::to_string(symbol) + " in " +
               std::to_string(GetCurrentState()) + ":";
    }
    void OnOutput(unsigned char output) override { log += " !" + std::to_string(output); }
    void OnTransition(std::uint16_t previous, unsigned char symbol, std::uint16_t next) override
    {
        log += " " + std::to_string(previous) + "-" + std::to_string(symbol) + "-" + std::to_string(next) + "\n";
    }
};

Recorder MakeRecorder(const std::string& description, bool isSparse)
{
    std::istringstream stream(description);
    // The stream ends with this function, so the automaton must have taken all it needs from it
    // while being constructed.
    return {stream, isSparse};
}

/// Feeds the text and gives the states to which it led.
std::vector<int> Feed(misc::vxAsciiFSM& automaton, const std::string& text)
{
    std::vector<int> states;
    for (const char symbol : text)
        states.push_back(automaton.ProcessSymbol(static_cast<unsigned char>(symbol)));
    return states;
}

class vxAsciiFSMTest : public testing::TestWithParam<bool>
{
protected:
    static std::string Store(const AutomatonDescription& description)
    {
        // GetParam works only while a parameterized test runs. The tests pass the same parameter
        // to the automaton, which has to expect the form that was stored.
        return GetParam() ? description.ToSparse() : description.ToDense();
    }
};
INSTANTIATE_TEST_SUITE_P(Forms, vxAsciiFSMTest, testing::Bool(),
                         [](const auto& form) { return form.param ? "Sparse" : "Dense"; });

TEST_P(vxAsciiFSMTest, TellsTheHooksOfEachStep)
{
    // Symbols without a transition lead to the error state 3: x does so from state 2, and y stays
    // there. The error state can be left like others, as r leads back to 1.
    const AutomatonDescription description = {
        .stateCount = 4,
        .initialState = 1,
        .errorState = 3,
        .transitions = {{1, "ab", 2}, {2, "\xFF", 1}, {3, "r", 1}},
        .outputs = {{1, "b", "\2\xFE\2"}, {3, "r", "\1"}},
    };
    Recorder automaton = MakeRecorder(Store(description), GetParam());
    EXPECT_EQ(automaton.GetCurrentState(), 1);
    // Before the first step the previous state is the error state, and the previous symbol is 0,
    // as the first line of the log shows.
    EXPECT_EQ(automaton.GetPreviousState(), 3);

    // Octal, since an octal escape ends after three digits. A hexadecimal one would take the b
    // that follows as another digit.
    EXPECT_THAT(Feed(automaton, "a\377bxyra"), testing::ElementsAre(2, 1, 2, 3, 3, 1, 2));
    EXPECT_EQ(automaton.log,
              "0 97 in 2: 1-97-2\n"
              "97 255 in 1: 2-255-1\n"
              "255 98 in 2: !2 !254 !2 1-98-2\n"
              "98 120 in 3: 2-120-3\n"
              "120 121 in 3: 3-121-3\n"
              "121 114 in 1: !1 3-114-1\n"
              "114 97 in 2: 1-97-2\n");
}

TEST_P(vxAsciiFSMTest, LetsLaterRecordsWin)
{
    // Records apply in order, each to all of its symbols. So a keeps state 1, b goes from 1 to 2,
    // and c from 1 to 3. The later, empty output of b removes the one it shared with a.
    const AutomatonDescription description = {
        .stateCount = 4,
        .errorState = 3,
        .transitions = {{0, "abc", 1}, {0, "b", 2}, {0, "c", 3}},
        .outputs = {{0, "ab", "\1"}, {0, "b", ""}},
    };
    const std::pair<const char*, const char*> cases[] = {
        {"a", "0 97 in 1: !1 0-97-1\n"},
        {"b", "0 98 in 2: 0-98-2\n"},
        {"c", "0 99 in 3: 0-99-3\n"},
    };
    for (const auto& [text, log] : cases)
    {
        Recorder automaton = MakeRecorder(Store(description), GetParam());
        Feed(automaton, text);
        EXPECT_EQ(automaton.log, log);
    }
}

TEST_P(vxAsciiFSMTest, LeavesWhatFollowsTheDescription)
{
    // The automaton must stop right after the description. If it read ahead, letters of the rest
    // would be missing.
    std::istringstream stream(Store({.stateCount = 1, .outputNames = {"{A}", "{B}"}}) + "rest");
    const Recorder automaton(stream, GetParam());
    std::string rest;
    stream >> rest;
    EXPECT_EQ(rest, "rest");
}

/// State n leads to n + 1 and emits the number of every second state.
AutomatonDescription MakeLargestDescription()
{
    AutomatonDescription description = {.stateCount = 65536};
    // States have 16-bit numbers, but their count, 65536, needs more bits. A 16-bit loop variable
    // would wrap to 0 and never reach it.
    for (std::uint32_t state = 0; state < description.stateCount; ++state)
    {
        const auto number = static_cast<std::uint16_t>(state);
        // For state 65535 the sum 65536 becomes 0 in 16 bits, so the last state leads back to the
        // first.
        description.transitions.push_back({number, "a", static_cast<std::uint16_t>(state + 1)});
        // The number is packed with its low byte first: state 65535 gives 32767, which the log
        // shows as 255 and 127.
        description.outputs.push_back({number, "a", Pack(static_cast<std::uint16_t>(number / 2))});
    }
    return description;
}

TEST_P(vxAsciiFSMTest, HoldsAsManyStatesAsHaveNumbers)
{
    Recorder automaton = MakeRecorder(Store(MakeLargestDescription()), GetParam());
    // Goes from state 0 to 65535. The log is then emptied, so that only the step back to 0 is
    // compared.
    Feed(automaton, std::string(65535, 'a'));
    automaton.log.clear();
    EXPECT_EQ(automaton.ProcessSymbol('a'), 0);
    EXPECT_EQ(automaton.log, "97 97 in 0: !255 !127 65535-97-0\n");
}

TEST(vxAsciiFSM, HasTheNamesOfADenseDescription)
{
    const std::string bytes = AutomatonDescription{.stateCount = 2, .outputNames = {"{A}"}}.ToDense();
    const Recorder automaton = MakeRecorder(bytes, false);
    const misc::vxOutputFSMSpecification& names = automaton.GetSpecification();
    EXPECT_THAT(names.stateNames, testing::ElementsAre("state 0", "state 1"));
    // One name for each value of a byte, so the last belongs to 255.
    EXPECT_EQ(names.symbolNames.size(), 256U);
    EXPECT_EQ(names.symbolNames.back(), "byte 255");
    EXPECT_THAT(names.outputNames, testing::ElementsAre("{A}"));
}

TEST_P(vxAsciiFSMTest, RefusesACutDescription)
{
    // Holds records of each kind, so that the cuts fall into all parts of the description.
    const std::string bytes = Store({
        .stateCount = 2,
        .errorState = 1,
        .transitions = {{0, "ab", 0}, {0, "c", 0}},
        .outputs = {{0, "ab", "\1\1"}},
        .outputNames = {"{A}", "{B}"},
    });
    // Each proper prefix, starting with no bytes at all, must fail with the same error. Only the
    // complete bytes, tried after the loop, are accepted.
    for (std::size_t length = 0; length < bytes.size(); ++length)
        EXPECT_THAT([&] { MakeRecorder(bytes.substr(0, length), GetParam()); },
                    Raises(misc::codes::UnexpectedEndOfInput))
            << length;
    EXPECT_NO_THROW(MakeRecorder(bytes, GetParam()));
}

TEST_P(vxAsciiFSMTest, RefusesStatesThatItDoesNotHave)
{
    // Two states have the numbers 0 and 1, so 2 is the first that does not exist. Each case uses
    // it in one place only. Without any states no number is valid, not even the initial one.
    const std::pair<const char*, AutomatonDescription> cases[] = {
        {"initial", {.stateCount = 2, .initialState = 2}},
        {"error", {.stateCount = 2, .errorState = 2}},
        {"from", {.stateCount = 2, .transitions = {{2, "a", 0}}}},
        {"to", {.stateCount = 2, .transitions = {{0, "a", 2}}}},
        {"output", {.stateCount = 2, .outputs = {{2, "a", "\1"}}}},
        {"none", {.stateCount = 0}},
    };
    for (const auto& [what, description] : cases)
        EXPECT_THAT([&] { MakeRecorder(Store(description), GetParam()); }, Raises(misc::codes::IndexOutOfBounds))
            << what;
}

TEST(vxAsciiFSM, RefusesDamagedNumbers)
{
    // The first four bytes are the number of states, here 2, with the low byte first. The suffix s
    // keeps the zero bytes, as a plain literal would end at the first of them.
    const std::string header = "\2\0\0\0\0\0\0\0\0\0"s;
    const std::string none = "\0\0\0\0"s;
    const std::string all = "\xFF\xFF\xFF\xFF";
    struct Case
    {
        const char* what;
        std::string bytes;
        std::uint32_t error;
        // Holds for the cases that say nothing else; the last two use the dense form.
        bool isSparse = true;
    };
    // Valid empty parts come before the damaged one. For the outputs, none stands for no classes
    // and again for no transitions, and then all claims 4,294,967,295 records. The bytes end
    // there, so the reader must report the early end. The case named class has one transition but
    // no class that it could refer to, which is a bad index instead.
    const Case cases[] = {
        {"states", all + header.substr(4), misc::codes::IndexOutOfBounds},
        {"classes", header + all, misc::codes::UnexpectedEndOfInput},
        {"length of a class", header + "\1\0\0\0"s + all + "abc", misc::codes::UnexpectedEndOfInput},
        {"transitions", header + none + all, misc::codes::UnexpectedEndOfInput},
        {"class", header + none + "\1\0\0\0\0\0\0\1\0\0"s, misc::codes::IndexOutOfBounds},
        {"outputs", header + none + none + all, misc::codes::UnexpectedEndOfInput},
        {"output names", header + none + none + none + all, misc::codes::UnexpectedEndOfInput},
        {"entries", header + all, misc::codes::UnexpectedEndOfInput, false},
        {"length of a name", header + none + all + "abc", misc::codes::UnexpectedEndOfInput, false},
    };
    for (const Case& each : cases)
        EXPECT_THAT([&] { MakeRecorder(each.bytes, each.isSparse); }, Raises(each.error)) << each.what;
}

} // namespace
