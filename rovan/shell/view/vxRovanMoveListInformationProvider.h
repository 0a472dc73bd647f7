#pragma once

#include <rovan/operations/movelist/vxRovanMoveListInformation.h>
#include <rovan/shell/core/Core.h>

#include <mmedia/values/vxOpenGLSceneSheetFeeder.h>

/// Shows the moves around the current one in the picture.
class vxRovanMoveListInformationProvider final : public mmedia::vxOpenGLSceneSheetFeeder
{
public:
    /// Both must outlive its use.
    vxRovanMoveListInformationProvider(const shell::Core& core, vxRovanMoveListInformation& moves);

    void SetVisible(bool isVisible) noexcept { m_isVisible = isVisible; }
    void SetPosition(mmedia::vxScreenPosition::position position) noexcept { m_sheet.position = position; }

    [[nodiscard]] const mmedia::SheetTable& GetSheet() override;
    /// There must be a job, too.
    [[nodiscard]] bool IsSheetVisible() override { return m_isVisible && m_core.GetCurrentMove() != nullptr; }

private:
    const shell::Core& m_core;
    vxRovanMoveListInformation& m_moves;
    mmedia::SheetTable m_sheet;
    bool m_isVisible = false;
};
