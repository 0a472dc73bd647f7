#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/streams/codes.h>
#include <cadcam/streams/curverecords.h>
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

        tool->SetUnits(Inch);
        const std::string inches = ToBytes(tool);
        EXPECT_TRUE(ToBytes(FromBytes<ToolPointer>(inches)) == inches) << "not every bit in inches";
        EXPECT_TRUE(*FromBytes<ToolPointer>(inches) == *tool);
    }
    EXPECT_EQ(kinds.size(), 43U) << "a kind is missing";
}

} // namespace
