/*
 * Checks how toolpath display settings are read from an ini file, what becomes of texts that are
 * malformed or out of range, and whether written settings come back equal. Tests with a file go
 * through Read, which writes the given keys and then fills fresh settings from the same section.
 * Describe shortens a scheme to a line of text, so that values, colours and the restore flag are
 * compared at once. The last tests need no file and look at built-in schemes and at the settings
 * for axes.
 */
#include <rovan/toolpath/settings/vxToolpathGraphicIniParams.h>

#include <misc/files/inifile.h>

#include <tests/support/Exceptions.h>
#include <tests/support/TemporaryFolder.h>

namespace
{

using Params = tpgraphic::vxToolpathGraphicIniParams;
using Scheme = tpgraphic::vxToolpathColorScheme;

class vxToolpathGraphicIniParamsTest : public testing::Test
{
protected:
    // Keys stay in the file between calls within one test, so a later call also sees what earlier
    // ones wrote unless it overwrites it. Without values it just reads the file as it stands.
    Params Read(const std::vector<std::pair<misc::vxstring, misc::vxstring>>& values = {})
    {
        for (const auto& [key, value] : values)
            EXPECT_TRUE(misc::WriteIniString(u"toolpath", key, value, m_file));
        Params params;
        params.ReadIni(u"toolpath", m_file);
        return params;
    }

