/*
 * Builds the lists of settings that tie ini keys to members of vxRovanIniParams, each with its
 * text form, its default and the rule for storing it. The Make helpers turn a key and a way to
 * reach a value into an IniSetting; the List methods string these together, and the member
 * initializers of IniTable join the lists into its four groups. An entry's place in its list
 * decides when its key is written. The lambdas made here hold no record but are given one on each
 * call, so one table can serve many records.
 */
#include <rovan/settings/IniTable.h>

#include <rovan/settings/inirules.h>

#include <misc/files/filesystem.h>

#include <platform/lasting.h>

#include <algorithm>
#include <cmath>

using namespace iniforms;
using Params = vxRovanIniParams;
using Position = mmedia::vxScreenPosition;

namespace
{

constexpr IniRule OnlyRead{.store = Store::Never};
constexpr IniRule UnlessRead{.store = Store::UnlessRead};
constexpr IniRule UnlessDefault{.store = Store::UnlessDefault};
// The store rule keeps its default here, so these settings are still always written.
constexpr IniRule OwnSection{.lookup = IniSection::Lookup::OwnOnly};

// Reading assigns the name to the member as a whole, while writing takes back its `given` text.
// File is a template parameter, so the file members need not share one type. The default is an
// empty name.
template <class File>
IniSetting MakeFile(const misc::vxstring& key, File Params::* file, const IniRule& rule = {})
{
    return MakeSetting(
        key,
        Text,
        [=](const Params& params) { return (params.*file).given; },
        [=](Params& params, const misc::vxstring& name) { params.*file = name; },
        {},
        rule);
}

/// The first view's key is the plain one, the second's ends in "[2]".
template <class T, class Record>
IniSetting MakeForView(int view, const misc::vxstring& key, const Form<T>& form,
                       T (Record::*member)[rovan::SharedSettings::ViewCount],
                       const std::type_identity_t<T>& defaultValue, const IniRule& rule)
{
    // The number in the key is one more than the index: for "showTool", index 2 gives
    // "showTool[3]". Index 0 has no ending at all.
    const misc::vxstring ending = view == 0 ? misc::vxstring() : u"[" + misc::ToString(view + 1) + u"]";
    return MakeSetting(
        key + ending,
        form,
        [=](const Params& params) { return (params.*member)[view]; },
        [=](Params& params, const T& value) { (params.*member)[view] = value; },
        defaultValue,
        rule);
}

/// A value within a record of its own.
template <class Part, class T, class Get, class Set>
IniSetting MakeInPart(Part rovan::SharedSettings::* part, const misc::vxstring& key, const Form<T>& form, Get get,
                      Set set, const std::type_identity_t<T>& defaultValue, const IniRule& rule = {})
{
    // std::invoke takes member functions as well as free ones such as GetMaxDistance, so either
    // can serve as get and set. The setter works on the part inside params, not on a copy. The
    // return type T lets a getter return something that merely converts to T.
    return MakeSetting(
        key,
        form,
        [=](const Params& params) -> T { return std::invoke(get, params.*part); },
        [=](Params& params, const T& value) { std::invoke(set, params.*part, value); },
        defaultValue,
        rule);
}

using Collisions = vxRovanCollisionDetectionParameters;

// The limits lie one level deeper than the other collision values, in a record within the record,
// so no single member function of Collisions can be handed to MakeInPart. These four free
// functions bridge that step.
double GetMaxDistance(const Collisions& collisions)
{
    return collisions.GetInterpolatedCheckingParameters().GetMaxDistance();
}

// Copies all limits, changes one and puts them back, so the angle limit stays as it was. The sign
// is dropped: -2 is stored as 2.
void SetMaxDistance(Collisions& collisions, double distance)
{
    Collisions::InterpolatedCheckingParameters limits = collisions.GetInterpolatedCheckingParameters();
    limits.SetMaxDistance(std::abs(distance));
    collisions.SetInterpolatedCheckingParameters(limits);
}

double GetMaxAngleChange(const Collisions& collisions)
{
    return collisions.GetInterpolatedCheckingParameters().GetMaxAngleChange();
}

// Works like SetMaxDistance and leaves the distance limit alone, so the two keys can be read in
// either order. An angle of -3 is stored as 3.
void SetMaxAngleChange(Collisions& collisions, double angle)
{
    Collisions::InterpolatedCheckingParameters limits = collisions.GetInterpolatedCheckingParameters();
    limits.SetMaxAngleChange(std::abs(angle));
    collisions.SetInterpolatedCheckingParameters(limits);
}

// A number outside 0 to 4 gives the default instead of the nearest layout: with the default 0 from
// ListScreen, 3 stays 3, while 7 and -1 both become 0. The lambdas capture nothing, so they
// convert to the plain function pointers that Form holds.
constexpr Form<int> Layout{
    [](const misc::vxstring& text, const int& defaultValue)
    {
        const int layout = Whole<int>.parse(text, defaultValue);
        return layout < 0 || layout > 4 ? defaultValue : layout;
    },
    Whole<int>.print,
};

// The default doubles as the lower bound. ListScreen passes -1, so 2 stays 2 and -5 becomes -1,
// which leaves a single number for all streams.
constexpr Form<int> Stream{
    [](const misc::vxstring& text, const int& all) { return std::max(Whole<int>.parse(text, all), all); },
    Whole<int>.print,
};

/// Only one that is there.
constexpr Form<misc::vxstring> Folder{
    [](const misc::vxstring& name, const misc::vxstring& none)
    {
        // The check and the result both use the full path, so the member holds that path and not
        // the text from the file. ListMeshes pairs this form with OnlyRead, which keeps the path
        // from replacing the text that was given.
        const misc::vxstring folder = Params::GetFullPathRelativeToExeLocation(name);
        return misc::IsDirectory(folder) ? folder : none;
    },
    Text.print,
};

} // namespace

