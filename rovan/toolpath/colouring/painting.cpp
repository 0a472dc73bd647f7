/*
 * Makes palettes from schemes and provides the steps around painting: clearing, the grey end and a
 * single colour for a whole operation.
 */
#include <rovan/toolpath/colouring/painting.h>

namespace tpgraphic
{
namespace
{

constexpr misc::vxColor neutralGrey(0.5F, 0.5F, 0.5F);

} // namespace

Palette MakePalette(const vxToolpathColorScheme& scheme)
{
    Palette palette;
    for (const auto& [value, color] : scheme.GetColorList())
    {
        // Filled through the setters so that a component out of range is refused here, before a
        // keeper is cleared.
        misc::vxColor checked;
        checked.SetRed(color.GetRed());
        checked.SetGreen(color.GetGreen());
        checked.SetBlue(color.GetBlue());
        palette.colors.push_back(checked);
    }
    return palette;
}

void Unpaint(const ColouredOperation& operation)
{
    operation.keeper.ClearColorMap();
    operation.keeper.GetExtraSegmentMapPtr()->clear();
    operation.keeper.GetExtraPointMapPtr()->clear();
}

void PaintEnd(const ColouredOperation& operation)
{
    // Replaces an entry that is already there: an operation with a single point has its own colour
    // at 0, too.
    if (!operation.isLast)
        operation.keeper.GetColorMapPtr()->insert_or_assign(operation.GetSegmentCount(),
                                                            ColouredOperation::Keeper::vxColor{neutralGrey});
}

void PaintWhole(const ColouredOperation& operation, const misc::vxColor& color)
{
    Paint(operation, Palette{{color}}, [](std::size_t) { return std::size_t{0}; });
}

} // namespace tpgraphic