    // Has to be declared before m_file, whose initialiser asks it for the path. Each test gets its
    // own fixture object and with it a new folder.
    tests::TemporaryFolder m_folder;
    misc::vxstring m_file = (m_folder.Path() / "toolpath.ini").string();
};

// One letter stands for a colour: r if there is some red, otherwise g if there is some green,
// otherwise b. Black therefore shows as b, and white as r.
std::string Describe(const Scheme& scheme)
{
    std::string text;
    for (const auto& [value, color] : scheme.GetColorList())
        text += value.ToAscii() + (color.GetRed() > 0 ? "r " : color.GetGreen() > 0 ? "g " : "b ");
    return text + (scheme.IsRestoreProgramSpecificParamsFlagEnabled() ? "restore" : "");
}

TEST_F(vxToolpathGraphicIniParamsTest, MakesAValueOfAnyText)
{
    // Unreadable text gives the default, and numbers beyond a limit are moved to it, as -5 to 0
    // and 200000 to 100000. Text after a number is ignored, so "2.5f" is 2.5. A section normal of
    // length zero has no direction and is replaced, whereas 0,2,0 is kept without being
    // normalised. Scheme names must match in case.
    const struct
    {
        misc::vxstring key;
        misc::vxstring text;
        double expected;
        // Lambdas without captures turn into this pointer type, so getters of different types fit
        // in one table. They widen floats to double, which is why expected values such as 0.001F
        // carry the suffix: 0.001 as a double would not be equal.
        double (*get)(const Params&);
    } cases[] = {
        {u"tpDrawMode", u"3", 1, [](const Params& p) { return double(p.GetRenderingMode()); }},
        {u"tpDrawMode", u"2", 2, [](const Params& p) { return double(p.GetRenderingMode()); }},
        {u"tpComplDrawMode", u"4", 4, [](const Params& p) { return double(p.GetComplRenderingMode()); }},
        {u"tpSweepQuality", u"x", 1, [](const Params& p) { return double(p.GetSweepQuality()); }},
        {u"tpShowLeads", u"x", 0, [](const Params& p) { return double(p.IsLeadEnabled()); }},
        {u"toolAxisByToolRadius", u"x", 1, [](const Params& p) { return double(p.GetToolAxisByRadius()); }},
        {u"segmentsBeforeTool", u"-5", 0, [](const Params& p) { return double(p.GetSegmentsBeforeTool()); }},
        {u"segmentsBeforeTool", u"200000", 1e5, [](const Params& p) { return double(p.GetSegmentsBeforeTool()); }},
        {u"segmentsAfterTool", u"x", 20, [](const Params& p) { return double(p.GetSegmentsAfterTool()); }},
        {u"toolAxisLength", u"0", 0.001F, [](const Params& p) { return double(p.GetToolAxisLength()); }},
        {u"tlTipSize", u"500", 100, [](const Params& p) { return double(p.GetToolTipSize()); }},
        {u"tpManualLayerThickness", u"2.5f", 2.5, [](const Params& p) { return double(p.GetManualLayerThickness()); }},
        {u"tpManualLayerThickness", u"x", 1, [](const Params& p) { return double(p.GetManualLayerThickness()); }},
        {u"tpLowerLayerColor", u"1,x", 1, [](const Params& p) { return double(p.GetLowerLayerColor().GetBlue()); }},
        {u"tpSectionNormal", u"0,0,0", 1, [](const Params& p) { return double(p.GetSectionNormal().z); }},
        {u"tpSectionNormal", u"0,2,0", 2, [](const Params& p) { return double(p.GetSectionNormal().y); }},
        {u"tlTipRed", u"x", 0.686F, [](const Params& p) { return double(p.GetToolTipColor().GetRed()); }},
        {u"toolpathScheme", u"ToolpathFeedScheme", 18, [](const Params& p) { return double(p.GetDrawMode()); }},
        {u"toolpathScheme", u"toolpathfeedscheme", 0, [](const Params& p) { return double(p.GetDrawMode()); }},
    };
    for (const auto& [key, text, expected, get] : cases)
        EXPECT_EQ(get(Read({{key, text}})), expected) << key.ToAscii() << "=" << text.ToAscii();
}

TEST_F(vxToolpathGraphicIniParamsTest, ReadsSchemesWithAndWithoutValues)
{
    // A semicolon decides how the text is read. Without one, it is a flat list of groups of four
    // whose values are kept, and the restore flag is set. With one, each part is a colour and
    // entries are numbered from 1, even if a value stands in front: 7 and 9 become 1 and 2. The x
    // in "0,x,1;" does not stop the entry from being made.
    const struct
    {
        misc::vxstring text;
        std::string expected;
    } cases[] = {
        {u"1,0,0,0,5,1,1,1", "1b 5r restore"},
        {u"0,0,1;1,0,0", "1b 2r "},
        {u"7,0,0,1;9,1,0,0;", "1b 2r "},
        {u"7,0,0,1,7,1,0,0", "7b 8r restore"},
        {u"1,2", "restore"},
        {u"0,x,1;", "1b "},
    };
    for (const auto& [text, expected] : cases)
    {
        const Params params = Read({{u"ToolnumberScheme", text}});
        EXPECT_EQ(Describe(params.GetColorSchemeTable().GetToolpathColorScheme(Scheme::Toolnumber)), expected);
        EXPECT_EQ(Describe(*params.GetColorSchemeList().GetToolpathColorScheme(Scheme::Toolnumber)), expected);
    }
    // A full group with a fifth part left over is rejected, and the built-in scheme takes its
    // place.
    EXPECT_EQ(
        Read({{u"ToolnumberScheme", u"1,0,0,0,5"}}).GetColorSchemeTable().GetToolpathColorScheme(Scheme::Toolnumber),
        Params().GetBaseColorScheme(Scheme::Toolnumber));
    // A mode whose entries have no order.
    EXPECT_EQ(Describe(Read({{u"ToolpathRemovedMaterialScheme", u"1,0,0,1;0,1,0"}})
                           .GetColorSchemeTable()
                           .GetToolpathColorScheme(Scheme::RemovedMaterial)),
              "1b 2g ");

    // The toolpath section still holds "1,0,0,0,5" from the read above, so 7 and 9 can only come
    // from this section. With the restore key set they are also kept, where the same text gave 1
    // and 2 before.
    misc::WriteIniString(u"program_specific", u"ToolnumberScheme", u"7,0,0,1;9,1,0,0;", m_file);
    EXPECT_EQ(Describe(Read({{u"RestoreProgramSpecificParams", u"1"}})
                           .GetColorSchemeTable()
                           .GetToolpathColorScheme(Scheme::Toolnumber)),
              "7b 9r restore");
}

TEST_F(vxToolpathGraphicIniParamsTest, KeepsEverythingInAFile)
{
    Params written;
    written.SetDrawMode(Scheme::Height);
    written.SetOperationNumberLegacyMode(false);
    written.SetLiniarAxisReversalThresholdAngle(12.5);
    written.SetRenderingMode(Params::Mode::SingleOperation);
    // Fractions such as 0.25 and 0.75 are exact in binary and short in decimal, so they can be
    // written as text and read back without rounding.
    written.SetUpperLayerColor({0.25F, 0.5F, 0.75F});
    written.SetSectionNormal({0, -1, 0.5F});
    written.SetToolTipColor({0.125F, 0.25F, 1});
    written.SetLeadEnabled(false);
    written.SetSegmentsAfterTool(77);
    written.CompatibilityRenderMode(true);
    // Longer than any other value: the colours of two hundred operations.
    Scheme operations;
    operations.SetDrawMode(Scheme::Operationnumber);
    for (int number = 1; number <= 200; ++number)
    {
        misc::vxstring value = std::to_string(number);
        operations.AddRGB(value, static_cast<float>(number) / 200, 0, 0);
    }
    // Changes a copy of the table and hands it back through the setter, so that the setter's side
    // effects happen as well.
    tpgraphic::vxToolpathColorSchemeTable table = written.GetColorSchemeTable();
    table.SetToolpathColorScheme(operations);
    written.SetColorSchemeTable(table);
    written.WriteIni(u"toolpath", m_file);

    Params read = Read();
    EXPECT_EQ(read.GetColorSchemeTable().GetToolpathColorScheme(Scheme::Operationnumber), operations);
    // Puts the read settings through the same setter as the written ones before the two are
    // compared.
    read.SetColorSchemeTable(table); // other values count from 1 again, unless a host asks to restore them
    EXPECT_EQ(read.GetLowerLayerColor(), misc::vxColor(1, 0, 0));
    // Lists are equal only when they share their schemes.
    read.SetColorSchemeList(written.GetColorSchemeList());
    EXPECT_EQ(read, written);
}

TEST(vxToolpathGraphicIniParams, HasColorsForEveryMode)
{
    const Params params;
    EXPECT_EQ(params.GetColorSchemeTable().Size(), 22);
    EXPECT_EQ(params.GetColorSchemeList().Size(), 22);
    const Scheme angles = params.GetBaseColorScheme(Scheme::FirstRotaryAxis);
    // An assertion, because the indices 6 and 12 below would run past the end of a shorter list.
    ASSERT_EQ(angles.Size(), 13U);
    EXPECT_EQ(angles.GetColorList()[6].second, misc::vxColor(0.4F, 1, 1));
    EXPECT_EQ(angles.GetColorList()[12].first, u"360.000000");
    // One past the last mode, if the 22 schemes above are numbered from 0; the cast gets it past
    // the type check.
    EXPECT_THAT([&] { (void)Params::DrawMode2SchemaName(static_cast<Scheme::ToolpathDrawModes>(22)); },
                tests::Raises(0, u"Draw mode not defined"));
}

TEST(vxToolpathGraphicIniParams, KeepsScalesOfAxesApart)
{
    Params params;
    tpgraphic::vxTpIniAxisScale scale;
    scale.SetModifyRow(static_cast<tpgraphic::vxTpIniAxisScale::ModifyRow>(2));
    EXPECT_EQ(scale.GetSchema(), 1);
    params.SetTpIniAxisScale(scale);
    // The copy starts with a default scale and still counts as equal, so a comparison of settings
    // says nothing about their scales.
    const Params copy = params;
    EXPECT_EQ(copy.GetTpIniAxisScale(), tpgraphic::vxTpIniAxisScale());
    EXPECT_EQ(copy, params);

    // Stored for this one mode; asking with a mode that the getter doesn't handle raises.
    params.SetTpIniAxisChange({}, Scheme::FirstRotaryAxisChange);
    EXPECT_THAT([&] { (void)params.GetTpIniAxisChange(Scheme::ToolAxisChange); },
                tests::Raises(0, u"Unknown drawing mode passed in GenericAxisValueChange  module"));
}

} // namespace