const IniTable& IniTable::Get()
{
    return platform::GetLasting<IniTable>();
}

// Copies the lists one after another. Their order and any repeated entries are kept, and an empty
// list adds nothing.
IniTable::Settings IniTable::Join(const std::vector<Settings>& lists)
{
    Settings all;
    for (const Settings& list : lists)
        all.insert(all.end(), list.begin(), list.end());
    return all;
}

// The machine and NC files are stored only when a name is set, since an empty one stands for none;
// the two key files are stored in any case. The window handle combines two rules: "defaults" is
// not consulted for it, and it is written only where the file would give another number.
IniTable::Settings IniTable::ListStart()
{
    return {
        MakeFile(u"mdfilename", &Params::m_machineFile, UnlessDefault),
        MakeFile(u"ncfilename", &Params::m_ncFile, UnlessDefault),
        MakeFile(u"crtkeyfilename", &Params::m_currentKeyFile),
        MakeFile(u"defkeyfilename", &Params::m_defaultKeyFile),
        MakeSetting(u"autoload", Flag, &Params::m_loadsAtStart, true),
        MakeSetting(u"autostart", Flag, &Params::m_runsAtStart, false),
        MakeSetting(u"windowhandle",
                    Whole<std::uint32_t>,
                    &Params::m_parentWindow,
                    0,
                    {Store::UnlessRead, IniSection::Lookup::OwnOnly}),
        MakeSetting(u"integratorssamplemenudisabled",
                    NonZero,
                    &Params::m_hidesSampleMenu,
                    false,
                    {Store::Never, IniSection::Lookup::OwnOnly}),
        inirules::MakeDisplayUnits(),
    };
}

