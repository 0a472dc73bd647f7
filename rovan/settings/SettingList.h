/*
 * Declares each setting once, as a member whose initializer holds its key, default, effect and
 * rule for the ini file. Constructing the list runs these initializers from top to bottom, and
 * each member registers itself, so the order of declaration becomes the order of GetAll. Records
 * don't copy the list: they use the addresses of its members as keys and fall back on the defaults
 * that stand here. Some members are whole records, and the SettingPart lines after them read and
 * change single values inside.
 */
#pragma once

#include <rovan/settings/Setting.h>
#include <rovan/settings/SettingFile.h>
#include <rovan/settings/SimulationMetrics.h>
#include <rovan/settings/inirules.h>
#include <rovan/settings/tolerances.h>
#include <rovan/settings/vxRovanCollisionDetectionParameters.h>
#include <rovan/settings/vxRovanProximityDetectionParameters.h>

#include <mmedia/values/vxColorGradient.h>
#include <mmedia/values/vxOpenGLBackgroundImage.h>

#include <misc/core/units.h>

#include <vector>

namespace rovan
{

/// All settings, in the order in which files have them. Each line gives the name in the code, the key in the ini file,
/// the default and where the setting takes effect; whatever else stands there only says how the file has it.
///
/// SharedSettings holds their values, and gives them by what stands here.
class ROVAN_API SettingList
{
public:
    SettingList();
    // A copy would be wrong in two ways: m_all would point into the old list, and so would the
    // getters and setters that the settings have bound to their own address.
    SettingList(const SettingList&) = delete;
    SettingList& operator=(const SettingList&) = delete;

    // Records find their values by the addresses of the members, so whoever reads or sets a value
    // has to use this same list.
    [[nodiscard]] static const SettingList& Get();
    // In the order in which the members are declared; moving a member moves its line in the file,
    // too.
    [[nodiscard]] const std::vector<const ListedSetting*>& GetAll() const noexcept { return m_all; }

private:
    // The constructor of ListedSetting appends to m_all, which is private.
    friend ListedSetting;
    std::vector<const ListedSetting*> m_all; // before the settings, which add themselves

    using enum Effect;
    using Collisions = vxRovanCollisionDetectionParameters;
    using Distances = vxRovanProximityDetectionParameters;
    using Position = mmedia::vxScreenPosition;
    using Metrics = SimulationMetrics;

    // For keys that a file may give but that aren't written back: changing such a value in a
    // record doesn't reach the file.
    static constexpr IniRule OnlyRead{.store = Store::Never};
    static constexpr IniRule UnlessRead{.store = Store::UnlessRead};
    static constexpr IniRule UnlessDefault{.store = Store::UnlessDefault};
    static constexpr IniRule OwnSection{.isOfSection = true};
    static constexpr IniRule OfBackground{.part = IniPart::Background};
    static constexpr IniRule OfUser{.part = IniPart::UserInterface};
    // Combines two rules, as a line can name only one: left out when it has its default, and part
    // of the user interface.
    static constexpr IniRule Shown{.store = Store::UnlessDefault, .part = IniPart::UserInterface};
    static constexpr IniRule Followed{.isOfSection = true, .part = IniPart::UserInterface};

    // What each view shows: 0 for hidden, 1 for visible, 2 for transparent, -1 for what it showed before.
    static constexpr PerView<int> Visible{1, 1, 1, 1};
    // What a file without the key says, in contrast to Visible, which a record has before anybody
    // fills it. A missing showTool thus gives -1 and leaves the view alone, while a new record
    // shows the tool with 1.
    static constexpr PerView<int> AsBefore{-1, -1, -1, -1};

public:
    // clang-format off

