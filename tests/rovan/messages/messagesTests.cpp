/*
 * Checks where Messages takes its texts and answers from: the built-in English, an installed
 * locale, or both when the locale lacks a text. The locale, the logger and the automation switch
 * are shared by the whole process, so the fixture clears the locale before a test and resets all
 * three after it. Each test installs small locales or a log, calls Messages and then reads what
 * reached them.
 */
#include <rovan/messages/applicationlog.h>
#include <rovan/messages/vxRovanLocale.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/messages/vxRovanUtilsForAutomation.h>

#include <misc/core/vxException.h>

#include <platform/messagebox.h>

#include <tests/support/TemporaryFolder.h>

#include <gmock/gmock.h>

#include <thread>

namespace
{

using misc::MakeAutoPointer;
using misc::vxstring;
using rovan::Messages;

/// Answers every question with yes and remembers the last one.
struct AgreeingLocale final : interact::vxLocaleIntf
{
    vxstring GetMsg(const vxstring& section, unsigned int) override { return section; }
    int MsgBox(const vxstring& text, const vxstring& caption, unsigned int type) override
    {
        // The bar keeps caption and text apart, so a box without a caption is recorded as "|text".
        question = caption + u"|" + text;
        typeOfQuestion = type;
        return platform::AnswerYes;
    }

    vxstring question;
    unsigned int typeOfQuestion = 0;
};

struct Log final : misc::vxTxtOutputStream
{
    void Write(const misc::vxWarningMessage&) override {}
    void Write(const vxstring& text) override { written += text; }

    vxstring written;
};

struct MessagesTest : testing::Test
{
    MessagesTest() { Messages::SetInstance(nullptr); } // a simulation leaves its host's language behind
    ~MessagesTest() override
    {
        Messages::SetInstance(nullptr);
        rovan::SetApplicationLogger(nullptr);
        vxRovanUtilsForAutomation::SetAutomationEnabled(false);
    }
};

TEST_F(MessagesTest, SpeakEnglishBeforeThereIsALocale)
{
    EXPECT_EQ(Messages::GetMsg(u"ErrorMessages", 118), u"Rovan core is not initialized!");
    // A number without a text still gives the reader something to search for: the number and the
    // section follow a general sentence.
    EXPECT_EQ(Messages::GetMsg(u"ErrorMessages", 999999),
              rovan::vxRovanResource::GetWarningMessageForUnitializedLocalizationHandler() + u" 999999, ErrorMessages");
    // Nobody can be asked without a locale, and the answer is then No, so a caller doesn't
    // overwrite anything unasked.
    EXPECT_EQ(Messages::MsgBox(u"Overwrite the machine?", platform::ButtonsYesNo), platform::AnswerNo);
}

TEST_F(MessagesTest, BoxesAreLoggedAndNeverShownInAutomationMode)
{
    const auto locale = MakeAutoPointer<AgreeingLocale>();
    const auto log = MakeAutoPointer<Log>();
    rovan::vxRovanResource::SetInstance(locale);
    rovan::SetApplicationLogger(MakeAutoPointer<misc::vxLogger>(log));

    EXPECT_EQ(Messages::MsgBox(u"Really?", u"Simulator", platform::ButtonsYesNo), platform::AnswerYes);
    EXPECT_EQ(locale->question, u"Simulator|Really?");
    Messages::GetMsgAndDisplayMsgBox(u"vxRovan", 1);
    // The locale returns the section as the text, hence "vxRovan", and nothing stands before the
    // bar as no caption was given.
    EXPECT_EQ(locale->question, u"|vxRovan");
    EXPECT_EQ(locale->typeOfQuestion, 48u);

    vxRovanUtilsForAutomation::SetAutomationEnabled(true);
    // The locale would have answered Yes. The 0 is neither Yes nor No, and the recorded question
    // is still the one before.
    EXPECT_EQ(Messages::MsgBox(u"Again?", platform::ButtonsYesNo), 0);
    EXPECT_EQ(locale->question, u"|vxRovan");
    // Logging doesn't depend on the mode: the two boxes shown before automation was switched on
    // are there as well.
    EXPECT_EQ(log->written,
              u"vxRovanUtils::vxMessageBox Really?\nvxRovanUtils::vxMessageBox vxRovan\n"
              u"vxRovanUtils::vxMessageBox Again?\n");
}

TEST_F(MessagesTest, NeedNoResourceLibrary)
{
    const tests::TemporaryFolder folder;
    const vxstring missing = (folder.Path() / "vxRovan_res.dll").string();
    rovan::vxRovanResource::SetInstance(MakeAutoPointer<rovan::vxRovanLocale>(missing));
    EXPECT_EQ(Messages::GetMsg(u"vxRovan", 37), u"New machine");
}

TEST_F(MessagesTest, AreInEnglishWhereATranslationLacksThem)
{
    struct Translation final : interact::vxLocaleIntf
    {
        vxstring GetMsg(const vxstring& section, unsigned int number) override
        {
            if (number == 37)
                return u"Neue Maschine";
            if (number == 181)
                return {}; // as string tables do
            throw misc::vxException(0, u"no text in " + section);
        }
        int MsgBox(const vxstring&, const vxstring&, unsigned int) override { return 0; }
    };
    rovan::vxRovanResource::SetInstance(MakeAutoPointer<Translation>());
    EXPECT_EQ(Messages::GetMsg(u"vxRovan", 37), u"Neue Maschine");
    // An empty text counts as a missing one and is replaced by the built-in English.
    EXPECT_FALSE(Messages::GetMsg(u"vxRovan", 181).empty());
    EXPECT_EQ(Messages::GetMsg(u"ErrorMessages", 118), u"Rovan core is not initialized!");
    // When the English texts lack the number too, the exception of the locale reaches the caller,
    // whereas without a locale a general sentence comes back.
    EXPECT_THROW(static_cast<void>(Messages::GetMsg(u"ErrorMessages", 999999)), misc::vxException);
}

TEST_F(MessagesTest, OtherThreadsMayReadWhileTheLocaleChanges)
{
    const auto read = []
    {
        // A reader may get the built-in text or that of a locale, depending on the moment, so only
        // emptiness can be checked.
        for (int i = 0; i < 1000; ++i)
            EXPECT_FALSE(Messages::GetMsg(u"vxRovan", 37).empty());
    };
    std::thread first(read);
    std::thread second(read);
    for (int i = 0; i < 1000; ++i)
        rovan::vxRovanResource::SetInstance(MakeAutoPointer<AgreeingLocale>());
    // Both threads have to end before the fixture resets the locale, and destroying a thread that
    // wasn't joined would terminate the program.
    first.join();
    second.join();
}

} // namespace
