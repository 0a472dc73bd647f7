/*
 * Gives a command service its built-in commands, which are plain functions that get the facade and
 * the rest of the line. AddBuiltInCommands goes through the table Commands and wraps each function
 * in a CommandProcessor, which calls it on Execute. Commands that need a certain state bring it
 * about first: stepping and jumping pause, saving and loading halt, and running leaves manual
 * mode. Numbers are read into optionals, so a wrong one ends the command without an exception,
 * though the simulation may already be paused by then.
 */
#include <rovan/automation/commands.h>

#include <rovan/automation/vxSimulationCommandsProcessingService.h>
#include <rovan/host/vxRovanFacade.h>
#include <rovan/toolpath/vxToolpathBaseManager.h>

#include <misc/core/numbertext.h>
#include <misc/core/vxTokenizer.h>
#include <misc/files/filesystem.h>

#include <optional>

namespace rovan
{
namespace
{

using misc::vxstring;
using Texts = std::vector<vxstring>;

/// What the commands do. Each gets the arguments as they stand in the file.
using Command = void (*)(vxRovanFacade&, const vxstring&);

// Fits a function to the interface of the service, so that a new command needs only a function and
// a row in the table, not a class.
class CommandProcessor final : public vxSimulationCommandProcessor
{
public:
    CommandProcessor(vxRovanFacade& facade, Command command) : vxSimulationCommandProcessor(facade), m_command(command)
    {
    }

