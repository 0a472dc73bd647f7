/*
 * Checks where message texts come from and how message boxes are answered. The default locale
 * looks in a text file or a resource library, set for all locales by the static InitResource, and
 * falls back to built-in texts. The silent one shows no box: it answers by the type of the box and
 * either writes the text to its logger or collects it as an exception with a history. It takes its
 * texts from another locale, if it has one.
 */
#include <misc/core/codes.h>
#include <misc/core/numbertext.h>
#include <misc/core/vxException.h>
#include <misc/messages/vxLocaleDefault.h>
#include <misc/messages/vxLocaleSilentMsgBox.h>
#include <misc/messages/vxResource.h>

#include <platform/messagebox.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Files.h>
#include <tests/support/ResourceModules.h>
#include <tests/support/TemporaryFolder.h>

#include <gmock/gmock.h>

namespace
{

using interact::vxLocaleDefault;
using interact::vxLocaleSilentMsgBox;
using misc::vxException;
using misc::vxstring;
using tests::Raises;

struct vxLocaleDefaultTest : testing::Test
{
    /// As in a fresh process: a text file is wanted, and there is none.
    vxLocaleDefaultTest()
    {
        // The chosen file outlives the locale objects, so each test starts by reloading an empty
        // one in place of what an earlier test left.
        vxLocaleDefault::InitResource(vxLocaleDefault::TextFile, Write("empty", ""), true);
        misc::vxResource::Clear();
    }
    [[nodiscard]] vxstring Write(const char* name, const std::string& content) const
    {
        tests::WriteBytes(folder.Path() / name, content);
        return (folder.Path() / name).string();
    }
    [[nodiscard]] vxstring WriteLibrary(const char* name, const char16_t* text) const
    {
        return Write(name, tests::MakeMessageLibrary("#1#ErrorMessages#116#", 0, {{1, text}}));
    }