    // Start
    Setting<SettingFile> machineFile{*this, u"mdfilename", {}, Application, UnlessDefault};
    // An empty default leaves both the given name and the full path empty, and UnlessDefault then
    // keeps the key out of the file.
    Setting<SettingFile> ncFile{*this, u"ncfilename", {}, Application, UnlessDefault};
    Setting<SettingFile> currentKeyFile{*this, u"crtkeyfilename", {}, Application};
    Setting<SettingFile> defaultKeyFile{*this, u"defkeyfilename", {}, Application};
    // Bool without a form, so it is written as a Flag; lines that need another notation, such as
    // hidesSampleMenu, name their form.
    Setting<bool> loadsAtStart{*this, u"autoload", true, Application};
    Setting<bool> runsAtStart{*this, u"autostart", false, Application};
    Setting<std::uint32_t> parentWindow{*this, u"windowhandle", 0, Application,
        {Store::UnlessRead, true}};
    Setting<bool> hidesSampleMenu{*this, u"integratorssamplemenudisabled", iniforms::NonZero, false, Application,
        {Store::Never, true}};
    // Optional, so that no choice differs from every unit system. Ask HasDisplayUnitSystem first,
    // since GetDisplayUnitSystem throws while this is empty.
    Setting<std::optional<measures::vxUnitsFactory::Units>> displayUnits{*this, u"displayunitsystem",
        inirules::MakeDisplayUnits(), {}, Simulation};

    // Checks
    Setting<Collisions> collisionDetection{*this, u"CollisionDetectionMode", inirules::MakeCollisionMode(), {}, Checks};
    // The value true counts only for a file without the key. What a new record says comes from a
    // default Collisions, as for the other parts of this record.
    SettingPart checksCollisions{*this, u"collcontrolenabled", collisionDetection,
        &Collisions::IsCollisionControlEngineEnabled, &Collisions::EnableCollisionControlEngine, true, Checks};
    SettingPart tellsToolParts{*this, u"objectcomponentscollisiondetailscomputingenabled", collisionDetection,
        &Collisions::IsObjectComponentsCollisionDetailsComputingEnabled,
        &Collisions::SetObjectComponentsCollisionDetailsComputingEnabled, false, Checks};
    // Takes functions of inirules instead of members of Collisions. Both work, because the part
    // calls them through std::invoke with the record as first argument.
    SettingPart mostDistance{*this, u"CollisionDetectionMaxDistance", collisionDetection, inirules::GetMaxDistance,
        inirules::SetMaxDistance, 1, Checks};
    SettingPart mostAngle{*this, u"CollisionDetectionMaxAngleChange", collisionDetection, inirules::GetMaxAngleChange,
        inirules::SetMaxAngleChange, 3, Checks};
    SettingPart checksCutWorkpieces{*this, u"EnableCCWithWorkpieceWhenVerifierEnabled", collisionDetection,
        &Collisions::IsCCWithWorkpieceEnabledWhenVerifierEnabled, &Collisions::EnableCCWithWorkpieceWhenVerifierEnabled,
        false, Checks};
    SettingPart coloursCollisions{*this, u"EnableCollisionColor", collisionDetection,
        &Collisions::IsCollisionColoringEnabled, &Collisions::EnableCollisionColoring, true, Checks};
    SettingPart coloursTailstocks{*this, u"EnableCollisionColorForTailstockWarnings", collisionDetection,
        &Collisions::IsCollisionColoringForTailstockWarningsEnabled,
        &Collisions::EnableCollisionColoringForTailstockWarnings, true, Checks};
    // A setting beside the distances and not a part of them, so replacing safetyDistances leaves
    // this switch as it is.
    Setting<bool> checksProximity{*this, u"ProximityDetectionEnabled", false, Checks};
    // Has neither a key nor an entry in the file. It is there to hold the distances in a record,
    // and the parts that follow bring them to the file one by one.
    Setting<Distances> safetyDistances{*this, {}, IniSetting(), {}, Checks};
    SettingPart checksToolParts{*this, u"ToolPartsProximityDetectionEnabled", safetyDistances,
        &Distances::IsToolPartsProximityDetectionEnabled, &Distances::SetToolPartsProximityDetectionEnabled, false,
        Checks};
    // A file without the key means 5 here, but 0 for holder, arbor and shaft below. A new record
    // has what a default Distances says instead.
    SettingPart safetyDistance{*this, u"ProximityThreshold", safetyDistances, &Distances::GetThreshold,
        &Distances::SetThreshold, 5, Checks, OwnSection};
    SettingPart holderDistance{*this, u"ToolHolderProximityThreshold", safetyDistances,
        &Distances::GetToolHolderProximityThreshold, &Distances::SetToolHolderProximityThreshold, 0, Checks,
        OwnSection};
    SettingPart arborDistance{*this, u"ToolArborProximityThreshold", safetyDistances,
        &Distances::GetToolArborProximityThreshold, &Distances::SetToolArborProximityThreshold, 0, Checks, OwnSection};
    SettingPart shaftDistance{*this, u"ToolShaftProximityThreshold", safetyDistances,
        &Distances::GetToolShaftProximityThreshold, &Distances::SetToolShaftProximityThreshold, 0, Checks, OwnSection};
    // The entry made here is the only one among the three values: stlTolerance and targetOffset
    // have a key but an empty IniSetting, so taking this one away would leave them without a line
    // that handles them.
    Setting<double> targetTolerance{*this, u"targettolerance", inirules::MakeTolerances(), UsualTargetTolerance,
        Simulation};
    Setting<double> stlTolerance{*this, u"stltolerance", IniSetting(), 0, Simulation};
    Setting<double> targetOffset{*this, u"targetoffset", IniSetting(), 0, Simulation};
    // Names its form because a bool would otherwise be written as a Flag.
    Setting<bool> disablesMachineConfig{*this, u"disablemachineconfig", iniforms::StrictNonZero, false, Simulation};