    void Execute(const vxstring& arguments) override { m_command(GetFacade(), arguments); }

private:
    const Command m_command;
};

// Arguments

Texts Split(const vxstring& arguments)
{
    misc::vxTokenizer tokenizer(u" ", {}, true);
    tokenizer.Tokenize(arguments);
    return tokenizer.GetTokens();
}

// Turns the exception for an unreadable text into an empty optional. Exceptions of other types
// still pass through.
template <class Number>
std::optional<Number> ReadNumber(const vxstring& text)
{
    try
    {
        return misc::FromString<Number>(text);
    }
    catch (const misc::vxException&)
    {
        return std::nullopt;
    }
}

/// The first argument, or 1 without any. Nothing for one below 0.
std::optional<std::uint32_t> ReadCount(const vxstring& arguments)
{
    const Texts texts = Split(arguments);
    if (texts.empty())
        return 1;
    // The sign is looked for in the text, since the unsigned result couldn't show it. Words after
    // the first are ignored: "5 x" gives 5, and "-3" gives nothing.
    return texts.front().View().starts_with(u'-') ? std::nullopt : ReadNumber<std::uint32_t>(texts.front());
}

// Only a first word of exactly "0" means off. No argument at all, "1" and even "off" mean on.
bool ReadSwitch(const vxstring& arguments)
{
    const Texts texts = Split(arguments);
    return texts.empty() || texts.front() != u"0";
}

// What has to come first

bool IsRunning(vxRovanFacade& facade)
{
    return facade.GetSimulationStatus() == vxRovanSimulationStatus::Running;
}

// Does nothing unless the simulation runs, so commands can call it first in whatever state they
// find.
void Pause(vxRovanFacade& facade)
{
    if (IsRunning(facade))
        facade.PauseSimulation();
}

void LeaveManualMode(vxRovanFacade& facade)
{
    if (facade.IsInManualMode())
        facade.SetManualMode(false);
}

// Manual mode is left first, and the status is asked for only after that.
void Halt(vxRovanFacade& facade)
{
    LeaveManualMode(facade);
    if (IsRunning(facade))
        facade.StopSimulation(true);
}

// Machines and files

void LoadMachine(vxRovanFacade& facade, const vxstring& path)
{
    // Tested before Halt, so that a wrong path doesn't disturb a running simulation. The argument
    // isn't split, so a path may contain blanks.
    if (!misc::FileExists(path))
        return;
    Halt(facade);
    facade.LoadMachineDefinition(path, nullptr);
}

void SaveMachine(vxRovanFacade& facade, const vxstring& path)
{
    Halt(facade);
    facade.SaveMachineDefinition(path);
}

void SavePresentation(vxRovanFacade& facade, const vxstring& path)
{
    // Comes before the test for moves: with an empty move list the simulation is still halted, but
    // nothing is written.
    Halt(facade);
    if (!facade.IsMoveListEmpty())
        facade.SaveAsExe(path, false, vxstring());
}

void CreateReport(vxRovanFacade& facade, const vxstring& path)
{
    // Here the test comes before Halt, so without moves the command changes nothing, not even
    // manual mode.
    if (facade.IsMoveListEmpty())
        return;
    Halt(facade);
    facade.SimulateAllAndWriteReport(path, nullptr);
}

// Running

void Run(vxRovanFacade& facade, const vxstring&)
{
    // A second "run" must not start the simulation again. Without moves nothing starts either, but
    // manual mode has been left.
    if (IsRunning(facade))
        return;
    LeaveManualMode(facade);
    if (!facade.IsMoveListEmpty())
        facade.RunSimulation(true);
}

void Stop(vxRovanFacade& facade, const vxstring&)
{
    // Asks for anything but Stopped instead of Running, so that a simulation which has begun and
    // doesn't run at the moment is ended too.
    if (facade.GetSimulationStatus() != vxRovanSimulationStatus::Stopped)
        facade.StopSimulation(true);
}

// With the member function as a template argument, each instance is an ordinary function of type
// Command and can stand in the table.
template <void (vxRovanFacade::*Go)()>
void PauseAndGo(vxRovanFacade& facade, const vxstring&)
{
    Pause(facade);
    (facade.*Go)();
}

/// Numbers beyond what steps are counted in mean all of them.
template <void (vxRovanFacade::*Go)(int)>
void PauseAndStep(vxRovanFacade& facade, const vxstring& arguments)
{
    constexpr std::uint32_t Most = std::numeric_limits<int>::max();
    Pause(facade);
    if (facade.IsMoveListEmpty())
        return;
    // The limit comes before the cast, which could otherwise give a negative count: 3000000000
    // becomes 2147483647. Without an argument it is one step.
    if (const auto count = ReadCount(arguments))
        (facade.*Go)(static_cast<int>(std::min(*count, Most)));
}

void SetCurrentOperation(vxRovanFacade& facade, const vxstring& arguments)
{
    Pause(facade);
    const auto place = ReadCount(arguments);
    if (facade.IsMoveListEmpty() || !place)
        return;
    std::uint32_t number = 0;
    // Places count from 1, as the number is raised before it is compared: 2 finds the second
    // operation. For 0 or a place beyond the last nothing matches, and only the pause remains.
    for (auto operation = facade.GetOperationsBegin(); operation != facade.GetOperationsEnd(); ++operation)
        if (++number == *place)
            return facade.SetCurrentOperation(operation);
}

void SetCurrentMove(vxRovanFacade& facade, const vxstring& arguments)
{
    Pause(facade);
    const auto number = ReadCount(arguments);
    if (facade.IsMoveListEmpty() || !number)
        return;
    // Begins with the first move of the first operation, which exists because an empty list has
    // returned above. A block number from 1 up to that of the last move replaces both iterators;
    // for others, such as 0, the simulation goes to that first move.
    auto operation = facade.GetOperationsBegin();
    auto move = operation->GetComplexMoveListBegin();
    const opCollection::vxRovanOperationList& operations = facade.GetOperations();
    if (*number >= 1 && *number <= facade.GetTheLastMove()->GetBlockNr())
        operations.GetMoveByBlockNumber(*number, operation, move);
    facade.SetCurrentMove(operation, move);
}

void SetManualMode(vxRovanFacade& facade, const vxstring& arguments)
{
    Pause(facade);
    facade.SetManualMode(ReadSwitch(arguments));
}

void SetAxisValue(vxRovanFacade& facade, const vxstring& arguments)
{
    Pause(facade);
    // Setting an axis needs manual mode, so it is switched on here and stays on, even when the
    // arguments turn out to be too few or unreadable.
    if (!facade.IsInManualMode())
        facade.SetManualMode(true);
    const Texts texts = Split(arguments);
    if (texts.size() < 2)
        return;
    // The line has the name first and the value second, while the facade takes them the other way
    // round. For "X 12.5" it gets 12.5 and X.
    if (const auto value = ReadNumber<double>(texts[1]))
        facade.SetAxisValue(*value, texts[0], false);
}

// The picture

void SetView(vxRovanFacade& facade, const vxstring& arguments)
{
    constexpr std::pair<const char16_t*, vxRovanView (vxRovanView::*)() const> Views[] = {
        {u"isometric", &vxRovanView::CreateIso},
        {u"top", &vxRovanView::CreateTop},
        {u"bottom", &vxRovanView::CreateBottom},
        {u"left", &vxRovanView::CreateLeft},
        {u"right", &vxRovanView::CreateRight},
        {u"front", &vxRovanView::CreateFront},
        {u"back", &vxRovanView::CreateBack},
    };
    const Texts texts = Split(arguments);
    // Compares the whole list of words, so "top" matches but "top left" doesn't, and an unknown
    // name leaves the view as it is. The new view is made from the current one.
    for (const auto& [name, create] : Views)
        if (texts == Texts{name})
            facade.GetViewService().SetCurrentView((facade.GetViewService().GetCurrentView().*create)());
}

void FitView(vxRovanFacade& facade, const vxstring&)
{
    facade.GetViewService().FitToScreen();
    facade.GetViewService().RenderScene();
}

void SetZoom(vxRovanFacade& facade, const vxstring& arguments)
{
    const Texts texts = Split(arguments);
    // Takes exactly one word, unlike ReadCount: neither an empty argument nor "2 3" changes the
    // zoom.
    const auto zoom = texts.size() == 1 ? ReadNumber<float>(texts.front()) : std::nullopt;
    if (!zoom)
        return;
    facade.GetViewService().SetZoom(*zoom);
    facade.GetViewService().RenderScene();
}

// The argument isn't read, so "focustool 0" switches the focus on as well.
template <void (vxIRovanViewService::*Enable)(bool)>
void Focus(vxRovanFacade& facade, const vxstring&)
{
    (facade.GetViewService().*Enable)(true);
}

template <void (vxIRovanViewService::*Show)(bool)>
void ShowOrHide(vxRovanFacade& facade, const vxstring& arguments)
{
    (facade.GetViewService().*Show)(ReadSwitch(arguments));
    // Makes the change visible at once. "showruler" shows the ruler, and "showruler 0" hides it.
    facade.GetViewService().RenderScene();
}

template <void (tpgraphic::vxToolpathBaseManager::*Switch)()>
void SwitchToolpaths(vxRovanFacade& facade, const vxstring&)
{
    // There may be no manager, and then the command has no effect.
    if (const auto toolpaths = facade.GetToolpathManager())
        (*toolpaths.*Switch)();
}

// Keywords are in lower case because the service lowers the first word of a line before it looks
// it up.
constexpr std::pair<const char16_t*, Command> Commands[] = {
    {u"loadmachine", &LoadMachine},
    {u"run", &Run},
    {u"pause", [](vxRovanFacade& facade, const vxstring&) { Pause(facade); }},
    {u"stop", &Stop},
    {u"restart", [](vxRovanFacade& facade, const vxstring&) { facade.RestartSimulation(); }},
    {u"nextoperation", &PauseAndGo<&vxRovanFacade::GoToNextOperation>},
    {u"previousoperation", &PauseAndGo<&vxRovanFacade::GoToPrevOperation>},
    {u"setcurrentoperation", &SetCurrentOperation},
    {u"setcurrentmove", &SetCurrentMove},
    {u"savemachine", &SaveMachine},
    {u"savepresentation", &SavePresentation},
    {u"createsimulationreport", &CreateReport},
    {u"setmanualmode", &SetManualMode},
    {u"setaxisvalue", &SetAxisValue},
    {u"forward", &PauseAndStep<&vxRovanFacade::GoNStepsFw>},
    {u"back", &PauseAndStep<&vxRovanFacade::GoNStepsBk>},
    {u"focusmachine", &Focus<&vxIRovanViewService::EnableMachineFocus>},
    {u"focustool", &Focus<&vxIRovanViewService::EnableToolFocus>},
    {u"focusworkpiece", &Focus<&vxIRovanViewService::EnableWorkAreaFocus>},
    {u"setview", &SetView},
    {u"fitview", &FitView},
    {u"setzoom", &SetZoom},
    {u"showcenterpoint", &ShowOrHide<&vxIRovanViewService::ShowWorkCoordinatePoint>},
    {u"showmachinecenterpoint", &ShowOrHide<&vxIRovanViewService::ShowMachineCenterPoint>},
    {u"showruler", &ShowOrHide<&vxIRovanViewService::ShowRuler>},
    {u"showcoordinatesystem", &ShowOrHide<&vxIRovanViewService::ShowCompass>},
    {u"tprenderalloperations", &SwitchToolpaths<&tpgraphic::vxToolpathBaseManager::RenderAllOperations>},
    {u"tprendersingleoperation", &SwitchToolpaths<&tpgraphic::vxToolpathBaseManager::RenderSingleOperation>},
};

} // namespace

// The processors keep a reference to the facade, so it has to outlive the service. A command added
// later under the same keyword takes the place of the one from here.
void AddBuiltInCommands(vxSimulationCommandsProcessingService& service, vxRovanFacade& facade)
{
    for (const auto& [keyword, command] : Commands)
        service.AddCommand(keyword, misc::MakeAutoPointer<CommandProcessor>(facade, command));
}

} // namespace rovan
