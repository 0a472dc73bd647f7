/*
 * Checks what a tool of a loaded operation tells about itself, and when two sets of tool data
 * count as equal. The first test puts different kinds of tools into one operation and reads them
 * back through the iterator, which it also steps to the end and back. The second builds tool data
 * from defaults and changes one property at a time. In both, asking without a tool inside must
 * raise an exception.
 */
#include <cadcam/tools/revolved/vxEndMill.h>
#include <cadcam/tools/special/vxChainSawTool.h>
#include <cadcam/tools/special/vxWireTool.h>
#include <cadcam/tools/turning/vxSquareTurningTool.h>

#include <tests/rovan/operations/LoadedOperations.h>
#include <tests/support/Exceptions.h>
#include <tests/support/Meshes.h>

namespace
{

using cadcam::vxEnrichedTool;
using cadcam::vxToolTypes;
using misc::MakeAutoPointer;
using misc::vxstring;
using opCollection::vxRovanToolIterator;

constexpr auto Metric = measures::vxUnitsFactory::Metric;

// Just the diameter varies, so two wires made with the same one have the same properties without
// being the same object.
misc::vxAutoPointer<cadcam::vxTool> MakeWire(double diameter)
{
    return MakeAutoPointer<cadcam::vxWireTool>(diameter, 50, Metric, false);
}

TEST(vxRovanTool, TellsKindAndDiameter)
{
    const auto mill = MakeAutoPointer<cadcam::vxEndMill>();
    // The chain saw and the square insert have no diameter to report, and -1 is expected for them.
    // The value of the mill is taken from the tool itself, so that its default size may change.
    const struct
    {
        misc::vxAutoPointer<cadcam::vxTool> tool;
        vxToolTypes::TOOL_TYPE type;
        double diameter;
    } cases[] = {{mill, vxToolTypes::EndMill, mill->GetDiameter()},
                 {MakeWire(0.25), vxToolTypes::RoundWire, 0.25},
                 {MakeAutoPointer<cadcam::vxChainSawTool>(), vxToolTypes::ChainSaw, -1},
                 {MakeAutoPointer<cadcam::vxSquareTurningTool>(Metric), vxToolTypes::SquareInsert, -1}};

    const tests::LoadedOperations loaded("m");
    std::vector<vxRovanToolData>& tools = loaded.list->GetOperationAt(0)->tools;
    for (const auto& [tool, type, diameter] : cases)
        tools.emplace_back().tool = tool;
    vxRovanToolIterator tool = loaded.handle.GetTheFirstNonEmptyOperation().GetToolsBegin();
    for (const auto& expected : cases)
    {
        EXPECT_EQ(tool->GetType(), expected.type);
        EXPECT_EQ(tool->GetDiameter(), expected.diameter);
        ++tool;
    }
    EXPECT_EQ(tool, loaded.handle.GetTheFirstNonEmptyOperation().GetToolsEnd());
    EXPECT_THAT([&] { (void)tool->GetType(); }, tests::Raises(0, u"Accessing VX_NULL pointer"));

    // Stepping back from the end gives the last tool. The copy keeps that position while tool goes
    // on to the one before it.
    const vxRovanToolIterator last = --tool;
    EXPECT_EQ(tool--, last) << "the old position";
    EXPECT_LT(tool, last);
    // The entry is still in the list and the iterator still valid, but without a tool in it there
    // is nothing to ask for a diameter.
    tools.back().tool = nullptr;
    EXPECT_THAT([&] { (void)last->GetDiameter(); }, tests::Raises(0, u"Accessing VX_NULL pointer"));
}

TEST(vxRovanToolData, DiffersInWhateverTheHostHasSaid)
{
    const auto mesh = [](float corner)
    { return MakeAutoPointer<cadcam::vxTMesh<float>>(tests::Cube<float>({corner, 0, 0})); };
    // The defaults describe one complete tool, mesh included. Each call builds new objects, so
    // equality has to come from their contents and not from their addresses.
    const auto make = [&](double diameter = 1,
                          const vxstring& name = u"T1",
                          std::uint32_t number = 1,
                          double tolerance = 0.01,
                          const vxstring& comment = u"sharp",
                          float corner = 1,
                          bool isAdditive = false)
    {
        return vxRovanToolData(vxEnrichedTool(MakeWire(diameter),
                                              name,
                                              number,
                                              tolerance,
                                              comment,
                                              vxEnrichedTool::Meshes{{1, mesh(corner)}},
                                              isAdditive));
    };
    const vxRovanToolData tool = make();
    EXPECT_EQ(tool, make()) << "equal tools and meshes need not be the same objects";
    EXPECT_EQ(tool.comments, std::list<vxstring>{u"sharp"});
    // One entry for each parameter of make, in the same order, with the earlier ones repeated at
    // their defaults. A new property in the comparison needs a parameter and an entry here.
    const vxRovanToolData others[] = {make(2),
                                      make(1, u"T2"),
                                      make(1, u"T1", 2),
                                      make(1, u"T1", 1, 0.02),
                                      make(1, u"T1", 1, 0.01, u"blunt"),
                                      make(1, u"T1", 1, 0.01, u"sharp", 2),
                                      make(1, u"T1", 1, 0.01, u"sharp", 1, true)};
    // The pointer difference prints the index of the entry that was wrongly found equal.
    for (const vxRovanToolData& other : others)
        EXPECT_FALSE(tool == other) << &other - others;
    // Even two empty sets of data cannot be compared, as neither holds a tool.
    EXPECT_THAT([] { (void)(vxRovanToolData() == vxRovanToolData()); }, tests::Raises(0, u"Accessing VX_NULL pointer"));
}

} // namespace
