/*
 * Compares enriched tools built from growing argument lists and looks at what the constructor
 * makes of the tool it is handed. The first test crosses a table of differing tools with itself,
 * then matches two tools built from separate but equal parts. The second sets a turning insert
 * beside a mill.
 */
#include <cadcam/posted/vxEnrichedTool.h>
#include <cadcam/tools/revolved/vxDrill.h>
#include <cadcam/tools/revolved/vxEndMill.h>
#include <cadcam/tools/turning/vxGenericExtrudedTool.h>
#include <cadcam/tools/turning/vxSquareTurningTool.h>

#include <tests/support/Exceptions.h>

namespace
{

using namespace cadcam;
using misc::MakeAutoPointer;
using Mesh = vxTMesh<float>;

TEST(vxEnrichedTool, ComparesAllThatItHolds)
{
    const auto mill = MakeAutoPointer<vxEndMill>();
    const auto makeMesh = [](float x)
    {
        return MakeAutoPointer<Mesh>(std::vector<Mesh::Point>{{x, 0, 0}, {0, 1, 0}, {0, 0, 1}},
                                     std::vector<Mesh::Triangle>{},
                                     measures::vxUnitsFactory::Metric);
    };
    const vxEnrichedTool tools[] = {
        vxEnrichedTool(),
        vxEnrichedTool(mill),
        vxEnrichedTool(MakeAutoPointer<vxDrill>()),
        vxEnrichedTool(mill, u"T1"),
        vxEnrichedTool(mill, u"T1", 2),
        vxEnrichedTool(mill, u"T1", 2, 0.1),
        vxEnrichedTool(mill, u"T1", 2, 0.1, u"worn"),
        vxEnrichedTool(mill, u"T1", 2, 0.1, u"worn", {{1, makeMesh(1)}}),
        vxEnrichedTool(mill, u"T1", 2, 0.1, u"worn", {{1, makeMesh(2)}}),
        vxEnrichedTool(mill, u"T1", 2, 0.1, u"worn", {{2, makeMesh(2)}}),
        vxEnrichedTool(mill, u"T1", 2, 0.1, u"worn", {{2, nullptr}}),
        vxEnrichedTool(mill, u"T1", 2, 0.1, u"worn", {}, true),
    };
    // The right side is a copy, so even an entry and its twin are distinct objects and can't match
    // by identity. Twelve entries give 144 pairs, of which just the 12 on the diagonal may be
    // equal.
    for (const vxEnrichedTool& left : tools)
        for (const vxEnrichedTool& right : tools)
            EXPECT_EQ(left == vxEnrichedTool(right), &left == &right) << &left - tools << ' ' << &right - tools;

    // A copied mill and a second mesh of the same points must still match: contents count, not
    // pointers.
    EXPECT_EQ(vxEnrichedTool(mill, u"T", 1, 0.1, u"", {{1, makeMesh(1)}}),
              vxEnrichedTool(mill->Copy(), u"T", 1, 0.1, u"", {{1, makeMesh(1)}}));
}

TEST(vxEnrichedTool, DrawsInsertsFreely)
{
    const auto insert = MakeAutoPointer<vxSquareTurningTool>(measures::vxUnitsFactory::Metric);
    EXPECT_NE(dynamic_cast<const vxGenericExtrudedTool*>(vxEnrichedTool(insert).GetTool().Get()), nullptr);
    // With 1 and 0 spelled out the insert throws, while the mill below takes the same arguments
    // and is held without a copy.
    EXPECT_THAT([&] { vxEnrichedTool(insert, u"T1", 1, 0); }, testing::Throws<misc::vxException>());

    const auto mill = MakeAutoPointer<vxEndMill>();
    EXPECT_EQ(vxEnrichedTool(mill, u"T1", 1, 0).GetTool().Get(), mill.Get());
}

} // namespace
