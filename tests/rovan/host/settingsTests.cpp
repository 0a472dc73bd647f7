/*
 * Checks that each setting a host can notice changes something when it stands in a settings file.
 * A Case pairs an unusual value with a question, and the Ask functions build such questions for
 * the facade, its views, its parameters or the shell inside. The fixture writes entries to a file,
 * starts a simulation with them and returns the answers as text. TakeEffect compares the answers
 * with and without the entries, for many settings at once where they don't disturb each other.
 */
#include <rovan/host/HostedSimulation.h>
#include <rovan/settings/SettingList.h>
#include <rovan/settings/stockvisibility.h>
#include <rovan/verification/stack/vxRovanVerifierLibrary.h>

#include <tests/rovan/host/Host.h>
#include <tests/rovan/settings/IniFixture.h>

#include <functional>
#include <map>

namespace
{

using rovan::Effect;
using Facade = vxRovanFacade;
using View = vxIRovanViewService;
using Group = ObjectGroupType;

/// A value that isn't the usual one, and a question whose answer it changes once the simulation has started.
struct Case
{
    std::string value;
    std::function<std::string(Facade&)> ask;
    std::string others = {};                                      ///< that it needs beside it
    std::function<std::string(HostedSimulation&)> askInside = {}; ///< for what only a special job shows a host
    bool isAlone = false;                                         ///< or other settings would change the answer, too
};

// Turns answers of different types into text, so that they can be kept and compared alike. The
// branch is chosen at compile time, as a type needs to have only the calls of its own branch. True
// becomes "1", an enumerator its number and a colour its three parts in a row.
template <class T>
std::string Write(const T& value)
{
    if constexpr (std::is_same_v<T, misc::vxstring>)
        return value.ToAscii();
    else if constexpr (std::is_enum_v<T>)
        return std::to_string(static_cast<int>(value));
    else if constexpr (std::is_same_v<T, misc::vxColor>)
        return Write(value.GetRed()) + Write(value.GetGreen()) + Write(value.GetBlue());
    else
        return std::to_string(value);
}

// Makes a question out of a member function or a lambda that takes the facade, as std::invoke
// accepts both. The closure copies get and so may outlive this call.
template <class Get>
auto Ask(Get get)
{
    return [=](Facade& facade) { return Write(std::invoke(get, facade)); };
}

// Like Ask, but for the view service. The scene gets the same size before each question, so that
// the size can't be what makes answers differ.
template <class Get>
auto AskView(Get get)
{
    return [=](Facade& facade)
    {
        facade.GetViewService().SetSceneSize(300, 200);
        return Write(std::invoke(get, facade.GetViewService()));
    };
}

template <class Get>
auto AskChecks(Get get)
{
    return [=](Facade& facade) { return Write(std::invoke(get, facade.GetCollisionDetectionParameters())); };
}

template <class Get>
auto AskDistances(Get get)
{
    return [=](Facade& facade) { return Write(std::invoke(get, facade.GetToolPartsSafetyDistances())); };
}

// Fills askInside and leaves ask empty, so whoever uses a case has to look at askInside first.
template <class Get>
Case AskShell(const char* value, Get get)
{
    return {value, {}, {}, [=](HostedSimulation& simulation) { return Write(std::invoke(get, simulation.shell)); }};
}

// Takes a pointer to a data member, such as &Settings::maxFrameRate, and deduces its type, so that
// one function serves members of different types.
auto GetSetting(auto shell::Settings::* member)
{
    return [=](vxRovanShell& shell) { return shell.GetSettings().*member; };
}

// For settings that show only in what is drawn. The bytes are read while folder still exists, as
// the file lies in it.
std::string SavePicture(Facade& facade)
{
    const tests::TemporaryFolder folder;
    const auto file = folder.Path() / "picture.png";
    facade.GetViewService().SaveScreen(misc::vxstring(file.string()), 300, 200, u"image/png");
    return tests::ReadBytes(file);
}

// Many settings change a picture, so these cases are alone: asked together, another setting could
// change it and hide that this one does nothing.
Case Look(const char* value, const char* others = "")
{
    return {value, SavePicture, others, {}, true};
}

// A value only has to differ from what is answered without it. Several thresholds can share 7,
// since each is asked through its own getter.
std::map<std::string, Case> ListChecks()
{
    using Checks = vxRovanCollisionDetectionParameters;
    using Distances = vxRovanProximityDetectionParameters;
    const auto getLimits = [](const Checks& checks) { return checks.GetInterpolatedCheckingParameters(); };
    return {
        {"CollisionDetectionMode", {"2", AskChecks(&Checks::GetMode)}},
        {"collcontrolenabled", {"0", Ask(&Facade::IsCollisionControlEngineEnabled)}},
        {"objectcomponentscollisiondetailscomputingenabled",
         {"1", AskChecks(&Checks::IsObjectComponentsCollisionDetailsComputingEnabled)}},
        {"CollisionDetectionMaxDistance",
         {"2", AskChecks([=](const Checks& checks) { return getLimits(checks).GetMaxDistance(); })}},
        {"CollisionDetectionMaxAngleChange",
         {"2", AskChecks([=](const Checks& checks) { return getLimits(checks).GetMaxAngleChange(); })}},
        {"EnableCCWithWorkpieceWhenVerifierEnabled",
         {"1", AskChecks(&Checks::IsCCWithWorkpieceEnabledWhenVerifierEnabled)}},
        {"EnableCollisionColor", {"0", AskChecks(&Checks::IsCollisionColoringEnabled)}},
        {"EnableCollisionColorForTailstockWarnings",
         {"0", AskChecks(&Checks::IsCollisionColoringForTailstockWarningsEnabled)}},
        {"ProximityDetectionEnabled", {"1", Ask(&Facade::IsProximityDetectionEnabled)}},
        {"ToolPartsProximityDetectionEnabled", {"1", AskDistances(&Distances::IsToolPartsProximityDetectionEnabled)}},
        {"ProximityThreshold", {"7", AskDistances(&Distances::GetThreshold)}},
        {"ToolHolderProximityThreshold", {"7", AskDistances(&Distances::GetToolHolderProximityThreshold)}},
        {"ToolArborProximityThreshold", {"7", AskDistances(&Distances::GetToolArborProximityThreshold)}},
        {"ToolShaftProximityThreshold", {"7", AskDistances(&Distances::GetToolShaftProximityThreshold)}},
    };
}

/// In each of the four views.
template <class Get>
auto AskViews(Get get)
{
    // Strings the answers of views 0 to 3 together, so a state of 2 in each reads 2222. The last
    // view keeps the focus afterwards.
    return [=](Facade& facade)
    {
        View& view = facade.GetViewService();
        view.SetSceneSize(300, 200);
        std::string answers;
        for (int number = 0; number < 4; ++number)
        {
            view.FocusView(number);
            answers += Write(std::invoke(get, view));
        }
        return answers;
    };
}

auto AskGroup(Group group)
{
    return AskViews([=](const View& view) { return view.GetObjectGroupVisualState(group); });
}

/// All views have the same value in the file.
std::map<std::string, Case> ListViews()
{
    // A key in this list is also written with the endings [2], [3] and [4], since MakeEntries
    // looks it up here. A setting that the views don't have one each of belongs in another list.
    return {
        {"showTool", {"2", AskGroup(Group::Tools)}},
        {"showFixture", {"2", AskGroup(Group::Fixture)}},
        {"showToolpath", {"0", AskGroup(Group::Toolpath)}},
        {"showWorkpiece", {"2", AskGroup(Group::Workpiece)}},
        {"showHousing", {"2", AskGroup(Group::MachineHousing)}},
        {"showStock", {"2", AskGroup(Group::Stock)}},
        {"showInitialStock", {"0", AskGroup(Group::InitialStock)}},
        {"focusTool", {"1", AskViews(&View::IsToolFocusEnabled), {}, {}, true}},
        {"focusWorkpiece", {"1", AskViews(&View::IsWorkAreaFocusEnabled), {}, {}, true}},
    };
}

std::map<std::string, Case> ListPicture()
{
    // An entry such as bgred changes one component only, but the answer has all three, so the text
    // still differs.
    return {
        {"bgred", {"0.5", AskView(&View::GetBgColor)}},
        {"bgtype", {"0", AskView(&View::GetBgType)}},
        {"bgimagefile", {"a.png", AskView(&View::GetBgImage)}},
        {"bgimageposition", {"3", AskView(&View::GetBgImagePos)}},
        {"bggradienttype", Look("vertical")},
        {"coordinatesystemdisplayenabled", {"0", AskView(&View::IsShowCompass)}},
        {"coordinatesystemcubeenabled", {"0", AskView(&View::IsShowCube)}},
        {"referencerulerdisplayenabled", {"0", AskView(&View::IsShowRuler)}},
        {"dynamicgridenabled", {"1", AskView(&View::IsShowGrid)}},
        {"dynamicgridauto", {"0", AskView(&View::IsShowGridAuto)}},
        {"dynamicgridspacing", {"0.5", AskView(&View::GetDynamicGridSpacing)}},
        {"multiviewEnabled", {"0", AskView(&View::IsMultiView), {}, {}, true}},
        {"viewsLayout", {"4", AskView(&View::GetMultiViewLayout)}},
        {"crossxred", Look("0")},
        {"multisample", {"0", AskView(&View::GetMultisample)}},
        {"meshsmoothangle", {"70", AskView(&View::GetMeshSmoothAngle)}},
        {"displaytoolspindledirection", {"0", AskView(&View::GetDisplayToolSpindleDirection)}},
        {"displayworkpiecespindledirection", {"0", AskView(&View::GetDisplayWorkpieceSpindleDirection)}},
        {"coordinatecrossposition", {"top_left", AskView(&View::GetCoordinateSystemPosition)}},
        {"referencerulerposition", {"top_left", AskView(&View::GetRulerPosition)}},
        {"enableScreenPositionSimProgress", {"0", AskView(&View::IsScreenPositionForSimProgressEnabled)}},
        {"screenPositionSimProgress", {"top_left", AskView(&View::GetScreenPositionForSimProgress)}},
        {"graphicsViewColorRed", {"1", AskView(&View::GetGraphicsViewTextColor)}},
        {"animationeffectslength", {"50", AskView(&View::GetAnimationLength)}},
    };
}

std::map<std::string, Case> ListOthers()
{
    using Settings = shell::Settings;
    // The position of the move list shows only while the list is displayed. So its case switches
    // the display on through others, which counts both with and without the tested entry.
    return {
        {"displayunitsystem",
         AskShell("inch",
                  [](vxRovanShell& shell)
                  { return shell.GetMachineDefinitionHolder().GetDisplayUnits().has_value(); })},
        {"targettolerance", {"0.2", Ask(&Facade::GetTargetTolerance)}},
        {"stltolerance", {"0.2", Ask(&Facade::GetSTLTolerance)}},
        {"targetoffset", {"0.2", Ask(&Facade::GetTargetOffset)}},
        {"disablemachineconfig", {"1", Ask(&Facade::GetDisableMachineConfig)}},
        {"SimulationMetrics", {"3", Ask(&Facade::GetSimulationMetrics)}},
        {"showSelectedStream", {"0", Ask(&Facade::GetSelectedStream)}},
        {"embeddedmovelistdisplayenabled", Look("1")},
        {"embeddedmovelistposition", Look("top_left", "embeddedmovelistdisplayenabled=1\n")},
        {"invalidTimeInfoThreshold", AskShell("7", GetSetting(&Settings::invalidTimeDataThreshold))},
        {"coreEngine", AskShell("1", GetSetting(&Settings::coreEngine))},
        {"DemsaIntegrateInOpenGLArena", AskShell("0", GetSetting(&Settings::demsaIntegrateInOpenGLArena))},
        {"maxFrameRate", AskShell("25", GetSetting(&Settings::maxFrameRate))},
        {"respectRTCPOnDuringRapidMoves", AskShell("1", GetSetting(&Settings::respectsRTCPOnDuringRapidMoves))},
        {"resourcefilename", AskShell("\\texts.dll", GetSetting(&Settings::resourceFileName))},
        {"MaintainAppearanceForRevolvedObjects",
         AskShell("1", GetSetting(&Settings::maintainsAppearanceForRevolvedObjects))},
        {"removeWorkpieceWhenSubunitaryStockResultsFromCutOffPickOff",
         AskShell("0", GetSetting(&Settings::hidesWorkpieceOnSmallStock))},
        {"UseStlColor",
         AskShell("1", [](vxRovanShell& shell) { return shell.GetMachineDefinitionHolder().GetUseStlColor(); })},
        {"MachineGeometriesFolderPath",
         AskShell("\\",
                  [](vxRovanShell& shell)
                  { return shell.GetMachineDefinitionHolder().GetMachineGeometriesFolderPath(); })},
        {"verifierFileName", {"vxVerifier.dll", [](Facade&) { return vxRovanVerifierLibrary::GetPath().ToAscii(); }}},
    };
}

class settingsTest : public tests::IniFixture
{
protected:
    // Puts the entries under [startup] in the fixture's file and reads them back, so that the way
    // from the file to the parameters is tested, too. Each call replaces what the file held
    // before.
    [[nodiscard]] vxRovanStartUpParams ReadParams(const std::string& entries) const
    {
        Hold("[startup]\n" + entries);
        return vxRovanStartUpParams(vxRovanIniParams(GetPath(), vxRovanIniParams::CurrentSet));
    }

