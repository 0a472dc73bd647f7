#include <apps/presentation/Presentation.h>

#include <rovan/messages/vxRovanUtils.h>
#include <rovan/presentation/vxRovanPresentationParamsBinInput.h>

#include <misc/files/vxStdInputStream.h>

#include <platform/messages.h>

#include <algorithm>
#include <chrono>

namespace
{

/// Its user has no other help.
constexpr std::u16string_view Help =
    u" (space: run and pause, R: restart, T: toolpath, S: stock, N and B: next move and back, + and -: speed)";

constexpr platform::PixelSize WindowSize{1200, 800};

/// For whether the screen or the window has gone, which no event tells.
constexpr std::chrono::milliseconds LookInterval{1000};

/// The window stands before the job is there.
vxRovanPresentationParams ReadParams(const misc::vxstring& path)
{
    misc::vxStdInputStream stream(path);
    vxRovanPresentationParams params;
    vxRovanPresentationParamsBinInput(stream) >> params;
    return params;
}

std::unique_ptr<platform::ViewWindow> OpenWindow(const misc::vxstring& caption)
{
    auto window = platform::ViewWindow::Open(WindowSize, caption + misc::vxstring(Help));
    if (window == nullptr)
        throw misc::vxException(0, u"There is no X11 screen. With --check the simulation runs without one.");
    return window;
}

/// Whether anybody has said how long the moves take.
bool HasTimes(vxRovanFacade& simulation)
try
{
    const auto last = simulation.GetOperations().GetTheLastMove();
    return simulation.GetSimulationProgression(*last, 1, vxRovanFacade::Metrics::TimeBased) > 0;
}
catch (const misc::vxException&) // one takes for ever
{
    return false;
}

bool IsAtEnd(const vxRovanFacade& simulation)
{
    double fraction = 1;
    const auto move = simulation.GetCurrentMove(fraction);
    return fraction == 1 && move->GetBlockNr() == simulation.GetOperations().GetOverallMoveCount();
}

} // namespace

Presentation::Presentation(const misc::vxstring& path)
{
    const vxRovanPresentationParams look = ReadParams(path);
    m_window = OpenWindow(look.GetCaption());
    vxRovanStartUpParams params;
    vxRovanFacade::ReadPresentationParamsBinFile(path, params);
    params.SetBgType(look.GetBgType()); // the picture is empty until the job is there
    params.SetBgGradient(look.GetBgGradient());
    misc::vxFileName file(path, false);
    m_simulation = vxRovanFacade::CreatePresentationFacade(m_window->GetNumber(), file, 0, nullptr, params, nullptr);
    SetPace();
    m_window->SetHandler([this](const platform::WindowEvent& event) { Handle(event); });
}

/// Who watches a job wants to see the machine work. Move by move, most jobs would be over at once.
void Presentation::SetPace()
{
    constexpr short AboutTenMovesASecond = -9;
    const bool hasTimes = HasTimes(*m_simulation);
    m_simulation->SetSimulationMetrics(hasTimes ? vxRovanFacade::Metrics::TimeBased
                                                : vxRovanFacade::Metrics::MoveBased);
    m_speed = hasTimes ? 0 : AboutTenMovesASecond;
    m_simulation->SetSimulationSpeed(m_speed);
}

void Presentation::Show()
{
    m_simulation->RunSimulation(false);
    auto nextLook = std::chrono::steady_clock::now();
    while (!m_isClosed)
    {
        platform::WaitForMessages(LookInterval);
        platform::HandleMessages();
        if (const auto now = std::chrono::steady_clock::now(); now > nextLook)
        {
            nextLook = now + LookInterval;
            m_isClosed = m_isClosed || m_window->GetSize().width == 0;
        }
    }
}

void Presentation::Handle(const platform::WindowEvent& event)
{
    if (event.kind == platform::WindowEvent::Kind::Close)
        m_isClosed = true;
    else if (event.kind == platform::WindowEvent::Kind::KeyDown && event.modifiers <= 1) // "+" may need Shift
        HandleKey(event.key);
}

/// Others belong to the picture. Letters and signs have the codes that WindowEvent tells of.
void Presentation::HandleKey(std::uint32_t key)
try
{
    constexpr std::uint32_t Plus[] = {107, 187}; // apart from the letters, and among them
    constexpr std::uint32_t Minus[] = {109, 189};
    if (key == ' ')
        SwitchRun();
    else if (key == 'R')
        Restart();
    else if (key == 'T')
        m_simulation->EnableToolpath(!m_simulation->IsToolpathEnabled());
    else if (key == 'S')
        SwitchStock();
    else if (key == 'N' || key == 'B')
        Step(key == 'N');
    else if (std::ranges::count(Plus, key) != 0)
        ChangeSpeed(1);
    else if (std::ranges::count(Minus, key) != 0)
        ChangeSpeed(-1);
}
catch (const misc::vxException& error) // of an operation that the machine can't do, say
{
    vxRovanUtils::vxMessageBox(error.GetMessageWithHistory());
}

/// Within what somebody can still follow: a key that is held too long is soon made good.
void Presentation::ChangeSpeed(int steps)
{
    constexpr int Slowest = -12;
    constexpr int Fastest = 8;
    m_speed = static_cast<short>(std::clamp(m_speed + steps, Slowest, Fastest));
    m_simulation->SetSimulationSpeed(m_speed);
}

void Presentation::SwitchRun()
{
    if (m_simulation->GetSimulationStatus() == vxRovanSimulationStatus::Running)
        m_simulation->PauseSimulation();
    else if (IsAtEnd(*m_simulation))
        Restart();
    else
        m_simulation->RunSimulation(false);
}

void Presentation::Restart()
{
    m_simulation->RestartSimulation();
    m_simulation->RunSimulation(false);
}

void Presentation::Step(bool isForward)
{
    m_simulation->PauseSimulation();
    if (isForward)
        m_simulation->GoToNextMove();
    else
        m_simulation->GoToPrevMove();
}

/// Visible, transparent, hidden.
void Presentation::SwitchStock()
{
    using State = vxIRovanViewService::ObjectGroupVisualState;
    vxIRovanViewService& view = m_simulation->GetViewService();
    const State before = view.GetObjectGroupVisualState(ObjectGroupType::Stock);
    view.SetObjectGroupVisualState(ObjectGroupType::Stock,
                                   before == State::Hidden        ? State::Visible
                                   : before == State::Transparent ? State::Hidden
                                                                  : State::Transparent);
}