    // Background
    Setting<misc::vxColor> backgroundColor{*this, u"bgred", inirules::MakeBackgroundColor(), {}, Picture,
        IniPart::Background};
    Setting<mmedia::vxOpenGLBackgroundImage::bgType> backgroundType{*this, u"bgtype", inirules::MakeBackgroundType(),
        mmedia::vxOpenGLBackgroundImage::Gradient, Picture, IniPart::Background};
    // Plain text and not a SettingFile, so the name is kept as it stands and no full path is
    // worked out for it.
    Setting<misc::vxstring> backgroundImage{*this, u"bgimagefile", {}, Picture, OfBackground};
    Setting<Position::position> backgroundPosition{*this, u"bgimageposition", Position::Fill, Picture, OfBackground};
    // Without a choice, a horizontal gradient between {0, 0, 0} and {1, 1, 1}.
    Setting<mmedia::vxColorGradient> backgroundGradient{*this, u"bggradienttype", inirules::MakeGradient(),
        {mmedia::vxColorGradient::Horizontal, {0, 0, 0}, {1, 1, 1}}, Picture, IniPart::Background};

    // Views
    ViewSetting<int> showsTool{*this, u"showTool", iniforms::Number, Visible, Views, Shown, AsBefore};
    ViewSetting<int> showsFixture{*this, u"showFixture", iniforms::Number, Visible, Views, Shown, AsBefore};
    ViewSetting<int> showsToolpath{*this, u"showToolpath", iniforms::Number, Visible, Views, Shown, AsBefore};
    ViewSetting<int> showsWorkpiece{*this, u"showWorkpiece", iniforms::Number, Visible, Views, Shown, AsBefore};
    ViewSetting<int> showsHousing{*this, u"showHousing", iniforms::Number, Visible, Views, Shown, AsBefore};
    ViewSetting<int> showsStock{*this, u"showStock", iniforms::Number, Visible, Views, Shown, AsBefore};
    ViewSetting<int> showsInitialStock{*this, u"showInitialStock", iniforms::Number, Visible, Views, Shown,
        AsBefore};
    // In a new record no view follows anything. A file without these keys lets the fourth view
    // follow the tool and, by the next line, the second and third follow the workpiece; the first
    // follows neither.
    ViewSetting<bool> focusesTool{*this, u"focusTool", iniforms::NonZero, {}, Views, Followed,
        {false, false, false, true}};
    ViewSetting<bool> focusesWorkpiece{*this, u"focusWorkpiece", iniforms::NonZero, {}, Views, Followed,
        {false, true, true, false}};

