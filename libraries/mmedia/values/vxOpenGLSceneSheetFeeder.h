#pragma once

#include <mmedia/values/vxAppearanceTexture.h>
#include <mmedia/values/vxScreenPosition.h>

#include <misc/core/vxAutoPointer.h>
#include <misc/core/vxColor.h>

#include <cstdint>
#include <vector>

namespace mmedia
{

/// A small table of text that is drawn over a view.
struct ROVAN_API SheetTable
{
    enum class Kind : std::int32_t
    {
        Table,
        LargeTable, ///< the first cell's image is drawn beside it
        Title       ///< the first row alone, in up to three centred lines
    };

    struct Cell
    {
        misc::vxstring text;
        misc::vxAutoPointer<vxAppearanceTexture> image;
        misc::vxColor color; ///< that of the second cell is the row's
    };
    using Row = std::vector<Cell>;

    std::vector<Row> rows;
    std::size_t columnCount = 0;
    vxScreenPosition::position position = vxScreenPosition::TopLeft;
    bool isFramed = true;
    Kind kind = Kind::Table;
};

/// Who has a table to show. The view asks with every frame.
class ROVAN_API vxOpenGLSceneSheetFeeder
{
public:
    virtual ~vxOpenGLSceneSheetFeeder() = default;

    /// Must stay as it is until the feeder is asked again. Asked only while the sheet is visible.
    [[nodiscard]] virtual const SheetTable& GetSheet() = 0;
    [[nodiscard]] virtual bool IsSheetVisible() = 0;
};

} // namespace mmedia