IniTable::Settings IniTable::ListCollisions()
{
    using Record = vxRovanCollisionDetectionParameters;
    // The parameters are auto because the forms and accessors differ in type from key to key. The
    // default need not match exactly: std::type_identity_t keeps it out of the deduction of T, so
    // the int 1 for the greatest distance becomes a double. No rule is passed, so these values are
    // always stored and may come from "defaults".
    const auto make = [](const char16_t* key, const auto& form, auto get, auto set, auto defaultValue)
    { return MakeInPart(&Params::m_collisionDetection, key, form, get, set, defaultValue); };
    return {
        make(u"collcontrolenabled",
             Flag,
             &Record::IsCollisionControlEngineEnabled,
             &Record::EnableCollisionControlEngine,
             true),
        make(u"objectcomponentscollisiondetailscomputingenabled",
             Flag,
             &Record::IsObjectComponentsCollisionDetailsComputingEnabled,
             &Record::SetObjectComponentsCollisionDetailsComputingEnabled,
             false),
        inirules::MakeCollisionMode(),
        make(u"CollisionDetectionMaxDistance", Decimal<double>, GetMaxDistance, SetMaxDistance, 1),
        make(u"CollisionDetectionMaxAngleChange", Decimal<double>, GetMaxAngleChange, SetMaxAngleChange, 3),
        make(u"EnableCCWithWorkpieceWhenVerifierEnabled",
             Flag,
             &Record::IsCCWithWorkpieceEnabledWhenVerifierEnabled,
             &Record::EnableCCWithWorkpieceWhenVerifierEnabled,
             false),
        make(
            u"EnableCollisionColor", Flag, &Record::IsCollisionColoringEnabled, &Record::EnableCollisionColoring, true),
        make(u"EnableCollisionColorForTailstockWarnings",
             Flag,
             &Record::IsCollisionColoringForTailstockWarningsEnabled,
             &Record::EnableCollisionColoringForTailstockWarnings,
             true),
    };
}

IniTable::Settings IniTable::ListProximity()
{
    using Record = vxRovanProximityDetectionParameters;
    // Distances are taken from the section alone. If it lacks ProximityThreshold, the result is 5
    // even when "defaults" has another number; the three tool thresholds fall back to 0 in the
    // same way. The two flags that enable detection do look in "defaults".
    const auto makeDistance = [](const char16_t* key, auto get, auto set, double defaultValue)
    { return MakeInPart(&Params::m_safetyDistances, key, Distance<double>, get, set, defaultValue, OwnSection); };
    // The last entry has a strict form: text that is no number raises misc::codes::NoNumberInText
    // instead of being taken as some value.
    return {
        MakeSetting(u"ProximityDetectionEnabled", Flag, &Params::m_checksProximity, false),
        MakeInPart(&Params::m_safetyDistances,
                   u"ToolPartsProximityDetectionEnabled",
                   Flag,
                   &Record::IsToolPartsProximityDetectionEnabled,
                   &Record::SetToolPartsProximityDetectionEnabled,
                   false),
        makeDistance(u"ProximityThreshold", &Record::GetThreshold, &Record::SetThreshold, 5),
        makeDistance(u"ToolHolderProximityThreshold",
                     &Record::GetToolHolderProximityThreshold,
                     &Record::SetToolHolderProximityThreshold,
                     0),
        makeDistance(u"ToolArborProximityThreshold",
                     &Record::GetToolArborProximityThreshold,
                     &Record::SetToolArborProximityThreshold,
                     0),
        makeDistance(u"ToolShaftProximityThreshold",
                     &Record::GetToolShaftProximityThreshold,
                     &Record::SetToolShaftProximityThreshold,
                     0),
        inirules::MakeTolerances(),
        MakeSetting(u"disablemachineconfig", StrictNonZero, &Params::m_disablesMachineConfig, false),
    };
}

// Kept apart from the other lists because IniTable offers the background as a group that can be
// written alone. The image name is plain text rather than a MakeFile entry, so it is stored in the
// member just as it was read.
IniTable::Settings IniTable::ListBackground()
{
    return {
        inirules::MakeColor({u"bgred", u"bggreen", u"bgblue"}, &Params::GetBgColor, &Params::SetBgColor),
        inirules::MakeBackgroundType(),
        MakeSetting(u"bgimagefile", Text, &Params::m_backgroundImage, {}),
        MakeSetting(u"bgimageposition", Whole<Position::position>, &Params::m_backgroundPosition, Position::Fill),
        inirules::MakeGradient(),
    };
}