    // Over the scene
    Setting<bool> showsCross{*this, u"coordinatesystemdisplayenabled", true, Picture, OfUser};
    Setting<bool> showsCube{*this, u"coordinatesystemcubeenabled", inirules::MakeCrossCube(), true, Picture,
        IniPart::UserInterface};
    Setting<bool> showsRuler{*this, u"referencerulerdisplayenabled", true, Picture, OfUser};
    Setting<bool> showsGrid{*this, u"dynamicgridenabled", false, Picture, OfUser};
    // Independent of the spacing below: 0.06 stays in the record while this is true, and setting a
    // spacing doesn't turn this off.
    Setting<bool> spacesGrid{*this, u"dynamicgridauto", true, Picture, OfUser};
    Setting<double> gridSpacing{*this, u"dynamicgridspacing", 0.06, Picture, OfUser};
    Setting<bool> showsCenter{*this, u"showCenterPoint", false, Application, OfUser};
    Setting<bool> showsMachineCenter{*this, u"showMachineCenterPoint", true, Application, OfUser};
    // An enumeration without a form, so the file has its number. Renumbering its values would
    // change what existing files mean.
    Setting<Metrics::vxSimulationMetrics> metrics{*this, u"SimulationMetrics", Metrics::MoveBased, Simulation, OfUser};
    // The last argument is for files without the key: they turn several views on, although a new
    // record starts with them off.
    Setting<bool> showsSeveralViews{*this, u"multiviewEnabled", false, Picture, OfUser, true};
    Setting<int> viewsLayout{*this, u"viewsLayout", iniforms::ViewsLayout, 0, Picture, OfUser};
    Setting<bool> respectsRTCPInRapidMoves{*this, u"respectRTCPOnDuringRapidMoves", false, Simulation, UnlessDefault};
    // The default of -1 simulates all streams together; 0 would already name a stream's number, so
    // it can't serve as none.
    Setting<int> selectedStream{*this, u"showSelectedStream", iniforms::Stream, -1, Simulation, OfUser};

    // Drawing
    Setting<std::vector<misc::vxColor>> crossColors{*this, u"crossxred", inirules::MakeCrossColors(),
        {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}, Picture};
    Setting<SettingFile> verifier{*this, u"verifierFileName", {}, Stocks};
    Setting<SettingFile> verifierGui{*this, u"verifierGUIFileName", {}, Application};
    Setting<SettingFile> verifierGuiResources{*this, u"verifierGUIResourceFileName", {}, Application};
    Setting<SettingFile> verifierGuiIniFile{*this, u"verifierGUIIniFileName", {}, Stocks};
    // Stored by the rule UnlessRead, like maxFrameRate, while the neighbouring lines use the usual
    // rule.
    Setting<int> multisample{*this, u"multisample", 4, Picture, UnlessRead};
    Setting<double> smoothAngle{*this, u"meshsmoothangle", 20, Picture};
    Setting<bool> showsMachineEdges{*this, u"showMachineComponentEdges", true, Application};
    Setting<bool> showsStockEdges{*this, u"showStockEdges", true, Application};
    Setting<SettingFile> resources{*this, u"resourcefilename", inirules::MakeResources(), {}, Picture};
    // Read but not written back, like the next one. A program that changes them has to set them
    // again after each start.
    Setting<bool> showsToolSpindle{*this, u"displaytoolspindledirection", true, Picture, OnlyRead};
    Setting<bool> showsWorkpieceSpindle{*this, u"displayworkpiecespindledirection", true, Picture, OnlyRead};
    Setting<Position::position> crossPosition{*this, u"coordinatecrossposition", iniforms::Corner, Position::BottomLeft,
        Picture};
    Setting<Position::position> rulerPosition{*this, u"referencerulerposition", iniforms::Corner, Position::BottomRight,
        Picture};
    // The empty braces stand for the usual rule and are there only to reach the last argument: a
    // file without the key means true, a new record false.
    Setting<bool> showsProgress{*this, u"enableScreenPositionSimProgress", false, Picture, {}, true};
    Setting<Position::position> progressPosition{*this, u"screenPositionSimProgress", iniforms::Corner,
        Position::TopRight, Picture};
    // Both the text of the view and that of the progress display take their colour from this line,
    // so they can't differ.
    Setting<misc::vxColor> textColor{*this, u"graphicsViewColorRed", inirules::MakeTextColor(), {}, Picture};
    // In milliseconds, so a change of the view takes 0.6 seconds unless something else is set.
    Setting<std::uint32_t> animationLength{*this, u"animationeffectslength", iniforms::StrictCount, 600,
        Picture};
    Setting<std::int32_t> toolbarTipStyle{*this, u"toolbarTipStyle", iniforms::StrictNumber, 0,
        Application};
    Setting<Position::position> moveListPosition{*this, u"embeddedmovelistposition", iniforms::Corner,
        Position::TopRight, Simulation};
    Setting<bool> showsMoveList{*this, u"embeddedmovelistdisplayenabled", false, Simulation};

