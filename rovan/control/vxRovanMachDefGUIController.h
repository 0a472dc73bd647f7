#pragma once

#include <cadcam/values/vxTPoint3d.h>

#include <platform/MessageWindow.h>

#include <chrono>
#include <optional>

class DrivenSimulation;

namespace rovanGuiController
{

/// Drives the simulation by ticks, and moves its tool for whoever drags it in the picture.
///
/// The ticks come to a window that nobody sees, on the thread that made it, where all work of the simulation is done.
class vxRovanMachDefGUIController
{
public:
    /// Whom it drives; it does nothing without one.
    void SetSimulation(DrivenSimulation* simulation) noexcept { m_simulation = simulation; }

    /// Makes the window. A timer sends it misc::vxEnhancedWinTimer::TickMessage.
    void CreateControlView();
    void DestroyControlView();

    /// Names no window when there is none.
    [[nodiscard]] platform::WindowHandle GetControlWindowHandle() const;

    void Step();

    // They throw without a simulation, and when it has no tool.

    [[nodiscard]] cadcam::vxTPoint3d<float> GetToolPosition() const;
    [[nodiscard]] cadcam::vxTPoint3d<float> GetToolDirection() const;
    void RepositionTool(const cadcam::vxTPoint3d<float>& tip, const cadcam::vxTPoint3d<float>& direction);

private:
    [[nodiscard]] DrivenSimulation& GetSimulation() const;
    std::int64_t OnSimulationTick();

    DrivenSimulation* m_simulation = nullptr;
    std::optional<platform::MessageWindow> m_controlView;
    std::chrono::steady_clock::time_point m_lastWithoutInput; ///< when nobody was waiting
};

} // namespace rovanGuiController
