/*
 * Compares the state of the command file with the last one seen on each tick of a timer, and has
 * the service carry out lines that aren't done yet. While a long process runs, a change only asks
 * it to end, and the lines wait for a later tick. What a tick touches lives in Watch, which is
 * shared so that it can outlast the controller when a command destroys that.
 */
#include <rovan/automation/vxCommandFileWatcherBasedSimulationController.h>

#include <rovan/automation/vxSimulationCommandsBasedNotificationHandler.h>
#include <rovan/host/vxRovanFacade.h>
#include <rovan/messages/LogErrors.h>

#include <misc/core/statederrors.h>
#include <misc/files/filesystem.h>
#include <misc/files/vxFileName.h>

#include <platform/FileState.h>
#include <platform/WindowTimer.h>
#include <platform/path.h>
#include <platform/process.h>

namespace rovan
{
namespace
{

using misc::vxstring;
using namespace std::chrono_literals;

constexpr auto Interval = 500ms;

// Runs while Watch is being built, before there is a timer, so a missing file leaves nothing
// running.
vxstring FindCommandFile(const vxstring& name)
{
    misc::vxFileName file(name, false);
    if (file.GetFolder().empty())
        file.SetFolder(misc::WithStatedErrors(platform::GetProgramFolder));
    const vxstring path = file.GetFullPath();
    if (!misc::FileExists(path))
        throw misc::vxException(0, u"Simulation commands file not found");
    return path;
}

} // namespace

class vxCommandFileWatcherBasedSimulationController::Watch : public std::enable_shared_from_this<Watch>
{
public:
    Watch(const vxstring& fileName, vxRovanFacade& facade)
        : service(facade),
          m_fileName(FindCommandFile(fileName)),
          m_window([this](const platform::Message&) { return Tick(); }),
          // A long process may handle messages, and a change of the file ends it.
          m_timer(m_window.GetHandle(), {}, Interval, platform::WindowTimer::Overlap::Allowed)
    {
        facade.RegisterNotificationHandler(m_handler);
    }

    void Enable(bool isOn)
    {
        m_isOn = isOn;
        if (isOn)
            m_timer.Start();
        else
            m_timer.Stop();
    }
    [[nodiscard]] bool IsOn() const noexcept { return m_isOn; }

    vxSimulationCommandsProcessingService service;

private:
    std::int64_t Tick()
    {
        // A command may destroy the controller and with it the other owner of this object. This
        // one keeps the members alive until the tick is over.
        const auto kept = shared_from_this();
        LogErrors([this] { CarryOutNewCommands(); });
        return 0;
    }

    void CarryOutNewCommands()
    {
        const std::optional<platform::FileState> state = platform::FileState::Get(platform::ToSystemPath(m_fileName));
        if (!state || m_handler->HasSimulationEnded())
            return;
        // Before the first look the last state is empty and so differs from any state. Commands
        // that are already in the file at the start are therefore carried out.
        const bool hasChanged = state != m_lastState;
        if (m_handler->IsProcessRunning())
            m_handler->RequestAbort(hasChanged && state->isOnlyOurs);
        else if (!m_isBusy && (hasChanged || m_hasOpenLine))
            Process(*state, hasChanged);
    }

    // A last line without an end, say "run", is held back on the tick that sees the change. If the
    // next tick finds the file unchanged, it goes through ProcessFile and is carried out.
    void Process(const platform::FileState& state, bool hasChanged)
    {
        struct Busy
        {
            bool& flag;
            // Also resets the flag when a command throws; otherwise no later tick would process
            // anything.
            ~Busy() { flag = false; }
        };
        m_isBusy = true;
        const Busy busy{m_isBusy};

        m_handler->RequestAbort(false);
        // Stored before the commands run, so a change made meanwhile is seen by a later tick, and
        // a command that throws isn't followed by another attempt until the file changes.
        m_lastState = state;
        m_hasOpenLine = false;
        // Who writes a line in pieces has ended it when nothing has come for a whole interval.
        if (hasChanged)
            m_hasOpenLine = service.ProcessWholeLines(m_fileName, m_doneCount);
        else
            service.ProcessFile(m_fileName, m_doneCount);
    }

    const vxstring m_fileName;
    const misc::vxAutoPointer<vxSimulationCommandsBasedNotificationHandler> m_handler =
        misc::MakeAutoPointer<vxSimulationCommandsBasedNotificationHandler>();
    std::optional<platform::FileState> m_lastState; ///< when commands were last looked for
    // Grows as long as this object lives, so new commands have to be appended: with 3 done, a file
    // rewritten with 3 commands runs none of them.
    std::uint64_t m_doneCount = 0;
    bool m_hasOpenLine = false;
    bool m_isBusy = false; ///< with a command that handles messages itself
    bool m_isOn = false;
    // Stands before the timer, which is made with its handle and has to be destroyed first.
    platform::MessageWindow m_window;
    platform::WindowTimer m_timer;
};

vxCommandFileWatcherBasedSimulationController::vxCommandFileWatcherBasedSimulationController(const vxstring& fileName,
                                                                                             vxRovanFacade& facade)
    : m_watch(std::make_shared<Watch>(fileName, facade))
{
    EnableTimer(true);
}

vxCommandFileWatcherBasedSimulationController::~vxCommandFileWatcherBasedSimulationController()
{
    // Comes first because a running tick may keep the Watch, and its timer with it, beyond this
    // destructor.
    EnableTimer(false);
    // When a command ends this object, those after it find nothing any more.
    const vxSimulationCommandsProcessingService end = std::move(m_watch->service);
}

void vxCommandFileWatcherBasedSimulationController::AddCommand(
    const vxstring& keyword, misc::vxAutoPointer<vxSimulationCommandProcessor> processor)
{
    m_watch->service.AddCommand(keyword, std::move(processor));
}

void vxCommandFileWatcherBasedSimulationController::EnableTimer(bool isOn)
{
    m_watch->Enable(isOn);
}

bool vxCommandFileWatcherBasedSimulationController::IsTimerEnabled() const noexcept
{
    return m_watch->IsOn();
}

} // namespace rovan
