/*
 * Builds the library's exceptions and compares their codes, messages, histories and message bits
 * with what a user should read. The fixture installs a locale that answers a number with the same
 * number in angle brackets, so an expected text shows which parts came from the locale and which
 * from the exception itself. Other tests copy and throw through the base interface, join an
 * exception and its causes into one sentence, and check file access on real files whose
 * permissions change on the way.
 */
#include <rovan/errors/vxMachineSimulatorException.h>
#include <rovan/errors/vxRovanDefaultExceptionHandler.h>
#include <rovan/errors/vxRovanParameterException.h>
#include <rovan/errors/vxRovanTimeBasedException.h>
#include <rovan/messages/vxRovanResource.h>

#include <misc/core/numbertext.h>

#include <tests/support/ChildProcess.h>
#include <tests/support/Exceptions.h>
#include <tests/support/Files.h>
#include <tests/support/TemporaryFolder.h>

#include <gmock/gmock.h>

#include <filesystem>

namespace
{

using namespace exceptions;
namespace fs = std::filesystem;
using misc::vxException;
using misc::vxstring;
using rovan::vxMachineSimulatorException;

/// Has a text for each number below 1000: "<5>".
struct NumberingLocale final : interact::vxLocaleIntf
{
    vxstring GetMsg(const vxstring&, unsigned int number) override
    {
        // An empty answer means that the locale lacks the message, and the exception then falls
        // back on the text given beside the number: 5 with "text" reads as the bracketed 5, but
        // 65000 with "text" reads as "text".
        return number < 1000 ? u"<" + misc::ToString(number) + u">" : vxstring();
    }
    int MsgBox(const vxstring&, const vxstring&, unsigned int) override { return 0; }
};

struct vxRovanExceptionTest : testing::Test
{
    vxRovanExceptionTest() { rovan::vxRovanResource::SetInstance(misc::MakeAutoPointer<NumberingLocale>()); }
    // The locale is not tied to one exception, so it has to be taken away here, or later tests in
    // the same process could read bracketed numbers.
    ~vxRovanExceptionTest() override { rovan::Messages::SetInstance(nullptr); }
};

TEST_F(vxRovanExceptionTest, CanBeReadAfterAMove)
{
    const vxException cause(3, u"cause");
    // Number 0 marks literal text, so "a" is shown as it stands. The locale has a text for 8, so
    // "unused" must not appear.
    vxRovanException source(7, {{0, u"a"}, {8, u"unused"}}, &cause);
    const vxRovanException taken = std::move(source);
    // Reading the source after the move is the point here: message, code and history must survive
    // in it, while its bits go to the new object.
    EXPECT_EQ(source.GetMessage(), u"a<8>");
    EXPECT_EQ(source.GetErrorCode(), 7);
    EXPECT_EQ(source.GetHistory(), taken.GetHistory());
    EXPECT_TRUE(source.GetMessageBits().empty());
    EXPECT_EQ(taken.GetMessageBits().size(), 2);

    vxRovanException kept = taken;
    vxRovanException& same = kept;
    // Both names stand for one object. An assignment that took the bits and then emptied its
    // source would lose them, which the untouched copy in "taken" would show.
    kept = std::move(same);
    EXPECT_EQ(kept.GetMessageBits(), taken.GetMessageBits()) << "moved onto itself";
}

TEST_F(vxRovanExceptionTest, SpeaksTheUsersLanguage)
{
    NumberingLocale ofParameters;
    const struct
    {
        // Rows built from derived classes are held as the plain base, so the comparison covers
        // what the base itself keeps and not what a derived class might add.
        vxRovanException error;
        // Not simply the first number in the message: the state exception starts with text 60 but
        // has code 61, and the duplicated key binding shows texts 86 and 87 but has code 0.
        std::uint32_t code;
        // For toolpath syntax errors the first argument is shown after text 68, and the second
        // picks the closing text, whose number is also the code: 625001 ends in 73, 625011 in 82.
        // An unknown enumerator adds no text of its own, so access mode 3 stops after text 63,
        // where Write goes on with 65.
        const char16_t* message;
    } cases[] = {
        {{0, u"text"}, 0, u"text"},
        {{5, u"text"}, 5, u"<5>"},
        {{65000, u"text"}, 65000, u"text"},
        {{7, {{0, u"a"}, {8, u"unused"}, {65000, u"b"}}}, 7, u"a<8>b"},
        {vxRovanStateException(u"Idle", u"Run"), 61, u"vxRovanStateException[<60>Run<61>Idle]"},
        {vxFileAccessException(u"a.xml", vxFileAccessException::Write), 62, u"<62>a.xml<63><65>"},
        {vxFileAccessException(u"a.xml", vxFileAccessException::accessMode(3)), 62, u"<62>a.xml<63>"},
        {vxRovanConfigMismatchException(u"A", vxRovanConfigMismatchException::ValueSet),
         83,
         u"<83>.<84>: A<85>: VALUE_SET."},
        {vxRovanInitializationException(vxRovanInitializationException::ResourceFileMissing), 91, u"<89>.<91>"},
        {vxRovanParameterException(vxRovanParameterException::UnknownSimulationMetrics, ofParameters), 156, u"<156>"},
        {vxRovanTimeBasedException(vxRovanTimeBasedException::InfiniteTime), 170, u"<170>"},
        {vxRovanUIBindingsException(vxRovanUIBindingsException::DuplicatedBinding), 0, u"<86><87>"},
        {vxRovanToolPathFormatSyntaxException(12, 625001), 73, u"<71><68>12<73>"},
        {vxRovanToolPathFormatSyntaxException(12, 625002), 71, u"<71><68>12<71>"},
        {vxRovanToolPathFormatSyntaxException(12, 625011), 82, u"<71><68>12<82>"},
        {vxRovanToolPathFormatSyntaxException(12, 625017), 98, u"<71><68>12<98>"},
        {vxRovanToolPathFormatSemanticException(), 72, u"<72>Semantical error"},
        {vxMachineSimulatorException(vxMachineSimulatorException::DuplicateId), 48, u"<48>"},
        {vxMachineSimulatorException(vxMachineSimulatorException::DuplicateId, u"X"), 48, u"<48> (X)"},
        // Causes that hosts of another version may know.
        {vxRovanParameterException(vxRovanParameterException::cause(9), ofParameters), 0, u""},
        {vxRovanTimeBasedException(vxRovanTimeBasedException::cause(9)), 0, u""},
        {vxMachineSimulatorException(vxMachineSimulatorException::Cause(9), u"X"), 0, u" (X)"},
    };
    for (const auto& each : cases)
    {
        EXPECT_EQ(each.error.GetMessage(), each.message);
        EXPECT_EQ(each.error.GetErrorCode(), each.code) << each.error.GetMessage().ToAscii();
    }
}

TEST_F(vxRovanExceptionTest, CopiesKeepTheirClass)
{
    const vxRovanStateException error(u"Idle", u"Run");
    const auto copy = error.GetCopy();
    try
    {
        // A copy cut down to its base would miss the handler below and leave the test as an
        // uncaught exception, which GoogleTest reports as a failure.
        copy->Throw();
    }
    catch (const vxRovanStateException& thrown)
    {
        EXPECT_EQ(thrown.GetStateName(), u"Idle");
        EXPECT_EQ(thrown.GetMessageBits(), error.GetMessageBits());
    }
}

TEST_F(vxRovanExceptionTest, IsToldInASentence)
{
    // Generic, so that each exception reaches the handler with its own static type and not as a
    // common base.
    const auto tell = [](const auto& error)
    { return vxRovanDefaultExceptionHandler::BuildCompleteErrorMessage(error); };
    const vxException cause(0, u"cause");
    EXPECT_EQ(tell(vxException(0, u"text", &cause)), u"text:\n cause");
    // No bracketed numbers are expected from here on, although the fixture's locale is installed:
    // these sentences are worded in English regardless of it.
    EXPECT_EQ(tell(vxRovanStateException(u"Idle", u"Run")), u"Operation: Run is not supported in the state: Idle");
    EXPECT_EQ(tell(vxFileAccessException(u"a.xml", vxFileAccessException::Write)),
              u"Couldn't open file: a.xml in Write mode");
    // Values that name no mode: one negative, one small and one far out, 1048576. The sentence
    // must break off after "in " where an unchecked table lookup would read out of bounds.
    for (const int unknown : {-1, 3, 1 << 20})
        EXPECT_EQ(tell(vxFileAccessException(u"a.xml", vxFileAccessException::accessMode(unknown))),
                  u"Couldn't open file: a.xml in ");
    // The three spaces before the bracket are the one that ends the message, the one put between
    // entries, and the one that opens the history's first entry.
    EXPECT_EQ(tell(rovan::vxRovanMachDefException(10, u"Z2")),
              u"No element with specified name defined in machine kinematics.   ( Z2 )");
    EXPECT_EQ(tell(vxRovanUIBindingsException(vxRovanUIBindingsException::DuplicatedBinding)),
              u"Key binding error:  duplicated binding");
    EXPECT_EQ(vxRovanToolPathFormatException(3, 7).GetMessage(), u"Toolpath format error. Line: 3, column: 7");
}

TEST_F(vxRovanExceptionTest, TellsAMissingFileFromOneThatCantBeUsed)
{
    const tests::TemporaryFolder folder;
    const vxstring file = (folder.Path() / "machine.xml").string();
    for (const auto check : {&vxFileAccessException::CheckReadable, &vxFileAccessException::CheckWritable})
    {
        // A folder counts as a missing file too, with code 0 and its path in the text.
        EXPECT_THAT([&] { check(folder.Path().string()); },
                    tests::Raises(0, u"File does not exist: " + vxstring(folder.Path().string())));
        EXPECT_THAT([&] { check(file); }, tests::Raises(0, u"File does not exist: " + file));
    }

    tests::WriteBytes(folder.Path() / "machine.xml", "\xEF\xBB\xBF<machine/>");
    EXPECT_NO_THROW(vxFileAccessException::CheckReadable(file));
    EXPECT_NO_THROW(vxFileAccessException::CheckWritable(file));

    // The folder stays open to other users, so they can still see that the file exists. The
    // failure must therefore be the access error 62 and not the missing file's code 0.
    fs::permissions(folder.Path(), fs::perms(0755));
    fs::permissions(folder.Path() / "machine.xml", fs::perms(0));
    const auto check = [&]
    {
        EXPECT_THAT([&] { vxFileAccessException::CheckReadable(file); }, tests::Raises<vxFileAccessException>(62));
        EXPECT_THAT([&] { vxFileAccessException::CheckWritable(file); }, tests::Raises<vxFileAccessException>(62));
    };
    // Root may open a file whatever its permission bits say, so under such an account the check
    // would prove nothing unless it ran as an ordinary user.
    EXPECT_EQ(tests::ErrorOfOrdinaryUser(check), 0);
}

} // namespace