// Goes view by view: seven visibilities and two focus flags for index 0, then the same nine for
// index 1, and so on.
IniTable::Settings IniTable::ListViews()
{
    Settings settings;
    for (int view = 0; view < Params::ViewCount; ++view)
    {
        // A whole number, not a flag, leaves room for -1, which stands for no choice;
        // UnlessDefault keeps it out of the file. The lambda refers to the loop's view, but
        // MakeForView takes the index by value and captures its own copy, so the settings stay
        // valid after the loop.
        const auto addVisibility = [&](const char16_t* key, auto member)
        { settings.push_back(MakeForView(view, key, Whole<int>, member, -1, UnlessDefault)); };
        addVisibility(u"showTool", &Params::m_showsTool);
        addVisibility(u"showFixture", &Params::m_showsFixture);
        addVisibility(u"showToolpath", &Params::m_showsToolpath);
        addVisibility(u"showWorkpiece", &Params::m_showsWorkpiece);
        addVisibility(u"showHousing", &Params::m_showsHousing);
        addVisibility(u"showStock", &Params::m_showsStock);
        addVisibility(u"showInitialStock", &Params::m_showsInitialStock);

        // With OwnSection, an entry in "defaults" can't override the defaults below, which differ
        // from view to view.
        const auto addFocus = [&](const char16_t* key, auto member, bool defaultValue)
        { settings.push_back(MakeForView(view, key, NonZero, member, defaultValue, OwnSection)); };
        // Index 0 focuses on neither, 1 and 2 on the workpiece, 3 on the tool. So "focusTool[4]"
        // is true by default and "focusWorkpiece[4]" is false.
        addFocus(u"focusTool", &Params::m_focusesTool, view == 3);
        addFocus(u"focusWorkpiece", &Params::m_focusesWorkpiece, view == 1 || view == 2);
    }
    return settings;
}

IniTable::Settings IniTable::ListScreen()
{
    // The default of SimulationMetrics is fetched while the list is built and then stays fixed in
    // it. The -1 of showSelectedStream must remain the lowest value, since Stream uses it as its
    // bound: with 0 as the default, a stored -1 would be read as 0 and the choice of all streams
    // would be lost.
    return {
        MakeSetting(u"coordinatesystemdisplayenabled", Flag, &Params::m_showsCross, true),
        inirules::MakeCrossCube(),
        MakeSetting(u"referencerulerdisplayenabled", Flag, &Params::m_showsRuler, true),
        MakeSetting(u"dynamicgridenabled", Flag, &Params::m_showsGrid, false),
        MakeSetting(u"dynamicgridauto", Flag, &Params::m_spacesGrid, true),
        MakeSetting(u"dynamicgridspacing", Decimal<double>, &Params::m_gridSpacing, 0.06),
        MakeSetting(u"showCenterPoint", Flag, &Params::m_showsCenter, false),
        MakeSetting(u"showMachineCenterPoint", Flag, &Params::m_showsMachineCenter, true),
        MakeSetting(u"SimulationMetrics",
                    Whole<Params::vxSimulationMetrics>,
                    &Params::m_metrics,
                    Params::GetSimulationMetricsDefault()),
        MakeSetting(u"multiviewEnabled", Flag, &Params::m_showsSeveralViews, true),
        MakeSetting(u"viewsLayout", Layout, &Params::m_viewsLayout, 0),
        MakeSetting(u"showSelectedStream", Stream, &Params::m_selectedStream, -1),
    };
}

IniTable::Settings IniTable::ListDrawing()
{
    // The multisample number gets a key only where the file, "defaults" included, would give
    // another one. The two spindle flags are read but not stored, so a change in memory doesn't
    // reach the file. The resource file is first made as an ordinary file setting, which
    // inirules::MakeResources then takes to build the entry for the list.
    return {
        inirules::MakeCrossColors(),
        MakeFile(u"verifierFileName", &Params::m_verifier),
        MakeFile(u"verifierGUIFileName", &Params::m_verifierGui),
        MakeFile(u"verifierGUIResourceFileName", &Params::m_verifierGuiResources),
        MakeFile(u"verifierGUIIniFileName", &Params::m_verifierGuiIniFile),
        MakeSetting(u"multisample", Whole<int>, &Params::m_multisample, 4, UnlessRead),
        MakeSetting(u"meshsmoothangle", Decimal<double>, &Params::m_smoothAngle, 20),
        MakeSetting(u"showMachineComponentEdges", Flag, &Params::m_showsMachineEdges, true),
        MakeSetting(u"showStockEdges", Flag, &Params::m_showsStockEdges, true),
        inirules::MakeResources(MakeFile(u"resourcefilename", &Params::m_resources)),
        MakeSetting(u"displaytoolspindledirection", Flag, &Params::m_showsToolSpindle, true, OnlyRead),
        MakeSetting(u"displayworkpiecespindledirection", Flag, &Params::m_showsWorkpieceSpindle, true, OnlyRead),
    };
}

