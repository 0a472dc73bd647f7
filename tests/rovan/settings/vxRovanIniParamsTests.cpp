/*
 * Checks how a record of settings is read from an ini file and written back. The List functions
 * describe keys as data: the text in the file, a getter and the expected answer. ListKeys joins
 * them, and MakeHandWrittenText turns them into a file for the two broad tests. The getters wrap
 * member pointers and end in Print, so that values of different types are compared as text. The
 * remaining tests use short files of their own for fallbacks, older keys, odd values, paths and
 * failed writes.
 */
#include <tests/rovan/settings/IniFixture.h>

#include <rovan/errors/vxRovanException.h>
#include <rovan/messages/vxRovanResource.h>

#include <misc/core/numbertext.h>
#include <misc/core/vxRangeException.h>
#include <misc/core/vxmiscException.h>
#include <misc/files/filesystem.h>
#include <misc/messages/codes.h>
#include <misc/messages/vxLocaleSilentMsgBox.h>

#include <platform/TextFormat.h>

#include <tests/rovan/machine/v2xml/ApplicationLog.h>
#include <tests/support/Exceptions.h>
#include <tests/support/FullDisk.h>

#include <functional>

namespace
{

using Params = vxRovanIniParams;
using misc::vxstring;

class vxRovanIniParamsTest : public tests::IniFixture
{
};

/// A key with a value that is not its default, and what a record then answers.
struct Key
{
    std::string name;
    // Spelled as the writer spells it, since WritesEveryKeyToItsSection compares the written entry
    // with it: 2.500000, not 2.5.
    std::string value;
    std::function<vxstring(const Params&)> get;
    // False for keys that are read but left out by WriteRovanIniParams.
    bool isWritten = true;
    // Has to follow value, because its initializer copies it and members are initialized in the
    // order of declaration. Rows set it where the getter gives a number for a name, as 2 for inch.
    std::string answer = value;
};

template <class T>
vxstring Print(const T& value)
{
    // Text stays as it is, floating point numbers get the six decimals used in the tables, and the
    // rest goes through a 64-bit integer. The cast turns flags into 0 or 1, takes enumerations and
    // has room for a window handle of 4000000000.
    if constexpr (std::is_same_v<T, vxstring>)
        return value;
    else if constexpr (std::is_floating_point_v<T>)
        return misc::ToString(value, 0);
    else
        return misc::ToString(static_cast<std::int64_t>(value));
}

// View is deduced from the member pointer alone, since type_identity_t keeps the second parameter
// out of deduction; a plain int then converts to the type the method takes. For ordinary getters
// the pack is empty.
template <class Record, class T, class... View>
auto Get(T (Record::*get)(View...) const, std::type_identity_t<View>... view)
{
    return [=](const Params& params) { return Print((params.*get)(view...)); };
}

// Goes through std::invoke, so get may be a member pointer of the parameters or a lambda over
// them, as ListChecks needs for the nested limits.
auto GetCollisions(auto get)
{
    return [=](const Params& params) { return Print(std::invoke(get, params.GetCollisionDetectionParameters())); };
}

auto GetDistances(auto get)
{
    return [=](const Params& params) { return Print(std::invoke(get, params.GetToolPartsSafetyDistances())); };
}

template <class Record>
auto GetColor(const misc::vxColor& (Record::*get)() const, float (misc::vxColor::*component)() const)
{
    return [=](const Params& params) { return Print(((params.*get)().*component)()); };
}

auto GetCross(std::size_t axis, float (misc::vxColor::*component)() const)
{
    return [=](const Params& params) { return Print((params.GetCoordinateSystemColor()[axis].*component)()); };
}

auto GetGradient(const misc::vxColor& (mmedia::vxColorGradient::*get)() const,
                 float (misc::vxColor::*component)() const)
{
    return [=](const Params& params) { return Print(((params.GetBgGradient().*get)().*component)()); };
}

std::vector<Key> ListChecks()
{
    using Collisions = vxRovanCollisionDetectionParameters;
    using Distances = vxRovanProximityDetectionParameters;
    // Returns the limits by value, so no reference into the parameters is kept. The rows copy this
    // lambda, as it ends with the function.
    const auto getLimits = [](const Collisions& collisions) { return collisions.GetInterpolatedCheckingParameters(); };
    return {
        {"collcontrolenabled", "0", GetCollisions(&Collisions::IsCollisionControlEngineEnabled)},
        {"objectcomponentscollisiondetailscomputingenabled",
         "1",
         GetCollisions(&Collisions::IsObjectComponentsCollisionDetailsComputingEnabled)},
        {"CollisionDetectionMode", "2", GetCollisions(&Collisions::GetMode)},
        {"CollisionDetectionMaxDistance",
         "2.500000",
         GetCollisions([=](const Collisions& collisions) { return getLimits(collisions).GetMaxDistance(); })},
        {"CollisionDetectionMaxAngleChange",
         "1.250000",
         GetCollisions([=](const Collisions& collisions) { return getLimits(collisions).GetMaxAngleChange(); })},
        {"EnableCCWithWorkpieceWhenVerifierEnabled",
         "1",
         GetCollisions(&Collisions::IsCCWithWorkpieceEnabledWhenVerifierEnabled)},
        {"EnableCollisionColor", "0", GetCollisions(&Collisions::IsCollisionColoringEnabled)},
        {"EnableCollisionColorForTailstockWarnings",
         "0",
         GetCollisions(&Collisions::IsCollisionColoringForTailstockWarningsEnabled)},
        {"ProximityDetectionEnabled", "1", Get(&Params::IsProximityDetectionEnabled)},
        {"ToolPartsProximityDetectionEnabled", "1", GetDistances(&Distances::IsToolPartsProximityDetectionEnabled)},
        {"ProximityThreshold", "5.500000", GetDistances(&Distances::GetThreshold)},
        {"ToolHolderProximityThreshold", "1.100000", GetDistances(&Distances::GetToolHolderProximityThreshold)},
        {"ToolArborProximityThreshold", "1.200000", GetDistances(&Distances::GetToolArborProximityThreshold)},
        {"ToolShaftProximityThreshold", "1.300000", GetDistances(&Distances::GetToolShaftProximityThreshold)},
        {"targettolerance", "0.200000", Get(&Params::GetTargetTolerance)},
        {"stltolerance", "0.300000", Get(&Params::GetSTLTolerance)},
        {"targetoffset", "0.400000", Get(&Params::GetTargetOffset)},
    };
}

std::vector<Key> ListColors()
{
    using Color = misc::vxColor;
    using Gradient = mmedia::vxColorGradient;
    // The components of one colour differ, so a reader that mixes up red, green and blue is
    // noticed. The gradient type stands in the file as a name, and its getter answers 3.
    return {
        {"bgred", "0.100000", GetColor(&Params::GetBgColor, &Color::GetRed)},
        {"bggreen", "0.200000", GetColor(&Params::GetBgColor, &Color::GetGreen)},
        {"bgblue", "0.300000", GetColor(&Params::GetBgColor, &Color::GetBlue)},
        {"bggradienttype",
         "diagonal_falling",
         [](const Params& params) { return Print(params.GetBgGradient().GetType()); },
         true,
         "3"},
        {"bggradientstartred", "0.150000", GetGradient(&Gradient::GetStartColor, &Color::GetRed)},
        {"bggradientstartgreen", "0.250000", GetGradient(&Gradient::GetStartColor, &Color::GetGreen)},
        {"bggradientstartblue", "0.350000", GetGradient(&Gradient::GetStartColor, &Color::GetBlue)},
        {"bggradientendred", "0.450000", GetGradient(&Gradient::GetEndColor, &Color::GetRed)},
        {"bggradientendgreen", "0.550000", GetGradient(&Gradient::GetEndColor, &Color::GetGreen)},
        {"bggradientendblue", "0.650000", GetGradient(&Gradient::GetEndColor, &Color::GetBlue)},
        {"crossxred", "0.110000", GetCross(0, &Color::GetRed)},
        {"crossxgreen", "0.120000", GetCross(0, &Color::GetGreen)},
        {"crossxblue", "0.130000", GetCross(0, &Color::GetBlue)},
        {"crossyred", "0.140000", GetCross(1, &Color::GetRed)},
        {"crossygreen", "0.150000", GetCross(1, &Color::GetGreen)},
        {"crossyblue", "0.160000", GetCross(1, &Color::GetBlue)},
        {"crosszred", "0.170000", GetCross(2, &Color::GetRed)},
        {"crosszgreen", "0.180000", GetCross(2, &Color::GetGreen)},
        {"crosszblue", "0.190000", GetCross(2, &Color::GetBlue)},
        {"graphicsViewColorRed", "0.700000", GetColor(&Params::GetGraphicsViewTextColor, &Color::GetRed)},
        {"graphicsViewColorGreen", "0.800000", GetColor(&Params::GetGraphicsViewTextColor, &Color::GetGreen)},
        {"graphicsViewColorBlue", "0.900000", GetColor(&Params::GetGraphicsViewTextColor, &Color::GetBlue)},
    };
}

std::vector<Key> ListFiles()
{
    // The leading backslash keeps the paths from being put beside the program, as
    // FindsFilesBesideTheProgram shows for relative ones, so they come back unchanged.
    const std::string folder = "\\no such folder\\";
    // MachineGeometriesFolderPath needs a folder that exists, hence the root:
    // UnderstandsUnusualEntries expects an empty answer for one that doesn't.
    return {
        {"ncfilename", folder + "nc", Get(&Params::GetNCFileName)},
        {"mdfilename", folder + "md", Get(&Params::GetMachineDefinitionFileName)},
        {"defkeyfilename", folder + "dk", Get(&Params::GetDefKeyFileName)},
        {"crtKeyFileName", folder + "ck", Get(&Params::GetCrtKeyFileName)},
        {"verifierFileName", folder + "v", Get(&Params::GetVerifierFileName)},
        {"verifierGUIFileName", folder + "vg", Get(&Params::GetVerifierGUIFileName)},
        {"verifierGUIResourceFileName", folder + "vr", Get(&Params::GetVerifierGUIResourceFileName)},
        {"verifierGUIIniFileName", folder + "vi", Get(&Params::GetVerifierGUIIniFileName)},
        {"resourcefilename", folder + "r", Get(&Params::GetResourceFileName)},
        {"logfilename", folder + "l", Get(&Params::GetLogFileName), false},
        {"layoutfilename", folder + "lay", Get(&Params::GetPathToLayout)},
        {"simulationcommandsfilename", folder + "sc", Get(&Params::GetSimulationCommandsFileName)},
        {"alternateresourcefile", folder + "ar", Get(&Params::GetAlternateResourceFileName)},
        {"MachineGeometriesFolderPath", "\\", Get(&Params::GetMachineGeometriesFolderPath), false},
        {"registrykey", "a key", Get(&Params::GetRegistryKeyName)},
        {"registryprofilename", "a profile", Get(&Params::GetRegistryProfileName)},
        {"bgimagefile", "a.png", Get(&Params::GetBgImage)},
    };
}

std::vector<Key> ListViews()
{
    std::vector<Key> keys;
    for (int view = 0; view < 4; ++view)
    {
        // The first view has the bare key, the others count from 2: view 1 gives showTool[2], view
        // 3 gives showTool[4].
        const std::string ending = view == 0 ? "" : "[" + std::to_string(view + 1) + "]";
        // In no two views, and of no two things in one view, the same.
        int value = 10 * view;
        // Counts value up before use, so view 0 holds 1 to 7 and view 3 holds 31 to 37; a mixed-up
        // view or key then gives a wrong number.
        const auto add = [&](const char* name, auto get)
        { keys.push_back({name + ending, std::to_string(++value), Get(get, view)}); };
        add("showToolpath", &Params::IsShowToolpath);
        add("showTool", &Params::IsShowTool);
        add("showWorkpiece", &Params::IsShowWorkpiece);
        add("showFixture", &Params::IsShowFixture);
        add("showHousing", &Params::IsShowHousing);
        add("showInitialStock", &Params::IsShowInitialStock);
        add("showStock", &Params::IsShowStock);
        // The two focus keys are flags and can't be numbered like the rest. Tool and workpiece get
        // 1 and 1 in view 0, 1 and 0 in views 1 and 2, 0 and 1 in view 3.
        keys.push_back({"focusTool" + ending, view == 3 ? "0" : "1", Get(&Params::IsFocusTool, view)});
        const bool isFocused = view == 1 || view == 2;
        keys.push_back({"focusWorkpiece" + ending, isFocused ? "0" : "1", Get(&Params::IsFocusWorkpiece, view)});
    }
    return keys;
}

std::vector<Key> ListOthers()
{
    // Positions and the unit system are written as names and answered as numbers, so these rows
    // give an answer of their own. The window handle is beyond the signed 32-bit range.
    return {
        {"windowhandle", "4000000000", Get(&Params::GetParentHandle)},
        {"autostart", "1", Get(&Params::GetAutoStart)},
        {"autoload", "0", Get(&Params::GetAutoLoad)},
        {"displayunitsystem", "inch", Get(&Params::GetDisplayUnitSystem), true, "2"},
        {"disablemachineconfig", "1", Get(&Params::GetDisableMachineConfig)},
        {"bgtype", "2", Get(&Params::GetBgType)},
        {"bgimageposition", "10", Get(&Params::GetBgImagePos)},
        {"coordinatecrossposition", "top_left", Get(&Params::GetCoordinateSystemPosition), true, "3"},
        {"referencerulerposition", "bottom_center", Get(&Params::GetReferenceRulerPosition), true, "2"},
        {"screenPositionSimProgress", "top_center", Get(&Params::GetScreenPositionForSimProgress), true, "5"},
        {"embeddedmovelistposition", "bottom_right", Get(&Params::GetEmbeddedMoveListPosition), true, "1"},
        {"enableScreenPositionSimProgress", "0", Get(&Params::IsScreenPositionForSimProgressEnabled)},
        {"embeddedmovelistdisplayenabled", "1", Get(&Params::IsEmbeddedMoveListDisplayEnabled)},
        {"coordinatesystemdisplayenabled", "0", Get(&Params::IsCoordinateSystemDisplayEnabled)},
        {"coordinatesystemcubeenabled", "1", Get(&Params::IsCoordinateSystemCubeEnabled)},
        {"referencerulerdisplayenabled", "0", Get(&Params::IsReferenceRulerDisplayEnabled)},
        {"dynamicgridenabled", "1", Get(&Params::IsDynamicGridEnabled)},
        {"dynamicgridauto", "0", Get(&Params::IsDynamicGridAuto)},
        {"dynamicgridspacing", "0.500000", Get(&Params::GetDynamicGridSpacing)},
        {"animationeffectslength", "700", Get(&Params::GetAnimationEffectsLength)},
        {"toolbarTipStyle", "-7", Get(&Params::GetToolbarTipStyle)},
        {"multisample", "8", Get(&Params::GetMultisample)},
        {"meshSmoothAngle", "30.500000", Get(&Params::GetMeshSmoothAngle)},
        {"showCenterPoint", "1", Get(&Params::IsShowCenterPoint)},
        {"showMachineCenterPoint", "0", Get(&Params::IsShowMachineCenterPoint)},
        {"showMachineComponentEdges", "0", Get(&Params::IsShowMachineEdges)},
        {"showStockEdges", "0", Get(&Params::IsShowStockEdges)},
        {"meshruntimeadjustmentenabled", "0", Get(&Params::IsMeshRuntimeAdjustmentEnabled)},
        {"meshruntimeadjustmentlevel", "5", Get(&Params::GetMeshRuntimeAdjustmentLevel)},
        {"UseStlColor", "1", Get(&Params::GetUseStlColor)},
        {"displaytoolspindledirection", "0", Get(&Params::GetDisplayToolSpindleDirection), false},
        {"displayworkpiecespindledirection", "0", Get(&Params::GetDisplayWorkpieceSpindleDirection), false},
        {"MaintainAppearanceForRevolvedObjects", "1", Get(&Params::GetMaintainAppearanceForRevolvedObjects)},
        {"removeWorkpieceWhenSubunitaryStockResultsFromCutOffPickOff", "0", Get(&Params::GetHideWorkpieceOnSmallStock)},
        {"computeAllRevolvingJawsWhileClamping", "1", Get(&Params::GetComputeAllRevolvingJawsWhileClamping)},
        {"integratorssamplemenudisabled", "1", Get(&Params::GetIntegratorsSampleMenuDisabled), false},
        {"SimulationMetrics", "3", Get(&Params::GetSimulationMetrics)},
        {"maxFrameRate", "25", Get(&Params::GetMaxFrameRate)},
        {"coreEngine", "1", Get(&Params::GetCoreEngine)},
        {"DemsaIntegrateInOpenGLArena", "0", Get(&Params::GetDemsaIntegrateInOpenGLArena)},
        {"invalidTimeInfoThreshold", "6.500000", Get(&Params::GetInvalidTimeDataThreshold)},
        {"multiviewEnabled", "0", Get(&Params::IsMultiviewEnabled)},
        {"viewsLayout", "4", Get(&Params::GetViewsLayout)},
        {"showSelectedStream", "2", Get(&Params::GetShowSelectedStream)},
    };
}

std::vector<Key> ListKeys()
{
    std::vector<Key> keys;
    for (const auto& list : {ListChecks(), ListColors(), ListFiles(), ListViews(), ListOthers()})
        keys.insert(keys.end(), list.begin(), list.end());
    return keys;
}

/// As people write it: with a remark, with a key that nobody knows, and with a section of somebody else.
std::u16string MakeHandWrittenText(const std::vector<Key>& keys)
{
    // The remark holds a letter outside ASCII, which is one byte in Windows-1252, two in UTF-8 and
    // one 16-bit unit in UTF-16, so a wrong encoding would spoil it. The section name is in mixed
    // case and must still be found as startup.
    vxstring text = u"; F\u00FCr den Betrieb\r\n[StartUp]\r\n";
    for (const Key& key : keys)
        text += vxstring(key.name + " = " + key.value + "\r\n");
    // The other section has an autoload too; its 7 must neither reach the record nor be changed by
    // a write.
    text += u"unknown = 1\r\n\r\n[gui]\r\nautoload=7\r\n";
    return text.ToStdWString();
}

TEST_F(vxRovanIniParamsTest, KeepsEveryKeyInFilesOfEveryEncoding)
{
    using Format = platform::TextFormat;
    const std::vector<Key> keys = ListKeys();
    const std::u16string text = MakeHandWrittenText(keys);
    for (const Format& format :
         {Format{"", Format::Encoding::Windows1252}, Format{"", Format::Encoding::Utf8}, platform::MarkedUtf16})
    {
        const std::string bytes = format.Encode(text);
        Params params = Read(bytes);
        for (const Key& key : keys)
            EXPECT_EQ(key.get(params), vxstring(key.answer)) << key.name;

        params.WriteRovanIniParams(true);
        // A write without changes must give back the same bytes: remark, spaces around the equals
        // sign, unknown key, foreign section and encoding.
        EXPECT_EQ(GetContent(), bytes);

        params.SetAutoLoad(true);
        params.WriteRovanIniParams(true);
        std::u16string changed = text;
        // Replaces the 12 characters of the entry in the section in use. The one in the other
        // section is spelled without spaces and so isn't found here.
        changed.replace(text.find(u"autoload = 0"), 12, u"autoload = 1");
        EXPECT_EQ(GetContent(), format.Encode(changed));
    }
}

TEST_F(vxRovanIniParamsTest, WritesEveryKeyToItsSection)
{
    const std::vector<Key> keys = ListKeys();
    Params params = Read(vxstring(MakeHandWrittenText(keys)).ToAscii());
    misc::DeleteFile(GetPath());
    for (const auto& [set, section] : {std::pair(Params::CurrentSet, u"startup"), {Params::DefaultSet, u"defaults"}})
    {
        // The set chosen here decides which section the record writes to: startup first, then
        // defaults. The file was deleted before, so what Find sees comes from these writes.
        Params::SetParamsType(set);
        params.WriteRovanIniParams(true);
        for (const Key& key : keys)
            EXPECT_EQ(Find(key.name, section), vxstring(key.isWritten ? key.value : "(missing)")) << key.name;
    }
}

TEST_F(vxRovanIniParamsTest, WritesPartsOfItselfAlone)
{
    Params params = Read("[startup]\nautoload=0\nbgtype=2\nSimulationMetrics=3\n");
    params.SetAutoLoad(true);
    params.SetBgType(mmedia::vxOpenGLBackgroundImage::Color);
    params.SetSimulationMetrics(Params::TimeBased);
    // Joins the three entries in the order autoload, bgtype, SimulationMetrics, so the file starts
    // as 023.
    const auto getFile = [&] { return Find(u"autoload") + Find(u"bgtype") + Find(u"SimulationMetrics"); };
    params.WriteBackgroundColor();
    // Just bgtype has gone from 2 to 0; the changed autoload and metrics wait in the record.
    EXPECT_EQ(getFile(), u"003");
    params.WriteUIState();
    EXPECT_EQ(getFile(), u"002");
    params.SetBgType(mmedia::vxOpenGLBackgroundImage::Gradient);
    params.WriteRovanIniParams(false);
    // Now autoload is stored as 1, but bgtype stays 0 although the record holds Gradient: with
    // false, WriteRovanIniParams leaves the background type out.
    EXPECT_EQ(getFile(), u"102");
}

TEST_F(vxRovanIniParamsTest, LooksInDefaultsForWhatTheSectionLacks)
{
    // Three keys stand in both sections, and startup wins: autoload is 1 rather than 0, an empty
    // registrykey hides the d, and toolbarTipStyle is 3. The x in defaults does no harm as long as
    // startup has the key.
    const std::string content = "[defaults]\nautoload=0\nmultisample=2\nregistrykey=d\ntoolbarTipStyle=x\n"
                                "focusTool=1\nProximityThreshold=9\n"
                                "[startup]\nautoload=1\nregistrykey=\ntoolbarTipStyle=3\n";
    const Params current = Read(content);
    EXPECT_TRUE(current.GetAutoLoad());
    EXPECT_EQ(current.GetMultisample(), 2);
    EXPECT_EQ(current.GetRegistryKeyName(), u"");
    EXPECT_EQ(current.GetToolbarTipStyle(), 3);
    EXPECT_FALSE(current.IsFocusTool(0)); // such keys belong to their section
    // The 9 in defaults isn't used for this key, unlike the 2 for multisample; 5 is the built-in
    // value.
    EXPECT_EQ(current.GetToolPartsSafetyDistances().GetThreshold(), 5);
    // With defaults as the set in use, nothing covers its x any more, and the text fails as a
    // number.
    EXPECT_THAT([&] { Params(GetPath(), Params::DefaultSet); }, tests::Raises(misc::codes::NoNumberInText));
}

TEST_F(vxRovanIniParamsTest, StoresSettingsThatAreBackAtTheirDefaults)
{
    // A value that equals its default still has to be stored when the file says otherwise. With
    // multisample=8 in the file and 4 in the record, skipping the entry would bring the 8 back on
    // the next read.
    const struct
    {
        const char* entry;
        std::function<void(Params&)> reset;
        std::function<vxstring(const Params&)> get;
        std::u16string_view answer;
    } cases[] = {
        {"multisample=8", [](Params& params) { params.SetMultisample(4); }, Get(&Params::GetMultisample), u"4"},
        {"maxFrameRate=9", [](Params& params) { params.SetMaxFrameRate(1); }, Get(&Params::GetMaxFrameRate), u"1"},
        {"coreEngine=1", [](Params& params) { params.SetCoreEngine(0); }, Get(&Params::GetCoreEngine), u"0"},
        {"windowhandle=9", [](Params& params) { params.SetParentHandle(0); }, Get(&Params::GetParentHandle), u"0"},
        {"meshsmoothangle=9",
         [](Params& params) { params.SetMeshSmoothAngle(0); },
         Get(&Params::GetMeshSmoothAngle),
         u"0.000000"},
        {"crossyblue=1",
         [](Params& params) { params.SetCoordinateSystemColor({{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}); },
         GetCross(1, &misc::vxColor::GetBlue),
         u"0.000000"},
        {"layoutfilename=\\a", [](Params& params) { params.SetPathToLayout(u""); }, Get(&Params::GetPathToLayout), u""},
        {"resourcefilename=\\a.dll",
         [](Params& params) { params.SetResourceFileName(u""); },
         Get(&Params::GetResourceFileName),
         u""},
        {"resourcefilename=\\a.dll",
         [](Params& params) { params.SetResourceFileName(Params::GetUsualResourceFileName()); },
         [](const Params& params) { return Print(params.GetResourceFileName() == Params::GetUsualResourceFileName()); },
         u"1"},
    };
    // In the second round the old value is inherited: removing an entry from startup wouldn't help
    // there, since the read would fall back to defaults.
    for (const char* const section : {"[startup]\n", "[defaults]\n"})
        for (const auto& one : cases)
        {
            Params params = Read(section + std::string(one.entry));
            one.reset(params);
            params.WriteRovanIniParams(false);
            EXPECT_EQ(one.get(Read()), one.answer) << section << one.entry;
        }
}

TEST_F(vxRovanIniParamsTest, WritesNoEntriesThatSayNothing)
{
    Params params = Read("");
    // This name is set on purpose and still gives no entry, because the file is empty. In
    // StoresSettingsThatAreBackAtTheirDefaults the file already has an entry to correct.
    params.SetResourceFileName(u"vxRovan_res.dll");
    params.WriteRovanIniParams(true);
    for (const char* const key : {"multisample",
                                  "maxFrameRate",
                                  "coreEngine",
                                  "DemsaIntegrateInOpenGLArena",
                                  "crossxred",
                                  "windowhandle",
                                  "displayunitsystem",
                                  "resourcefilename",
                                  "mdfilename",
                                  "registrykey",
                                  "showTool",
                                  "showStock[2]"})
        EXPECT_EQ(Find(key), u"(missing)") << key;
}

TEST_F(vxRovanIniParamsTest, ReadsTolerancesOfOlderFiles)
{
    // The stl values expected from older entries fit (colldettolerance - parttolerance +
    // partoffset) / 2, held at 0 or above: (0.3 - 0.1 + 0.05) / 2 = 0.125 and (0 - 0 + 0.5) / 2 =
    // 0.25. A colldettolerance on its own becomes the target instead, or 0.1 if it is 0.
    const struct
    {
        const char* entries;
        double target;
        double stl;
        double offset;
    } cases[] = {
        {"", 0.1, 0, 0},
        {"colldettolerance=0.3", 0.3, 0, 0},
        {"colldettolerance=0", 0.1, 0, 0},
        {"colldettolerance=0.3\nparttolerance=0.1\npartoffset=0.05", 0.1, 0.125, 0.05},
        {"colldettolerance=0\npartoffset=0.5", 0, 0.25, 0.5},
        {"parttolerance=0.2", 0.2, 0, 0}, // never below 0
        {"targettolerance=0.2\ncolldettolerance=0.3\nparttolerance=0.1", 0.2, 0, 0},
        {"targettolerance=-1001\nstltolerance=-1001\ncolldettolerance=0.3", 0.3, 0, 0},
        {"stltolerance=-0.5", 0, -0.5, 0},
    };
    // One newer key is enough to set the older ones aside: with targettolerance=0.2 the stl value
    // is 0 despite them. The pair of -1001 counts as absent, so colldettolerance gives 0.3, while
    // a stltolerance of -0.5 is kept as it is.
    for (const auto& one : cases)
    {
        const Params params = Read(std::string("[startup]\n") + one.entries);
        EXPECT_DOUBLE_EQ(params.GetTargetTolerance(), one.target) << one.entries;
        EXPECT_DOUBLE_EQ(params.GetSTLTolerance(), one.stl) << one.entries;
        EXPECT_DOUBLE_EQ(params.GetTargetOffset(), one.offset) << one.entries;
    }
}

TEST_F(vxRovanIniParamsTest, UnderstandsUnusualEntries)
{
    // Mode 2 follows from betweenmovescollcontrolenabled=1 when CollisionDetectionMode is absent.
    // If both are there, CollisionDetectionMode=1 wins, while the length based key wins over it
    // and gives 3.
    const auto getMode = GetCollisions(&vxRovanCollisionDetectionParameters::GetMode);
    // The distance loses its sign and the text behind the number, so -2.5 mm is 2.5; 0 is replaced
    // by 1.
    const auto getDistance = GetCollisions([](const vxRovanCollisionDetectionParameters& collisions)
                                           { return collisions.GetInterpolatedCheckingParameters().GetMaxDistance(); });
    // The case of a gradient type's name doesn't matter, so Vertical gives 6. The unit system is
    // stricter: Inch isn't taken for inch.
    const auto getGradientType = [](const Params& params) { return Print(params.GetBgGradient().GetType()); };
    // Flags aren't read alike: 2 is off for autoload but on for integratorssamplemenudisabled.
    // Some values out of range fall back instead of failing: viewsLayout=7 to 0,
    // showSelectedStream=-5 to -1 and an unknown position to 4.
    const struct
    {
        const char* entries;
        std::function<vxstring(const Params&)> get;
        std::u16string_view answer;
    } cases[] = {
        {"autoload=2", Get(&Params::GetAutoLoad), u"0"},
        {"integratorssamplemenudisabled=2", Get(&Params::GetIntegratorsSampleMenuDisabled), u"1"},
        {"betweenmovescollcontrolenabled=1", getMode, u"2"},
        {"betweenmovescollcontrolenabled=1\nCollisionDetectionMode=1", getMode, u"1"},
        {"LengthBasedModeInterpolatedCollisionCheckingEnabled=1\nCollisionDetectionMode=1", getMode, u"3"},
        {"CollisionDetectionMaxDistance=-2.5 mm", getDistance, u"2.500000"},
        {"CollisionDetectionMaxDistance=0", getDistance, u"1.000000"},
        {"bggradientenabled=0", Get(&Params::GetBgType), u"0"},
        {"bggradientenabled=0\nbgtype=2", Get(&Params::GetBgType), u"2"},
        {"bggradienttype=Vertical", getGradientType, u"6"},
        {"screenPositionSimProgress=nowhere", Get(&Params::GetScreenPositionForSimProgress), u"4"},
        {"displayunitsystem=Inch", Get(&Params::HasDisplayUnitSystem), u"0"},
        {"coordinatesystemdisplayenabled=0", Get(&Params::IsCoordinateSystemCubeEnabled), u"0"},
        {"viewsLayout=7", Get(&Params::GetViewsLayout), u"0"},
        {"showSelectedStream=-5", Get(&Params::GetShowSelectedStream), u"-1"},
        {"MachineGeometriesFolderPath=\\no such folder", Get(&Params::GetMachineGeometriesFolderPath), u""},
        {"ProximityThreshold=", GetDistances(&vxRovanProximityDetectionParameters::GetThreshold), u"5.000000"},
    };
    for (const auto& one : cases)
        EXPECT_EQ(one.get(Read(std::string("[startup]\n") + one.entries)), one.answer) << one.entries;
    // A longer value is cut without an error: of 300 characters 254 remain.
    EXPECT_EQ(Read("[startup]\nregistrykey=" + std::string(300, 'x')).GetRegistryKeyName().size(), 254u);
}

TEST_F(vxRovanIniParamsTest, StopsReadingAtWhatMakesNoSense)
{
    // Puts the read off until the matcher calls it, which is when the exception can be caught. The
    // entry is copied, as the parameter is gone by then.
    const auto read = [&](const char* entry) { return [=, this] { Read(std::string("[startup]\n") + entry); }; };
    // An empty entry isn't forgiven for this key, unlike ProximityThreshold in the test above.
    EXPECT_THAT(read("dynamicgridspacing="), tests::Raises<vxmiscException>(misc::codes::NoNumberInText));
    EXPECT_THAT(read("crossyred=1.5"), testing::Throws<misc::vxRangeException<float>>());
    EXPECT_THAT(read("CollisionDetectionMode=5"),
                tests::Raises<exceptions::vxRovanException>(codes::UnknownCollisionDetectionMode));

    Params params = Read("[startup]\nmultisample=8\n");
    Hold("[startup]\nautostart=1\ncrossyred=1.5\nmultisample=2\n");
    EXPECT_ANY_THROW(params.ReadRovanIniParams());
    // A failed read isn't rolled back: autostart already comes from the new file, while
    // multisample still has the old 8 and not 2. A record whose read has thrown is thus a mixture.
    EXPECT_TRUE(params.GetAutoStart());
    EXPECT_EQ(params.GetMultisample(), 8);
}

TEST_F(vxRovanIniParamsTest, RefusesToWriteWhatHasNoName)
{
    Params params = Read("");
    // Type 7 has no name to put in the file, and the write has to throw rather than store
    // something else.
    params.SetBgGradient({7, {}, {}});
    EXPECT_THAT([&] { params.WriteBackgroundColor(); }, tests::Raises(0, u"Unknown gradient type."));
    params.SetReferenceRulerPosition(mmedia::vxScreenPosition::Tile);
    // The gradient is still 7 here, yet the message is about the position, since false leaves the
    // background out.
    EXPECT_THAT([&] { params.WriteRovanIniParams(false); }, tests::Raises(0, u"Unknown position type."));
}

TEST_F(vxRovanIniParamsTest, ReadsFlagsOfSuboptions)
{
    Hold("[defaults]\na=2,1\n[startup]\na=3,0\nb=4,1\n");
    const auto get = [&](const char* key, unsigned int defaults)
    { return Params::GetIniSuboptionsAsFlags(u"startup", key, defaults, 7, GetPath()); };
    // The entry in the file outweighs the 5 handed in as defaults.
    EXPECT_EQ(get("a", 5), 3u);
    EXPECT_EQ(get("b", 5), 5u);
}

TEST_F(vxRovanIniParamsTest, FindsFilesBesideTheProgram)
{
    const vxstring folder = Params::GetExecutablesDirectory();
    EXPECT_TRUE(misc::IsDirectory(folder));
    // The verifier's path is relative, so it is joined to the program's folder and its dots are
    // resolved: sub and .. cancel out, leaving v.dll. The NC path has a drive and comes back as
    // written, dots included.
    const Params params = Read("[startup]\nverifierFileName=sub\\..\\.\\v.dll\nncfilename=C:\\a\\..\\b\n");
    EXPECT_EQ(params.GetVerifierFileName(), folder + u"v.dll");
    EXPECT_EQ(params.GetOriginalVerifierFileName(), u"sub\\..\\.\\v.dll");
    EXPECT_EQ(params.GetNCFileName(), u"C:\\a\\..\\b");
    EXPECT_EQ(params.GetDefKeyFileName(), u"");

    // Joins the two texts as they are and adds no separator, so the directory has to end in a
    // backslash if the file is to lie inside it.
    EXPECT_EQ(Params::GetFullPathRelativeToGivenDirectory(u"a\\b.ini", u"C:\\x"), u"C:\\xa\\b.ini");
    EXPECT_EQ(Params::GetFullPathRelativeToGivenDirectory(u"a\\b.ini", u"C:\\x\\"), u"C:\\x\\a\\b.ini");
    // Goes up from b to a and down into c. Where the two paths share no root, as with another
    // drive or a server, the target comes back whole.
    EXPECT_EQ(Params::GetRelativeFilePath(u"\\a\\b\\from.txt", false, u"\\a\\c\\to.txt", false), u"..\\c\\to.txt");
    EXPECT_EQ(Params::GetRelativeFilePath(u"C:\\a", true, u"D:\\a\\to.txt", false), u"D:\\a\\to.txt");
    EXPECT_EQ(Params::GetRelativeFilePath(u"\\a", true, u"\\\\server\\to.txt", false), u"\\\\server\\to.txt");
}

TEST_F(vxRovanIniParamsTest, TellsSilentHostsThatTheVerifierCantSaveItsSettings)
{
    using interact::vxLocaleSilentMsgBox;
    // Installs a silent message box as the instance for the time of one read and tells whether it
    // has collected something. The result is 1 or 0, not the number of messages.
    const auto countMessages = [&](const vxstring& path)
    {
        const auto texts = rovan::Messages::GetInstance();
        const auto locale = misc::MakeAutoPointer<vxLocaleSilentMsgBox>(texts, nullptr);
        rovan::Messages::SetInstance(locale);
        Read("[startup]\nverifierGUIIniFileName=" + path.ToAscii());
        // Takes the silent box out again, so that later reads and tests don't report to it.
        rovan::Messages::SetInstance(nullptr);
        return locale->GetCollectedMessages() ? 1 : 0;
    };
    std::filesystem::create_directory(m_folder.Path() / "folder");
    EXPECT_EQ(countMessages(u""), 0);
    EXPECT_EQ(countMessages(GetPath("new.ini")), 0);
    // A missing folder in a place that can be written to is no reason for a message; below /proc
    // nothing can be created, so one is expected.
    EXPECT_EQ(countMessages(GetPath("no/such/folder/new.ini")), 0);
    EXPECT_EQ(countMessages(u"\\proc\\no such folder\\new.ini"), 1);

    const std::filesystem::directory_iterator files(m_folder.Path());
    // The two are x.ini and folder. A leftover new.ini or no would raise the count.
    EXPECT_EQ(std::distance(begin(files), end(files)), 2) << "the check has left something behind";
}

TEST_F(vxRovanIniParamsTest, WritesAllOrNothing)
{
    const std::string content = "[startup]\nautoload=1\n";
    Params params = Read(content);
    params.SetAutoLoad(false);
    {
        // Limits the first write alone: the object ends with this block, and the second write has
        // room again.
        const tests::FullDisk full(1000); // enough for a few keys
        params.WriteRovanIniParams(true);
    }
    // The failed write must leave the old file whole rather than cut off after the first keys.
    EXPECT_EQ(GetContent(), content);
    params.WriteRovanIniParams(true);
    EXPECT_FALSE(Read().GetAutoLoad());
}

TEST_F(vxRovanIniParamsTest, LogsThatItCantBeWritten)
{
    Params params = Read("");
    // No file can be made below /proc, so the write fails; it is expected to log one line and not
    // to throw. The path is logged with slashes, though it is set with backslashes.
    params.SetIniFilePath(u"\\proc\\no such folder\\x.ini");
    tests::ApplicationLog log;
    params.WriteBackgroundColor();
    EXPECT_THAT(log.TakeLines(), testing::ElementsAre(testing::HasSubstr("/proc/no such folder/x.ini")));
}

} // namespace