    // Starts afresh for one case, at the cost of a host and a loaded job for each answer. What the
    // case needs beside it goes before the entries in both of its calls, so just the tested entry
    // differs. A case with askInside does without host and job.
    std::string Ask(const Case& one, const std::string& entries) const
    {
        const vxRovanStartUpParams params = ReadParams(one.others + entries);
        if (one.askInside)
            return one.askInside(*std::make_shared<HostedSimulation>(params, 0, false));
        tests::Host host("mill3", params);
        host.Load(tests::sampleJobs[0]);
        return one.ask(host.facade);
    }

    /// The answers to all that can be asked one after the other.
    std::map<std::string, std::string> AskTogether(const std::map<std::string, Case>& cases,
                                                   const std::string& entries) const
    {
        // One host answers all questions that can share it. The map is sorted, so both calls ask
        // in the same order, and what a question leaves behind, such as the focus on the last
        // view, is alike in both.
        tests::Host host("mill3", ReadParams(entries));
        host.Load(tests::sampleJobs[0]);
        std::map<std::string, std::string> answers;
        for (const auto& [key, one] : cases)
            if (!one.isAlone && !one.askInside)
                answers[key] = one.ask(host.facade);
        return answers;
    }
};

/// Of each view, where they have one each.
std::string MakeEntries(const std::string& key, const Case& one)
{
    // For showStock with 2 this gives showStock=2, showStock[2]=2, showStock[3]=2 and
    // showStock[4]=2, a line each; for bgtype it gives a single line.
    std::string entries = key + "=" + one.value + "\n";
    if (ListViews().contains(key))
        for (const char* const ending : {"[2]", "[3]", "[4]"})
            entries += key + ending + "=" + one.value + "\n";
    return entries;
}

/// Whoever adds a setting adds a case here, unless only the application around the component heeds it.
TEST_F(settingsTest, TakeEffect)
{
    std::map<std::string, Case> cases;
    for (const auto& list : {ListChecks(), ListViews(), ListPicture(), ListOthers()})
        cases.insert(list.begin(), list.end());
    // The case that uses this file is made here and not in a list, since its value is a path in
    // the fixture's folder. Its question enables verification before it takes the picture.
    tests::WriteBytes(m_folder.Path() / "verifier.ini", "[verifier]\nprecautoadjustmentdisplayonscreeninfo=1\n");
    cases["verifierGUIIniFileName"] = {GetPath("verifier.ini").ToAscii(),
                                       [](Facade& facade)
                                       {
                                           facade.EnableVerification(true);
                                           return SavePicture(facade);
                                       },
                                       {},
                                       {},
                                       true};
    // Settings that don't disturb each other go into one file. Two hosts then answer for all of
    // them, where asking one by one would take two hosts each.
    std::string all;
    for (const auto& [key, one] : cases)
        if (!one.isAlone && !one.askInside)
            all += MakeEntries(key, one);
    const auto usual = AskTogether(cases, {});
    const auto changed = AskTogether(cases, all);
    // Goes through the settings that the program lists, not through the cases, so that a setting
    // without a case is found. Those for the application, those that take effect nowhere and those
    // without a key are passed over.
    for (const rovan::ListedSetting* const setting : rovan::SettingList::Get().GetAll())
    {
        const std::string key = setting->key.ToAscii();
        if (setting->effect == Effect::Application || setting->effect == Effect::Nowhere || key.empty())
            continue;
        const auto found = cases.find(key);
        if (found == cases.end())
        {
            ADD_FAILURE() << "nobody knows whether it takes effect: " << key;
            continue;
        }
        const Case& one = found->second;
        // Keys in usual were asked together. The others are asked on their own, once with the
        // entry and once without.
        if (usual.contains(key))
            EXPECT_NE(changed.at(key), usual.at(key)) << key;
        else
            EXPECT_NE(Ask(one, MakeEntries(key, one)), Ask(one, {})) << key;
    }
}

/// A program that hides the stock doesn't hide it in others. A settings file leaves it to the user's last choice.
TEST_F(settingsTest, ShowTheStockUnlessTheHostSaysOtherwise)
{
    // Set before the choice is stored, so that it lands in the fixture's folder and not in the
    // user's own configuration.
    setenv("XDG_CONFIG_HOME", m_folder.Path().c_str(), 1);
    rovan::SetStockShownAtStart(false);
    // The stored choice is to hide the stock. A host without a settings file shows it all the same
    // in its four views, while one whose file says nothing about it follows the choice.
    EXPECT_EQ(AskGroup(Group::Stock)(tests::Host("mill3").facade), "1111");
    EXPECT_EQ(AskGroup(Group::Stock)(tests::Host("mill3", ReadParams({})).facade), "0000");
    unsetenv("XDG_CONFIG_HOME");
}

} // namespace