IniTable::Settings IniTable::ListOverlays()
{
    // Corner raises an exception on writing a position that only images can have, so the four
    // position members here must hold real corners. Progress and the move list both default to the
    // top right; as the move list is off by default, only progress is shown there at first.
    return {
        MakeSetting(u"coordinatecrossposition", Corner, &Params::m_crossPosition, Position::BottomLeft),
        MakeSetting(u"referencerulerposition", Corner, &Params::m_rulerPosition, Position::BottomRight),
        MakeSetting(u"enableScreenPositionSimProgress", Flag, &Params::m_showsProgress, true),
        MakeSetting(u"screenPositionSimProgress", Corner, &Params::m_progressPosition, Position::TopRight),
        inirules::MakeColor({u"graphicsViewColorRed", u"graphicsViewColorGreen", u"graphicsViewColorBlue"},
                            &Params::GetGraphicsViewTextColor,
                            &Params::SetGraphicsViewTextColor),
        MakeSetting(u"animationeffectslength", StrictWhole<std::uint32_t>, &Params::m_animationLength, 600),
        MakeSetting(u"toolbarTipStyle", StrictWhole<std::int32_t>, &Params::m_toolbarTipStyle, 0),
        MakeSetting(u"embeddedmovelistposition", Corner, &Params::m_moveListPosition, Position::TopRight),
        MakeSetting(u"embeddedmovelistdisplayenabled", Flag, &Params::m_showsMoveList, false),
    };
}

IniTable::Settings IniTable::ListRunning()
{
    // The command file, the alternate resources and both registry texts are empty by default and
    // then leave no key behind. The log file name is only read, so it has to be entered in the ini
    // file by hand.
    return {
        MakeSetting(u"maxFrameRate", StrictWhole<std::int32_t>, &Params::m_maxFrameRate, 1, UnlessRead),
        inirules::MakeCoreEngine(),
        MakeSetting(u"invalidTimeInfoThreshold", Decimal<double>, &Params::m_invalidTimeThreshold, 5),
        inirules::MakeLayoutFile(),
        MakeFile(u"simulationcommandsfilename", &Params::m_commandFile, UnlessDefault),
        MakeFile(u"alternateresourcefile", &Params::m_alternateResources, UnlessDefault),
        MakeSetting(u"registrykey", Text, &Params::m_registryKey, {}, UnlessDefault),
        MakeSetting(u"registryprofilename", Text, &Params::m_registryProfile, {}, UnlessDefault),
        MakeFile(u"logfilename", &Params::m_logFile, OnlyRead),
    };
}

IniTable::Settings IniTable::ListMeshes()
{
    // The adjustment level has a key of its own beside the flag, so switching the adjustment off
    // doesn't lose the level. The geometries folder is empty when the file names none or names one
    // that isn't there.
    return {
        MakeSetting(u"MachineGeometriesFolderPath", Folder, &Params::m_geometriesFolder, {}, OnlyRead),
        MakeSetting(u"meshruntimeadjustmentenabled", Flag, &Params::m_adjustsMeshes, true),
        MakeSetting(u"meshruntimeadjustmentlevel", Whole<std::uint32_t>, &Params::m_meshAdjustmentLevel, 2),
        MakeSetting(u"UseStlColor", Flag, &Params::m_usesStlColor, false),
        MakeSetting(u"MaintainAppearanceForRevolvedObjects", Flag, &Params::m_keepsRevolvedAppearance, false),
        MakeSetting(
            u"removeWorkpieceWhenSubunitaryStockResultsFromCutOffPickOff", Flag, &Params::m_hidesCutOffWorkpiece, true),
        MakeSetting(u"computeAllRevolvingJawsWhileClamping", Flag, &Params::m_revolvesAllJaws, false),
    };
}
