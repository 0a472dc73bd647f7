/*
 * Drives an automaton that calls a function for each output symbol, with a reader of comma-ended
 * numbers as the example. Read feeds bytes to ProcessSymbol, the description turns each byte into
 * an output symbol, and the function bound to that symbol's name changes the reader. Functions
 * have to be bound, by registration or through the constructor, before their symbols arrive, or
 * reading raises an exception.
 */
#include <misc/automata/vxFunctionalAsciiFSM.h>

#include <tests/support/AutomatonDescription.h>
#include <tests/support/Exceptions.h>

#include <gmock/gmock.h>

#include <sstream>

using misc::vxFunctionalAsciiFSM;
using tests::Raises;

namespace
{

/// Reads whole numbers that commas end.
class NumberReader : public vxFunctionalAsciiFSM
{
public:
    explicit NumberReader(Function function = nullptr) : NumberReader(std::istringstream(Description), function) {}

    void Read(std::string_view text)
    {
        for (const char symbol : text)
            ProcessSymbol(static_cast<unsigned char>(symbol));
    }

    static void AddDigit(vxFunctionalAsciiFSM& automaton)
    {
        int& number = static_cast<NumberReader&>(automaton).m_number;
        // With 1 already read, the symbol '2' gives 10 * 1 + '2' - '0' = 12.
        number = 10 * number + automaton.GetCurrentSymbol() - '0';
    }
    static void Store(vxFunctionalAsciiFSM& automaton)
    {
        auto& reader = static_cast<NumberReader&>(automaton);
        // Starting again from 0 makes the empty field in "7,,305" come out as 0.
        reader.numbers.push_back(std::exchange(reader.m_number, 0));
    }

    std::vector<int> numbers;

private:
    NumberReader(std::istringstream description, Function function) : vxFunctionalAsciiFSM(description, true, function)
    {
    }

    // The output symbol indexes outputNames: digits give 0, a comma 1, and "?" gives 2, which lies
    // past the last name.
    static inline const std::string Description =
        tests::AutomatonDescription{
            .stateCount = 2,
            .errorState = 1,
            .transitions = {{0, "0123456789", 0}, {0, ",", 0}, {0, "?", 0}},
            .outputs = {{0, "0123456789", {0}}, {0, ",", "\1"}, {0, "?", "\2"}},
            .outputNames = {"{AddDigit}", "{Store}"},
        }
            .ToSparse();

    int m_number = 0;
};

TEST(vxFunctionalAsciiFSM, CallsTheFunctionOfEachOutputSymbol)
{
    NumberReader reader;
    EXPECT_TRUE(reader.RegisterFunction("AddDigit", NumberReader::AddDigit));
    EXPECT_TRUE(reader.RegisterFunction("Store", NumberReader::Store));
    // The final 4 is not stored, because no comma follows it.
    reader.Read("12,7,,305,4");
    EXPECT_THAT(reader.numbers, testing::ElementsAre(12, 7, 0, 305));
}

TEST(vxFunctionalAsciiFSM, BeginsWithTheGivenFunction)
{
    // Store is not registered here; the comma reaches it through the constructor's argument.
    NumberReader reader(NumberReader::Store);
    EXPECT_TRUE(reader.RegisterFunction("AddDigit", NumberReader::AddDigit));
    reader.Read("12,");
    EXPECT_THAT(reader.numbers, testing::ElementsAre(12));
}

TEST(vxFunctionalAsciiFSM, KnowsNoOtherNames)
{
    NumberReader reader;
    // A name has to match as a whole, without braces and in the same case; a refused one leaves
    // {Store} undefined.
    for (const char* name : {"{Store}", "store", "Stor", ""})
        EXPECT_FALSE(reader.RegisterFunction(name, NumberReader::Store)) << name;
    EXPECT_THAT([&] { reader.Read(","); }, Raises(0, u"Function {Store} is not defined"));
    EXPECT_THAT([&] { reader.Read("?"); }, Raises(0, u"Function 2 is not defined")) << "it has no name";
}

} // namespace