    // Running
    Setting<std::int32_t> maxFrameRate{*this, u"maxFrameRate", iniforms::StrictNumber, 1, Simulation,
        UnlessRead};
    Setting<std::int32_t> coreEngine{*this, u"coreEngine", inirules::MakeCoreEngine(), 0, Simulation};
    // Its IniSetting is empty, so this line alone brings nothing to or from a file. An int and not
    // a bool, which keeps other numbers than 0 and 1 as they are.
    Setting<std::int32_t> drawsEngineInArena{*this, u"DemsaIntegrateInOpenGLArena", IniSetting(), 1, Picture};
    Setting<double> invalidTimeThreshold{*this, u"invalidTimeInfoThreshold", 5, Simulation};
    Setting<SettingFile> layoutFile{*this, u"layoutfilename", inirules::MakeLayoutFile(), {}, Application};
    Setting<SettingFile> commandFile{*this, u"simulationcommandsfilename", {}, Application, UnlessDefault};
    Setting<SettingFile> alternateResources{*this, u"alternateresourcefile", {}, Application, UnlessDefault};
    Setting<misc::vxstring> registryKey{*this, u"registrykey", {}, Application, UnlessDefault};
    Setting<misc::vxstring> registryProfile{*this, u"registryprofilename", {}, Application, UnlessDefault};
    // Taken from a file but not put back, in contrast to the other files of this group.
    Setting<SettingFile> logFile{*this, u"logfilename", {}, Application, OnlyRead};

    // Meshes. Only verifiers of others adjust them while the simulation runs.
    Setting<misc::vxstring> geometriesFolder{*this, u"MachineGeometriesFolderPath", FolderForm, {}, Simulation,
        OnlyRead};
    // With the level below, this stays in the list so that the key survives reading and writing,
    // though its value changes nothing.
    Setting<bool> adjustsMeshes{*this, u"meshruntimeadjustmentenabled", true, Nowhere};
    Setting<std::uint32_t> meshAdjustmentLevel{*this, u"meshruntimeadjustmentlevel", 2, Nowhere};
    Setting<bool> usesStlColor{*this, u"UseStlColor", false, Simulation};
    Setting<bool> keepsRevolvedAppearance{*this, u"MaintainAppearanceForRevolvedObjects", false, Simulation};
    Setting<bool> hidesCutOffWorkpiece{*this, u"removeWorkpieceWhenSubunitaryStockResultsFromCutOffPickOff", true,
        Simulation};
    Setting<bool> revolvesAllJaws{*this, u"computeAllRevolvingJawsWhileClamping", false, Nowhere}; // they always are

    // clang-format on
};

} // namespace rovan
