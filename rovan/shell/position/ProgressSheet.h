#pragma once

#include <rovan/shell/position/Metrics.h>

#include <mmedia/values/vxOpenGLSceneSheetFeeder.h>

namespace shell
{

/// Tells in the picture how far the simulation has come: moves, time or length, as it is stepped by.
class ProgressSheet final : public mmedia::vxOpenGLSceneSheetFeeder
{
public:
    using Position = mmedia::vxScreenPosition::position;

    /// Both must outlive its use.
    ProgressSheet(const Core& core, Metrics& metrics);

    /// Off, it comes back with the next job, if it has ever been on.
    void SetEnabled(bool isEnabled) noexcept;
    void SetScreenPosition(Position position) noexcept { m_sheet.position = position; }
    void SetTextColor(const misc::vxColor& color) noexcept { m_color = color; }

    [[nodiscard]] const mmedia::SheetTable& GetSheet() override;
    /// There must be a job, too.
    [[nodiscard]] bool IsSheetVisible() override;

private:
    [[nodiscard]] misc::vxstring Describe() const;

    const Core& m_core;
    Metrics& m_metrics;
    mmedia::SheetTable m_sheet;
    misc::vxColor m_color;
    bool m_hasBeenEnabled = false;
    std::weak_ptr<const Programme> m_hiddenFor;
};

/// The text has a blank between thousands: "12 530.25".
[[nodiscard]] misc::vxstring FormatGrouped(double value, int decimals);
/// "01:02:05.4"
[[nodiscard]] misc::vxstring FormatClock(double seconds);

} // namespace shell
