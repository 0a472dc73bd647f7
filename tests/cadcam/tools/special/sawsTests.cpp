/*
 * Checks a chain saw and a generic saw, which share a body made of a holder and a blade thickness.
 * Values are sent through the constructors and read back with the getters, the default chain saw
 * is measured, and bad sizes must end in the right error codes. Errors of the body carry a general
 * code in front of the specific one, while those of the bar stand alone.
 */
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/tools/special/vxChainSawTool.h>
#include <cadcam/tools/special/vxGenericSawingTool.h>

#include <tests/support/Exceptions.h>
#include <tests/support/ToolValues.h>

#include <gtest/gtest.h>

#include <functional>

namespace
{

using namespace cadcam;
using namespace cadcam::codes;
using Units = measures::vxUnitsFactory::Units;
using Box = vx3dBoundingBox<double>;
using Blade = vxChainSawTool::Blade;

SawBody Body(double thickness = 5)
{
    return {vxHolderDefinition(50, 30, Units::Metric), thickness, Units::Metric};
}

TEST(Saws, CopyCompareAndConvertTheirValues)
{
    using tests::Length, tests::Number;
    // The positions tie the three arguments together: the array, the factory and the getters must
    // keep the same order. The thickness at index 4 goes into the body, so the bar skips from 3 to
    // 5.
    tests::CheckToolValues(
        "chain saw",
        std::array{Length(20, 20 + 1e-11),
                   Number(0, 1),
                   Number(1, 2),
                   Length(100, 100 + 1e-11),
                   Length(5, 5 + 1e-11),
                   Length(500, 500 + 1e-11),
                   Length(300, 300 + 1e-11),
                   Length(80, 80 + 1e-11)},
        [](auto v)
        {
            // The modes need the casts, since braces don't allow a double to be narrowed to an
            // integer.
            return vxChainSawTool(
                Body(v[4]),
                {v[0], static_cast<std::uint32_t>(v[1]), static_cast<std::uint32_t>(v[2]), v[3], v[5], v[6], v[7]});
        },
        [](const vxChainSawTool& saw)
        {
            return std::array{saw.GetCornerRadius(),
                              double(saw.GetNoseMode()),
                              double(saw.GetStraightMode()),
                              saw.GetBladeWidth(),
                              saw.GetBladeThickness(),
                              saw.GetBladeLength(),
                              saw.GetStraightBladeLength(),
                              saw.GetBladeUpperWidth()};
        });
    tests::CheckToolValues(
        "generic saw",
        std::array{Length(5, 5 + 1e-11)},
        [](auto v) { return vxGenericSawingTool(Body(v[0])); },
        [](const vxGenericSawingTool& saw) { return std::array{saw.GetBladeThickness()}; });
}

TEST(Saws, StandOnTheTipOfTheBar)
{
    const vxChainSawTool saw;
    // The bar lies flat in x, 100 wide and 5 thick, with its tip at 0. The holder stands on its
    // other end, at 500.
    EXPECT_EQ(saw.GetBoundingBox(ToolParts::CuttingPart), (Box{{-50, -2.5, 0}, {50, 2.5, 500}}));
    EXPECT_EQ(saw.GetBoundingBox(ToolParts::Holder), (Box{{-25, -25, 500}, {25, 25, 530}}));
    EXPECT_THAT([] { (void)vxGenericSawingTool().GetCuttingPartLength(); },
                tests::Raises<vxcadcamException>(NotImplemented));
}

TEST(Saws, RefuseLengthsThatDontFit)
{
    struct Case
    {
        const char* name;
        std::function<void()> make;
        std::vector<std::uint32_t> errorCodes;
    };
    // The inner lambda captures by value, because it runs in the loop below, when the blade that
    // was passed in is gone.
    const auto makeBar = [](const Blade& blade) { return [=] { vxChainSawTool(Body(), blade); }; };
    const vxHolderDefinition crossing({{10, 0}, {50, 10}, {50, 0}, {10, 10}}, Units::Metric);
    // Each bar changes one or two values of a valid one. With both lengths 0 the blade length is
    // reported, so it is tested before the straight part. A straight part of 600 on a blade of 500
    // is refused when the third value, the straight mode, is 0 and allowed when it is 1.
    const Case cases[] = {
        {"no thickness", [] { vxGenericSawingTool{Body(0)}; }, {CantMakeSawingTool, BladeThicknessNotPositive}},
        {"holder that crosses itself",
         [&] { vxGenericSawingTool{SawBody{crossing, 5, Units::Metric}}; },
         {CantMakeSawingTool, InvalidHolderProfile, ProfileCrossesItself}},
        {"no corner", makeBar({0, 0, 1, 100, 500, 300, 80}), {NegativeCornerRadius}},
        {"no width", makeBar({20, 0, 1, 0, 500, 300, 80}), {BladeWidthNotPositive}},
        {"no length", makeBar({20, 0, 1, 100, 0, 0, 80}), {BladeLengthNotPositive}},
        {"no straight part", makeBar({20, 0, 1, 100, 500, 0, 80}), {StraightBladeLengthNotPositive}},
        {"long straight part, allowed", makeBar({20, 0, 1, 100, 500, 600, 80}), {}},
        {"long straight part", makeBar({20, 0, 0, 100, 500, 600, 80}), {BladeShorterThanStraightPart}},
        {"no upper width", makeBar({20, 0, 1, 100, 500, 300, 0}), {BladeUpperWidthNotPositive}},
    };
    for (const Case& tested : cases)
        EXPECT_EQ(tests::GetErrorCodes(tested.make), tested.errorCodes) << tested.name;
}

} // namespace
