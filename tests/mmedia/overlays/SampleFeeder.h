/*
 * Supplies a sheet whose rows, visibility and reaction to being asked a test can set, so that a
 * sheet overlay can be drawn with known content.
 */
#pragma once

#include <mmedia/values/vxOpenGLSceneSheetFeeder.h>

#include <algorithm>
#include <functional>

namespace tests
{

/// Shows a table of black texts.
class SampleFeeder : public mmedia::vxOpenGLSceneSheetFeeder
{
public:
    using Texts = std::vector<std::vector<misc::vxstring>>;

    [[nodiscard]] static misc::vxAutoPointer<SampleFeeder> Make(const Texts& texts,
                                                                mmedia::vxScreenPosition::position position)
    {
        auto feeder = misc::MakeAutoPointer<SampleFeeder>();
        feeder->sheet.position = position;
        feeder->sheet.isFramed = false;
        for (const auto& rowTexts : texts)
        {
            mmedia::SheetTable::Row& row = feeder->sheet.rows.emplace_back();
            for (const misc::vxstring& text : rowTexts)
                row.push_back({text, {}, {}});
            // Rows may differ in length; the column count follows the longest.
            feeder->sheet.columnCount = std::max(feeder->sheet.columnCount, row.size());
        }
        return feeder;
    }

    const mmedia::SheetTable& GetSheet() override
    {
        // Runs before the sheet is returned, so a test can count requests or remove the feeder
        // during one. Calling an empty std::function would throw.
        if (onAsked)
            onAsked();
        return sheet;
    }
    bool IsSheetVisible() override { return isVisible; }

    mmedia::SheetTable sheet;
    bool isVisible = true;
    std::function<void()> onAsked;
};

} // namespace tests
