#pragma once

#include <rovan/shell/view/View.h>

#include <mmedia/values/vxOpenGLSceneSheetFeeder.h>

namespace shell
{

/// Tells in the picture how much of the machining time of the operation and of the programme has passed, while the
/// simulation is stepped by time. Users can switch it off: see View::ShowSimulationModeDisplay.
class TimeSheet final : public mmedia::vxOpenGLSceneSheetFeeder
{
public:
    /// Both must outlive its use.
    TimeSheet(const Core& core, const View& view);

    [[nodiscard]] const mmedia::SheetTable& GetSheet() override;
    [[nodiscard]] bool IsSheetVisible() override;

private:
    const Core& m_core;
    const View& m_view;
    mmedia::SheetTable m_sheet;
};

} // namespace shell