    const tests::TemporaryFolder folder;
    vxLocaleDefault locale;
};

TEST_F(vxLocaleDefaultTest, FallsBackToTheBuiltInTexts)
{
    EXPECT_EQ(locale.GetMsg(u"ErrorMessages", 116), u"No operation is defined");
    EXPECT_THAT([&] { locale.GetMsg(u"ErrorMessages", 4'000'000); }, Raises(0, u"The resource file was not setup."));

    // 116 comes from the file. 64 stands there without a text and 118 not at all, so both fall
    // back to the built-in ones, while 5 gives an empty text.
    vxLocaleDefault::InitResource(vxLocaleDefault::TextFile, Write("texts", "[ErrorMessages]\n116 Leer\n64\n5"), false);
    EXPECT_EQ(locale.GetMsg(u"ErrorMessages", 116), u"Leer");
    EXPECT_EQ(locale.GetMsg(u"ErrorMessages", 64), u"READ mode"); // nobody has translated it
    EXPECT_EQ(locale.GetMsg(u"ErrorMessages", 5), u"");
    EXPECT_EQ(locale.GetMsg(u"ErrorMessages", 118), u"Rovan core is not initialized!");
    EXPECT_THAT([&] { locale.GetMsg(u"Other", 1); }, Raises(0, u"The requested section (Other) doesn't exist!"));
}

TEST_F(vxLocaleDefaultTest, KeepsItsFileUnlessToldToReload)
{
    const auto text = [&] { return locale.GetMsg(u"ErrorMessages", 116); };
    const auto use = [](unsigned int kind, const vxstring& file, bool reload)
    { vxLocaleDefault::InitResource(kind, file, reload); };

    const vxstring missing = folder.Path().string() + "/missing";
    const vxstring other = Write("other", tests::MakeResourceModule({}));
    EXPECT_THAT([&] { use(vxLocaleDefault::ResourceLibrary, missing, true); }, Raises(misc::codes::CantLoadFile));
    // This module is there but holds no resources, so it fails with another code than the file
    // that can't be loaded.
    EXPECT_THAT([&] { use(vxLocaleDefault::ResourceLibrary, other, false); }, Raises(misc::codes::ResourceNotFound));
    use(vxLocaleDefault::ResourceLibrary, WriteLibrary("first", u"first"), false); // those before were none to keep
    EXPECT_EQ(text(), u"first");
    // Without reload the library in use stays, and the new one is ignored without an error.
    use(vxLocaleDefault::ResourceLibrary, WriteLibrary("second", u"second"), false);
    EXPECT_EQ(text(), u"first");
    use(vxLocaleDefault::ResourceLibrary, WriteLibrary("second", u"second"), true);
    EXPECT_EQ(text(), u"second");

    EXPECT_THAT([&] { use(vxLocaleDefault::TextFile, missing, false); }, Raises(0));
    // Taken without reload although a library is in use.
    use(vxLocaleDefault::TextFile, Write("texts", "[ErrorMessages]\n116 Leer"), false);
    EXPECT_EQ(text(), u"Leer");
    use(vxLocaleDefault::ResourceLibrary, WriteLibrary("third", u"third"), false);
    EXPECT_EQ(text(), u"Leer"); // there is a library already, so nothing changes
    EXPECT_THAT([&] { use(2, u"", true); }, Raises(0, u"Enum value undefined. Please revisit code."));
}

TEST(vxLocaleDefault, AsksAQuestionWithHelpAsCancelTryAgainContinue)
{
    // Takes the place of the real message box: it records the type it was asked to show and
    // returns the answer set beforehand.
    struct Asked : vxLocaleDefault
    {
        int MessageBox(const vxstring&, const vxstring&, unsigned int type) override
        {
            shown = type;
            return answer;
        }
        int answer = 0;
        unsigned int shown = 0;
    };
    struct Case
    {
        unsigned int type;
        unsigned int shown;
        int pressed;
        int answer;
    };
    using namespace platform;
    constexpr unsigned int Warning = 0x30;
    // With help among the buttons they become cancel, try again and continue, while other bits
    // such as Warning stay. Cancel then counts as no, and try again or retry as yes. With
    // WithoutFocus the type and the answer pass unchanged, help included.
    const Case cases[] = {
        {ButtonsYesNo, ButtonsYesNo, AnswerCancel, AnswerCancel},
        {ButtonHelp, ButtonsCancelTryContinue, AnswerCancel, AnswerNo},
        {ButtonHelp | ButtonsOkCancel | Warning, ButtonsCancelTryContinue | Warning, AnswerTryAgain, AnswerYes},
        {ButtonHelp | ButtonsYesNo, ButtonsCancelTryContinue, AnswerRetry, AnswerYes},
        {ButtonHelp, ButtonsCancelTryContinue, AnswerContinue, AnswerContinue},
        {ButtonHelp | WithoutFocus, ButtonHelp | WithoutFocus, AnswerCancel, AnswerCancel},
    };
    Asked locale;
    for (const Case& each : cases)
    {
        locale.answer = each.pressed;
        EXPECT_EQ(locale.MsgBox(u"text", u"caption", each.type), each.answer) << each.type;
        EXPECT_EQ(locale.shown, each.shown) << each.type;
    }
}

TEST(vxLocaleSilentMsgBox, RefusesAndKeepsWhatNobodyRead)
{
    vxLocaleSilentMsgBox locale(nullptr, nullptr);
    EXPECT_TRUE(locale.GetCollectedMessages().IsNull());

    // High bits don't change the answer: 0x4004 gives 7 as 4 does, and 0xC000 gives 1 as 0 does.
    constexpr std::pair<unsigned int, int> answers[] = {
        {0, 1}, {1, 2}, {2, 3}, {3, 2}, {4, 7}, {5, 2}, {6, 2}, {7, 2}, {0x4004, 7}, {0xC000, 1}};
    for (const auto& [type, answer] : answers)
        EXPECT_EQ(locale.MsgBox(misc::ToString(type), u"caption", type), answer) << type;

    // The last message, 0xC000 or 49152, is the exception itself. The others are its history,
    // newest first, from 0x4004 or 16388 at the front to 0 at the back.
    const vxException& collected = *locale.GetCollectedMessages();
    EXPECT_EQ(collected.GetMessage(), u"49152");
    ASSERT_EQ(collected.GetHistory().size(), std::size(answers) - 1);
    EXPECT_EQ(collected.GetHistory().front().second, u"16388");
    EXPECT_EQ(collected.GetHistory().back().second, u"0");
}

TEST(vxLocaleSilentMsgBox, WritesToItsLogger)
{
    struct Sink : misc::vxTxtOutputStream
    {
        // Keeps a reference, so the string has to outlive the logger and is declared before it.
        explicit Sink(vxstring& text) : written(text) {}
        void Write(const misc::vxWarningMessage&) override { FAIL(); }
        void Write(const vxstring& text) override { written += text; }
        vxstring& written;
    };
    vxstring written;
    const auto logger = misc::MakeAutoPointer<misc::vxLogger>(misc::MakeAutoPointer<Sink>(written));
    vxLocaleSilentMsgBox locale(nullptr, logger);
    // With a logger, each text is written with a line break after it and nothing is collected.
    locale.MsgBox(u"first", u"caption", 0);
    locale.MsgBox(u"second", u"caption", 0);
    EXPECT_EQ(written, u"first\nsecond\n");
    EXPECT_TRUE(locale.GetCollectedMessages().IsNull());
}

TEST(vxLocaleSilentMsgBox, GetsTextsFromTheLocaleItHas)
{
    // Without a locale to ask, the result is a warning that names the number and the section, not
    // an exception.
    vxLocaleSilentMsgBox alone(nullptr, nullptr);
    EXPECT_EQ(alone.GetMsg(u"ErrorMessages", 5206),
              u"Warning! The message with the specified number and section can not be retrieved because the "
              u"localization handler is not initialized: 5206, ErrorMessages");
    // The silent locale passes the request on to the one it was given, here with no file needed
    // for a built-in text.
    vxLocaleSilentMsgBox decorating(misc::MakeAutoPointer<vxLocaleDefault>(), nullptr);
    EXPECT_EQ(decorating.GetMsg(u"ErrorMessages", 63), u" in ");
}

} // namespace
