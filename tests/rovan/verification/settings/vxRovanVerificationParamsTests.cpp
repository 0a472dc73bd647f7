/*
 * Tests a record of verification settings that is read from an ini file, written back and applied
 * to a verifier. A table pairs the keys with a value, the getter that should show it and the
 * section it is written to, and one test runs the whole table through reading and writing. The
 * others cover what a table can't show: settings that influence one another, values kept for one
 * programme, colour lists written in two forms, and entries that are removed or left alone. The
 * fixture keeps the file, so within a test a later record sees what an earlier one wrote.
 */
#include <rovan/verification/settings/vxRovanVerificationParams.h>

#include <engines/verifier/vxRovanVerifier.h>

#include <misc/core/numbertext.h>

#include <tests/rovan/settings/IniFixture.h>
#include <tests/support/Exceptions.h>

#include <functional>

namespace
{

using Params = vxRovanVerificationParams;
using misc::vxstring;

vxstring Print(const vxstring& value)
{
    return value;
}
// Gives the form that the file uses for a point, so that a table row can serve both as input and
// as expected answer. The 0 handed to ToString doesn't cut off decimals: 1.5 is expected as
// 1.500000.
vxstring Print(const Params::Point& value)
{
    return misc::ToString(value.x, 0) + u"," + misc::ToString(value.y, 0) + u"," + misc::ToString(value.z, 0);
}
vxstring Print(const std::vector<Params::Point>& points)
{
    vxstring text;
    for (const Params::Point& point : points)
        text += Print(point) + u";";
    return text;
}
// Takes what the overloads above don't: floating-point numbers keep their decimals, while bools,
// integers and enums become whole numbers, so true reads as 1 and an enum shows its numeric value.
// For a vxstring the plain overload wins over this template, as both fit equally well.
template <class T>
vxstring Print(const T& value)
{
    if constexpr (std::is_floating_point_v<T>)
        return misc::ToString(value, 0);
    else
        return misc::ToString(static_cast<std::int64_t>(value));
}

// Hides the return type of a getter, so that getters of any printable type fit into one table. The
// overloads of Print must stand above this point, because a later one in this unnamed namespace
// wouldn't be found when the template is filled in. The member pointer is copied into the
// function, which therefore outlives the call.
template <class T>
std::function<vxstring(const Params&)> Get(T (Params::*get)() const)
{
    return [=](const Params& params) { return Print((params.*get)()); };
}

/// Where a record writes the key that doesn't write colours for all.
enum Place
{
    // Common keys are expected in [verifier] and Program keys in [program_specific]. Nowhere marks
    // keys that are read from [verifier] but not written back.
    Common,
    Program,
    Nowhere
};

/// A key with a value that is not its default, and what a record then answers.
struct Key
{
    vxstring name;
    Place place;
    vxstring value;
    std::function<vxstring(const Params&)> get;
    // Given only where the getter answers in another form than the file, as with "inch", which is
    // answered as 2. The initializer reads value, so this member must stay below it.
    vxstring answer = value;
};

// A value must differ from the default, since the test also checks that an unread record answers
// something else; a switch that is on by default therefore stands here with 0. The first row
// matters to the others: it turns on reading from [program_specific], without which the Program
// rows wouldn't take effect. A new row must use the exact text that is written back, such as
// 0.250000 and not 0.25, unless it is marked Nowhere.
const Key keys[] = {
    {u"RestoreProgramSpecificParams", Common, u"1", Get(&Params::GetRestoreProgramSpecificParams)},
    {u"partPoints", Program, u"1.500000,-2.000000,3.000000;4.000000,5.000000,6.000000;", Get(&Params::GetPartPoints)},
    {u"enableGetGougesAfterFFin3X", Common, u"1", Get(&Params::GetEnableGetGougesAfterFFin3X)},
    {u"enableGetGougesAfterFFin5X", Common, u"1", Get(&Params::GetEnableGetGougesAfterFFin5X)},
    {u"enableGetGougesAfterFFin3+2X", Common, u"1", Get(&Params::GetEnableGetGougesAfterFFin32X)},
    {u"indicateInvalidGougeList", Common, u"1", Get(&Params::GetIndicateInvalidGougeList)},
    {u"disablemenuwindows", Common, u"1", Get(&Params::IsDisabledMenuWindows)},
    {u"FluteCollisionTolerance", Common, u"0.250000", Get(&Params::GetFluteTolerance)},
    {u"ShaftCollisionTolerance", Common, u"0.250000", Get(&Params::GetShaftTolerance)},
    {u"ArborCollisionTolerance", Common, u"0.250000", Get(&Params::GetArborTolerance)},
    {u"HolderCollisionTolerance", Common, u"0.250000", Get(&Params::GetHolderTolerance)},
    {u"RapidCollisionTolerance", Common, u"0.250000", Get(&Params::GetRapidTolerance)},
    {u"dataModel", Common, u"field", Get(&Params::IsAutoModel), u"0"},
    {u"dataModelEnable", Common, u"0", Get(&Params::IsDataModelEnable)},
    {u"checkEdge", Common, u"0", Get(&Params::IsCheckEdge)},
    {u"checkNCEdge", Common, u"0", Get(&Params::IsCheckNCEdge)},
    {u"checkArbor", Common, u"0", Get(&Params::IsCheckArbor)},
    {u"checkHolder", Common, u"0", Get(&Params::IsCheckHolder)},
    {u"cutEdge", Common, u"0", Get(&Params::IsCutEdge)},
    {u"cutNCEdge", Common, u"1", Get(&Params::IsCutNCEdge)},
    {u"cutArbor", Common, u"1", Get(&Params::IsCutArbor)},
    {u"cutHolder", Common, u"1", Get(&Params::IsCutHolder)},
    {u"GEOffsetToTarget", Program, u"0.250000", Get(&Params::GetGEOffsetToTarget)},
    {u"GERelativeThreshold", Program, u"0.250000", Get(&Params::GetGERelativeThreshold)},
    {u"STLResolutionForManualSave", Program, u"0.250000", Get(&Params::GetSTLResolutionForManualSave)},
    {u"showGougeExcessForUncut", Program, u"1", Get(&Params::IsShowingGougeExcessForUncutEnabled)},
    {u"SectionPlaneEnable", Program, u"1", Get(&Params::GetSectionPlaneEnable)},
    {u"SectionPlaneShift", Program, u"0.250000", Get(&Params::GetSectionPlaneShift)},
    {u"SectionPlaneNormal", Program, u"1.000000,0.000000,-1.000000", Get(&Params::GetSectionPlaneNormal)},
    {u"changeFluteColor", Common, u"1", Get(&Params::GetChangeFluteColor)},
    {u"maxNoOfDisplayedGouges", Common, u"7", Get(&Params::GetMaxNoOfGougesToDisplay)},
    {u"maxNoOfDisplayedExcesses", Common, u"7", Get(&Params::GetMaxNoOfExcessesToDisplay)},
    {u"accuracy", Common, u"70", Get(&Params::GetAccuracy)},
    {u"minsamples", Common, u"7", Get(&Params::GetAccuracySizeMin3)},
    {u"medsamples", Common, u"7", Get(&Params::GetAccuracySizeMed3)},
    {u"maxsamples", Common, u"7", Get(&Params::GetAccuracySizeMax3)},
    {u"minsamples3+2axisDM", Common, u"7", Get(&Params::GetAccuracySizeMin32)},
    {u"medsamples3+2axisDM", Common, u"7", Get(&Params::GetAccuracySizeMed32)},
    {u"maxsamples3+2axisDM", Common, u"7", Get(&Params::GetAccuracySizeMax32)},
    {u"disable", Common, u"1", Get(&Params::IsEnabled), u"0"},
    {u"selectionMode", Common, u"chunkauto", Get(&Params::GetSelectionMode), u"7"},
    {u"labelBackColor", Nowhere, u"0.1,0.2,0.3", Get(&Params::GetLabelBackColor), u"0.100000,0.200000,0.300000"},
    {u"labelTextColor", Nowhere, u"0.5", Get(&Params::GetLabelTextColor), u"0.500000,0.000000,0.000000"},
    {u"labelTransparency", Nowhere, u"0.250000", Get(&Params::GetLabelTransparency)},
    {u"precautoadjustmentenable", Common, u"0", Get(&Params::IsAutoAdjustPrecisionEnabled)},
    {u"autoQualityDrawEnable", Common, u"0", Get(&Params::IsAutoQualityDrawEnabled)},
    {u"toolNumberColorScheme", Program, u"1,0.5,0.5,0.5;2,1,0,0", Get(&Params::GetToolNumberColorScheme)},
    {u"operationNumberColorScheme", Program, u"1,0.5,0.5,0.5;2,1,0,0", Get(&Params::GetOperationNumberColorScheme)},
    {u"comparisonColorScheme", Program, u"1,0.5,0.5,0.5;2,1,0,0", Get(&Params::GetComparisonColorScheme)},
    {u"gougeExcessColorScheme", Program, u"1,0.5,0.5,0.5;2,1,0,0", Get(&Params::GetGougeExcessColorScheme)},
    {u"heightchangeColorScheme", Program, u"1,0.5,0.5,0.5;2,1,0,0", Get(&Params::GetHeightchangeColorScheme)},
    {u"removedmaterialColorScheme", Program, u"1,0.5,0.5,0.5;2,1,0,0", Get(&Params::GetRemovedmaterialColorScheme)},
    {u"orientationchangeColorScheme", Program, u"1,0.5,0.5,0.5;2,1,0,0", Get(&Params::GetOrientationchangeColorScheme)},
    {u"lengthColorScheme", Program, u"1,0.5,0.5,0.5;2,1,0,0", Get(&Params::GetLengthColorScheme)},
    {u"markPartsColorScheme", Program, u"1,0.5,0.5,0.5;2,1,0,0", Get(&Params::GetMarkPartsColorScheme)},
    {u"drawMode", Common, u"removedmaterial", Get(&Params::GetWorkpieceDrawModes), u"12"},
    {u"textureUncutWidth", Common, u"0.250000", Get(&Params::GetTextureUnCutWidth)},
    {u"textureUncutHeight", Common, u"0.250000", Get(&Params::GetTextureUnCutHeight)},
    {u"textureCutWidth", Common, u"0.250000", Get(&Params::GetTextureCutWidth)},
    {u"textureCutHeight", Common, u"0.250000", Get(&Params::GetTextureCutHeight)},
    {u"deviationGraphicOffset", Common, u"0.250000", Get(&Params::GetDeviationGraphicOffset)},
    {u"STLResolutionForToolChangeBasedSave", Common, u"0.250000", Get(&Params::GetSTLResolutionForToolChangeBasedSave)},
    {u"STLResolutionForToolChangeBasedSaveCheck", Common, u"1", Get(&Params::IsSTLResolutionForToolChangeBasedChecked)},
    {u"STLNameForToolChangeBasedSave", Common, u"1", Get(&Params::GetSTLNameForToolChangeBasedSave)},
    {u"STLFileNameForManualSave", Common, u"stock.stl", Get(&Params::GetSTLFileNameForManualSave)},
    {u"displayunitsystem", Common, u"inch", Get(&Params::GetDisplayUnitSystem), u"2"},
    {u"ShowTexturePlusCollisions", Common, u"1", Get(&Params::IsTexturePlusCollisionsEnable)},
    {u"RemoveSmallChipsAutoBasedOnVolume", Common, u"1", Get(&Params::IsRemoveChipsAutoBasedOnVolEnable)},
    {u"RemoveChipsSelectionMode", Common, u"7", Get(&Params::GetRemoveChipsSelectionMode)},
    {u"RemoveChipsVolumeThreshHold", Common, u"0.250000", Get(&Params::GetRemoveChipsVolumeThreshHold)},
};

class VerificationParams : public tests::IniFixture
{
protected:
    // With reads false the record starts from its defaults, even if the file already holds values.
    [[nodiscard]] Params Make(bool reads = true, bool isNormalSession = false, const vxstring& section = u"verifier")
    {
        return {GetPath(), section, reads, isNormalSession};
    }
    Params Read(std::string_view content, const vxstring& section = u"verifier")
    {
        Hold(content);
        return Make(true, false, section);
    }
};

TEST_F(VerificationParams, ReadsAndWritesAllKeys)
{
    std::string common = "[verifier]\n";
    std::string program = "[program_specific]\n";
    // Sorts the rows into two texts first, so that either section gets a single heading however
    // the table is ordered. Nowhere rows go to the common one.
    for (const Key& key : keys)
        (key.place == Program ? program : common) += (key.name + u"=" + key.value + u"\n").ToAscii();
    Params params = Read(common + program);
    // Made while the file is already filled, so it also shows that a record told not to read
    // leaves the file alone.
    const Params untouched = Make(false);
    for (const Key& key : keys)
    {
        EXPECT_EQ(key.get(params), key.answer) << key.name.ToAscii();
        EXPECT_NE(key.get(untouched), key.answer) << key.name.ToAscii();
    }

    // Writes to another file in a folder of its own; otherwise the entries that were read would
    // still be there and would hide a key that isn't written.
    params.SetIniFileName(GetPath("new/x.ini"));
    params.WriteToIni();
    const auto find = [&](const Key& key, const vxstring& section)
    { return misc::ReadIniString(section, key.name, u"(missing)", GetPath("new/x.ini"), 255); };
    for (const Key& key : keys)
        EXPECT_EQ(find(key, key.place == Program ? u"program_specific" : u"verifier"),
                  key.place == Nowhere ? vxstring(u"(missing)") : key.value)
            << key.name.ToAscii();
}

TEST_F(VerificationParams, KeepsToWhatTheFileMeans)
{
    // The contents are put below a [verifier] heading. Entries such as x=1 only fill the section,
    // so that the key in question is absent. With accuracy=70 and precision=2000 the accuracy
    // wins: the key tolerance is off and the precision stays at 5000 instead of becoming 2000.
    const struct
    {
        const char* name;
        const char* content;
        std::function<vxstring(const Params&)> get;
        vxstring answer;
    } cases[] = {
        {"the edge may do both", "cutEdge=1\ncheckEdge=1", Get(&Params::IsCutEdge), u"1"},
        {"the arbor may not", "cutArbor=1\ncheckArbor=1", Get(&Params::IsCutArbor), u"0"},
        {"unless it isn't checked", "cutArbor=1\ncheckArbor=0", Get(&Params::IsCutArbor), u"1"},
        {"accuracy counts first", "accuracy=70\nprecision=2000", Get(&Params::GetKeyTolerance), u"0"},
        {"and leaves the precision", "accuracy=70\nprecision=2000", Get(&Params::GetPrecision), u"5000.000000"},
        {"precision alone", "precision=2000", Get(&Params::GetKeyTolerance), u"1"},
        {"a model that is no word", "dataModel=clay", Get(&Params::GetWorkpieceRepresentations), u"3"},
        {"an old word for automatic", "dataModel=extfield", Get(&Params::IsAutoModel), u"1"},
        {"no drawing mode", "x=1", Get(&Params::GetWorkpieceDrawModes), u"0"},
        {"no such drawing mode", "drawMode=Tool", Get(&Params::GetWorkpieceDrawModes), u"0"},
        {"points only for one programme", "partPoints=1,2,3;", Get(&Params::GetPartPoints), u""},
        {"no tolerance", "x=1", Get(&Params::GetFluteTolerance), Print(Params::NotSet)},
    };
    for (const auto& [name, content, get, answer] : cases)
        EXPECT_EQ(get(Read(std::string("[verifier]\n") + content)), answer) << name;

    // Used twice, first for the error code and then for the message. If nothing were thrown, the
    // first check would already fail, so the try block needs no failure of its own.
    const auto readsWrongNumber = [this] { (void)Read("[verifier]\nprecision=fine"); };
    EXPECT_THAT(readsWrongNumber, tests::Raises(misc::codes::NoNumberInText));
    try
    {
        readsWrongNumber();
    }
    catch (const misc::vxException& error)
    {
        EXPECT_NE(error.GetMessage().find(u"precision in [verifier] of "), misc::vxstring::npos) << "where to look";
    }
}

TEST_F(VerificationParams, ReadsValuesForOneProgrammeOnlyWhenAsked)
{
    // For a section other than the usual one, its name is appended to program_specific. The draw
    // mode stands only in [verifier], to show that a key missing from [verifierX] is looked up
    // there.
    Params params = Read("[verifierX]\nSectionPlaneShift=1\n[program_specificverifierX]\nSectionPlaneShift=2\n"
                         "[verifier]\ndrawMode=height\n",
                         u"verifierX");
    EXPECT_EQ(params.GetSectionPlaneShift(), 1);
    EXPECT_EQ(params.GetWorkpieceDrawModes(), Params::WorkpieceDrawModes::Height) << "from the usual section";
    // The argument overrules the stored switch for this one reading: the shift changes from 1 to
    // 2, yet the record still says that it doesn't restore values for a programme.
    params.ReadFromIni(misc::MakeAutoPointer<bool>(true));
    EXPECT_EQ(params.GetSectionPlaneShift(), 2);
    EXPECT_FALSE(params.GetRestoreProgramSpecificParams());
}

TEST_F(VerificationParams, WritesColoursWithoutTheirKeysForAllProgrammes)
{
    // An entry of a scheme is a key with three colour parts, and entries are parted by semicolons.
    // 1,0.5,0.5,0.5;2,1,0,0 loses the keys 1 and 2 and becomes 0.5,0.5,0.5;1,0,0; with a semicolon
    // after the last colour too. Texts without keyed colours pass unchanged, and so get no extra
    // semicolon. In the last case 2,1 has no full colour and is dropped, while the first entry
    // stays.
    const struct
    {
        vxstring scheme;
        vxstring common;
    } cases[] = {
        {u"1,0.5,0.5,0.5;2,1,0,0", u"0.5,0.5,0.5;1,0,0;"},
        {u"0.5,0.5,0.5;1,0,0", u"0.5,0.5,0.5;1,0,0"},
        {u"7", u"7"},
        {u"1,0.5,0.5,0.5;2,1", u"0.5,0.5,0.5;"},
    };
    for (const auto& [scheme, common] : cases)
    {
        Params params = Make(false);
        params.SetLengthColorScheme(scheme);
        params.WriteToIni();
        EXPECT_EQ(Find(u"lengthColorScheme", u"verifier"), common);
        EXPECT_EQ(Find(u"lengthColorScheme", u"program_specific"), scheme);

        // In a normal session the common section gets the scheme with its keys. This record writes
        // over what the first one left in the same file.
        Params session = Make(false, true);
        session.SetLengthColorScheme(scheme);
        session.WriteToIni();
        EXPECT_EQ(Find(u"lengthColorScheme", u"verifier"), scheme);
    }
}

TEST_F(VerificationParams, TakesBackOnlyItsOwnTolerances)
{
    Params params = Read("[verifier]\nFluteCollisionTolerance=0.5\n");
    // The record has read this tolerance itself, so unsetting it must delete the entry; otherwise
    // the old 0.5 would return at the next reading.
    params.SetFluteTolerance(Params::NotSet);
    params.WriteToIni();
    EXPECT_EQ(Find(u"FluteCollisionTolerance", u"verifier"), u"(missing)");

    Hold("[verifier]\nFluteCollisionTolerance=0.5\n");
    // This record hasn't read the file and has no tolerance either, but it must not delete an
    // entry it doesn't know of. That the text is still 0.5 and not 0.500000 shows that it wasn't
    // rewritten.
    Make(false).WriteToIni();
    EXPECT_EQ(Find(u"FluteCollisionTolerance", u"verifier"), u"0.5") << "somebody else's";
}

TEST_F(VerificationParams, ApplyToAVerifier)
{
    const misc::vxAutoPointer<vxRovanVerifier> verifier(::CreateVerifier());
    Params params = Read("[verifier]\ncheckHolder=0\ncutHolder=1\ndrawMode=height\nselectionMode=chunkdel\n");
    params.ApplyTo(*verifier);
    // The A flags tell which parts cut and the B flags which are checked. The file turns both
    // around for the holder; the arbor isn't mentioned and shows the defaults, which are not to
    // cut but to be checked.
    EXPECT_TRUE(verifier->GetToolPartFlagsA().holder);
    EXPECT_FALSE(verifier->GetToolPartFlagsA().arbor);
    EXPECT_FALSE(verifier->GetToolPartFlagsB().holder);
    EXPECT_TRUE(verifier->GetToolPartFlagsB().arbor);
    EXPECT_EQ(verifier->GetDrawMode(), vxRovanVerifier::DrawMode::Height);
    EXPECT_EQ(verifier->GetSelectionMode(), vxRovanVerifier::SelectionMode::DeleteChunk);
}

TEST_F(VerificationParams, KeepsLongLists)
{
    Params params = Make(false);
    // Points are read back only for a record that restores values for a programme. The switch is
    // written along with them, so the new record below finds it.
    params.SetRestoreProgramSpecificParams(true);
    // A hundred copies of one point, each 32 characters long when written, make 3200 characters,
    // far more than the 255 that suffice for the table. The coordinates are exact in binary, so
    // they can be compared for equality after the way through text.
    params.SetPartPoints({100, {-123.25F, 456.5F, 0.75F}});
    params.WriteToIni();
    EXPECT_EQ(Make().GetPartPoints(), params.GetPartPoints());
}

} // namespace
