/*
 * Writes tools to bytes and reads them back, for one sample or more of each kind, in the samples'
 * own units and in inches. Further tests build records by hand to see that a shared mesh and huge
 * arcs don't take much memory, and damage valid records byte by byte. IsTool serves that last
 * test: it turns a refusal into false and lets other exceptions through.
 */
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/solids/castsolid.h>
#include <cadcam/streams/codes.h>
#include <cadcam/streams/curverecords.h>
#include <cadcam/streams/meshrecords.h>
#include <cadcam/streams/toolrecords.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Records.h>
#include <tests/support/SampleTools.h>

#include <set>

namespace
{

using namespace cadcam;
using tests::FromBytes;
using tests::ToBytes;
using tests::ToolPointer;

constexpr auto Inch = measures::vxUnitsFactory::Inch;

TEST(ToolRecord, ComesBackAsItWas)
{
    std::set<std::size_t> kinds;
    for (const ToolPointer& tool : tests::MakeSampleTools())
    {
        SCOPED_TRACE(tool->GetKindIndex());
        kinds.insert(tool->GetKindIndex());
        const std::string bytes = ToBytes(tool);
        const auto read = FromBytes<ToolPointer>(bytes);
        EXPECT_TRUE(*read == *tool);
        EXPECT_TRUE(ToBytes(read) == bytes) << "not every bit";

        // Changes the sample itself, so the comparison below is with the tool in inches and no
        // longer with the first bytes.
        tool->SetUnits(Inch);
        const std::string inches = ToBytes(tool);
        const auto readInches = FromBytes<ToolPointer>(inches);
        EXPECT_TRUE(*readInches == *tool);
        // For this kind the bytes in inches may differ after reading, but the tools must still
        // compare equal.
        const bool isWorkedOut = tool->GetKindIndex() == ToolKinds::IndexOf<vxBarrelAdvancedMill>;
        EXPECT_TRUE(isWorkedOut || ToBytes(readInches) == inches) << "not every bit in inches";
    }
    // The set counts a kind once however many samples it has. A new kind needs a sample and a
    // higher number here.
    EXPECT_EQ(kinds.size(), 43U) << "a kind is missing";
}

TEST(ToolRecord, SharesAMeshInOtherUnits)
{
    const std::string placement = ToBytes(vxMatrix<double, 4, 4>());
    const std::string inMillimetres = ToBytes(1, 2);
    const auto mesh = misc::MakeAutoPointer<vxTMesh<double>>(tests::Cube<double>());
    mesh->SetUnits(Inch, true);
    const std::string cube = ToBytes(mesh);
    // The first holder has the whole mesh, the second only its first eight bytes, which are enough
    // to refer to the one already read.
    const std::string bytes = ToBytes(45, 1, std::size_t{0}, std::size_t{2}, std::size_t{0}, std::size_t{0}) +
                              inMillimetres + cube + placement + inMillimetres + cube.substr(0, 8) + placement;
    const auto tool = FromBytes<ToolPointer>(bytes);
    const auto holders = dynamic_cast<const vxGenericTool&>(*tool).GetHolders();
    const auto getMesh = [&](std::size_t index) -> const vxTMesh<double>&
    { return dynamic_cast<const vxMeshSolidDefinition&>(holders[index].part.GetSolid()).GetMesh(); };
    EXPECT_EQ(&getMesh(0).GetPoints(), &getMesh(1).GetPoints()) << "a short file would take much memory";
    // One inch is 25.4 millimetres, so the second holder has converted sizes although it shares
    // its points with the first.
    EXPECT_EQ(getMesh(1).GetBoundingBox().GetSizeX(), 25.4);
}

TEST(ToolRecord, TakesLittleMemoryForHugeArcs)
{
    // A quarter circle of radius 1e9. Kept within 0.01 of the true arc, for example, it would take
    // about 176,000 chords, so the number of points must not simply grow with the radius.
    const std::string quarter = ToBytes(1, 0, 4, std::size_t{1}, 2, 0, 0.0, 0.0, 1e9, 0.0, 90.0);
    const auto old = FromBytes<ToolPointer>(ToBytes(40, 1) + quarter + quarter + quarter, {.version = 800});
    const auto& tool = dynamic_cast<const vxGenericExtrudedTool&>(*old);
    EXPECT_LT(GetRevolvedSolid(tool.GetCuttingPart().GetSolid()).GetPolyline().GetPoints().size(), 10'000U);
    const auto& merged = dynamic_cast<const vxMeshSolidDefinition&>(tool.GetHolder().GetSolid()).GetMesh();
    EXPECT_GT(merged.GetNumberOfTriangles(), 10'000U);
    EXPECT_LT(merged.GetNumberOfTriangles(), 2'000'000U);
}

/// Whether the bytes are a tool; anything but an error of ours ends the test.
bool IsTool(const std::string& bytes)
{
    std::istringstream source(bytes);
    misc::vxStdInputStream stream(&source);
    try
    {
        return !RecordReader(stream).Take<ToolPointer>().IsNull();
    }
    catch (const misc::vxException&)
    {
        return false;
    }
}

TEST(ToolRecord, EndsWithAnErrorWhereItIsDamaged)
{
    std::size_t readable = 0;
    for (const ToolPointer& tool : tests::MakeSampleTools())
    {
        const std::string bytes = ToBytes(tool);
        ASSERT_TRUE(IsTool(bytes));
        for (std::size_t index = 0; index < bytes.size(); ++index)
        {
            EXPECT_FALSE(IsTool(bytes.substr(0, index)));
            std::string damaged = bytes;
            // Turns over all eight bits, so the byte is sure to change.
            damaged[index] = static_cast<char>(~damaged[index]);
            readable += IsTool(damaged) ? 1 : 0;
            // Puts eight bytes of ones over the changed one, enough to fill a whole count or
            // double. Close to the end fewer than eight are replaced, and the string grows.
            damaged.replace(index, 8, 8, '\xFF');
            readable += IsTool(damaged) ? 1 : 0;
        }
    }
    // Some damage just gives another valid tool, such as one of a different size, so no exact
    // number is expected.
    EXPECT_GT(readable, 0U);
}

} // namespace
