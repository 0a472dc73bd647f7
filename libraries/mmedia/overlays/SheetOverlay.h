#pragma once

#include <mmedia/overlays/OverlayTools.h>

namespace mmedia
{

struct SheetRectangle;

/// Draws the tables and titles of the scene's sheet feeders.
class SheetOverlay
{
public:
    explicit SheetOverlay(const OverlayTools& tools) : m_tools(tools) {}

    /// Of several views in one window, each draws its part of a sheet as long as the scissor is kept.
    void SetKeepScissor(bool keepsScissor) noexcept { m_keepsScissor = keepsScissor; }

    /// The sheet that was registered last takes the place next to its corner.
    void Draw();

private:
    void DrawTable(const SheetTable& sheet, std::vector<std::int32_t>& columnWidths);
    void DrawRows(const SheetTable& sheet, const std::vector<std::int32_t>& columnWidths,
                  const SheetRectangle& rectangle);
    void DrawTitle(const misc::vxstring& title);
    void DrawIcon(const SheetTable::Row& row, const SheetRectangle& rectangle);

    /// To the right, where a ruler or the lengths of a grid stand at the side of the sheet.
    [[nodiscard]] std::int32_t GetShift(const SheetTable& sheet) const;

    OverlayTools m_tools;
    bool m_keepsScissor = true;
};

} // namespace mmedia
