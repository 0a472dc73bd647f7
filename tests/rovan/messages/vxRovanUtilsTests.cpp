/*
 * Checks the helpers that turn error numbers and warnings into texts, with a fallback from the
 * caller, and the path of the automation settings. There is no fixture here, so a test that
 * changes the shared locale or the settings path has to put it back itself.
 */
#include <rovan/messages/vxRovanUtils.h>

#include <rovan/messages/vxRovanResource.h>
#include <rovan/messages/vxRovanUtilsForAutomation.h>

#include <misc/messages/vxWarningMessage.h>

#include <platform/path.h>
#include <platform/process.h>

#include <gmock/gmock.h>

#include <tuple>

namespace
{

using misc::vxstring;

TEST(vxRovanUtils, TranslatesWhatItCan)
{
    const vxstring otherwise = u"Something went wrong.";
    const std::pair<std::uint32_t, vxstring> cases[] = {{0, otherwise}, {118, u"Rovan core is not initialized!"}};
    // The function returns the number together with its text, so a case is both input and expected
    // result: 0 yields the fallback, 118 its English text.
    for (const auto& bit : cases)
        EXPECT_EQ(vxRovanUtils::GetTranslatedErrorMessageBit(bit.first, otherwise), bit);

    /// Fails for each text.
    struct Broken final : interact::vxLocaleIntf
    {
        vxstring GetMsg(const vxstring&, unsigned int) override { throw std::out_of_range("text"); }
        int MsgBox(const vxstring&, const vxstring&, unsigned int) override { return 0; }
    };
    // This locale throws a standard exception and no vxException. Number 118 is still found in
    // English, while 4711 ends at the fallback.
    rovan::Messages::SetInstance(misc::MakeAutoPointer<Broken>());
    EXPECT_EQ(vxRovanUtils::GetTranslatedErrorMessage(118, otherwise), u"Rovan core is not initialized!");
    EXPECT_EQ(vxRovanUtils::GetTranslatedMessage(4711, u"vxRovan", otherwise), otherwise);
    rovan::Messages::SetInstance(nullptr);
}

TEST(vxRovanUtils, SortsWarningsForReports)
{
    const vxstring text = u"Move 7";
    // A "-" means that the text is left as it was. Kind 1000, for example, puts a fixed sentence
    // into the general text and "Move 7" into the event, but 1200 puts "Move 7" into the general
    // text and leaves the event alone.
    const std::tuple<std::uint64_t, vxstring, vxstring, bool> cases[] = {
        {0, u"-", u"-", false},
        {1, u"-", text, false},
        {1000, u"RTCP can't be applied to some of the moves.", text, true},
        {1100, u"Dynamic collision checking: some moves turn a rotary axis by more than 180 degrees.", text, true},
        {1200, text, u"-", false},
        {1400, u"-", text, true},
        {1500, u"The verification has sent warnings.", u"-", false}};
    for (const auto& [kind, expectedGeneral, expectedEvent, expectedFlag] : cases)
    {
        SCOPED_TRACE(kind);
        vxstring general = u"-";
        vxstring event = u"-";
        // Starts with the opposite of what is expected, so a kind for which the flag isn't written
        // fails.
        bool isEvent = !expectedFlag;
        vxRovanUtils::ConvertToGeneralWarningAndEventWarning({kind, text}, general, event, isEvent);
        EXPECT_EQ(std::tie(general, event, isEvent), std::tie(expectedGeneral, expectedEvent, expectedFlag));
    }
}

TEST(vxRovanUtilsForAutomation, LooksForItsSettingsBesideTheProgram)
{
    const vxstring beside = vxRovanUtilsForAutomation::GetIniFileNameForAutomation();
    // Both paths are brought into the same form first, as one folder can be spelled in several
    // ways.
    EXPECT_EQ(platform::FolderOf(platform::ToExactSystemPath(beside)),
              platform::FolderOf(platform::ToExactSystemPath(platform::GetProgramPath())));
    EXPECT_THAT(beside.ToAscii(), testing::EndsWith("\\rovan.ini"));

    vxRovanUtilsForAutomation::SetIniFileNameForAutomation(u"C:\\nowhere.ini");
    EXPECT_EQ(vxRovanUtilsForAutomation::GetIniFileNameForAutomation(), u"C:\\nowhere.ini");
    vxRovanUtilsForAutomation::SetIniFileNameForAutomation({});
}

} // namespace
