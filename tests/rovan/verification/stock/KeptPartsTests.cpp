/*
 * Cuts a stock into three pieces and measures what is left, depending on the attribute that the
 * first cut carries. CutTwice runs one job on a fresh machine, with the sorting of pieces switched
 * on before Run, and the test compares the volume for each attribute.
 */
#include "CutStock.h"

#include <cadcam/posted/vxKeepPartsAttribute.h>

#include <gtest/gtest.h>

#include <limits>

using namespace tests;

namespace
{

using Point = cadcam::vxTPoint3d<float>;

constexpr float Deep = 108 - 420 - 50;

/// Cuts the stock through twice: at y = -20 and at y = 20. The first cut says which piece stays.
double CutTwice(const misc::vxAutoPointer<vxExtendedMoveAttribute>& kept)
{
    // At x = 70 the mill is clear of the stock, so it can rise and change sides there without
    // cutting.
    CutStock stock("mill3",
                   {MakeOperation({u"X", u"Y", u"Z"},
                                  {{{-70, -20, Deep}},
                                   {{70, -20, Deep}, false, kept},
                                   {{70, 20, Deep + 60}},
                                   {{70, 20, Deep}},
                                   {{-70, 20, Deep}}},
                                  MakeEndMill(10))});
    stock.sortsOutPieces = true;
    stock.Run();
    return GetVolume(*stock.verification->GetMesh());
}

TEST(KeptParts, StayWhenAStockFallsApart)
{
    // Slots of 10 mm at y = -20 and y = 20 leave 15, 30 and 15 mm of a width of 80: 72000, 144000
    // and 72000 cubic mm.
    constexpr double Side = 100 * 15 * 48;
    constexpr double Middle = 100 * 30 * 48;
    using Attribute = vxKeepPartsAttribute;
    const Attribute::Points middle = {{0, 0, 80}};
    const Attribute::Points withoutPlace = {{0, 0, 80}, {0, std::numeric_limits<float>::quiet_NaN(), 80}};
    const Attribute::Lines across = {{{0, 0, 80}, {0, 35, 80}}};
    // In the case "of this cut" the first cut drops the piece below y = -25, while the second has
    // no rule and leaves both of its pieces: Middle + Side.
    const struct
    {
        const char* name;
        misc::vxAutoPointer<vxExtendedMoveAttribute> kept;
        double volume;
    } cases[] = {
        {"nothing is said", {}, Middle + 2 * Side},
        {"of this cut", misc::MakeAutoPointer<Attribute>(middle, Attribute::Lines(), u"", false), Middle + Side},
        {"for good", misc::MakeAutoPointer<Attribute>(middle, Attribute::Lines(), u"stock", true), Middle},
        {"also at no place", misc::MakeAutoPointer<Attribute>(withoutPlace, Attribute::Lines(), u"", true), Middle},
        {"along a line", misc::MakeAutoPointer<Attribute>(across, u"", true), Middle + Side},
        {"of another stock",
         misc::MakeAutoPointer<Attribute>(middle, Attribute::Lines(), u"other", true),
         Middle + 2 * Side}};
    for (const auto& [name, kept, volume] : cases)
    {
        SCOPED_TRACE(name);
        EXPECT_NEAR(CutTwice(kept), volume, 200);
    }
}

} // namespace
