/*
 * Holds a finished table and hands it to the picture on request, so that drawing costs no new
 * computation; SetInfo replaces the contents and SetVisible switches the display.
 */
#pragma once

#include <mmedia/values/vxOpenGLSceneSheetFeeder.h>

#include <verifierutil/vxvPrecisionAutoAdjuster.h>

namespace rovan
{

/// Tells in the picture what was found about the precision of a stock.
class vxRovanVerificationPrecisionSheetFeeder final : public mmedia::vxOpenGLSceneSheetFeeder
{
public:
    using Settings = VerifierUtil::vxvPrecisionAutoAdjuster::vxAdjustmentSettings;
    using Info = VerifierUtil::vxvPrecisionAutoAdjuster::vxAdjustmentInfo;

    void SetInfo(const Settings& settings, const Info& info);
    void SetVisible(bool isVisible) noexcept { m_isVisible = isVisible; }

    [[nodiscard]] const mmedia::SheetTable& GetSheet() override { return m_sheet; }
    [[nodiscard]] bool IsSheetVisible() override { return m_isVisible; }

private:
    mmedia::SheetTable m_sheet;
    // Filling the table doesn't show it; the sheet stays hidden until SetVisible is called.
    bool m_isVisible = false;
};

} // namespace rovan
