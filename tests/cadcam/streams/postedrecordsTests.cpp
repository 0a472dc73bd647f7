/*
 * Feeds hand-built bytes of older format versions to the record readers and checks what comes out.
 * Attributes are read at the old version and written again, so they are compared as bytes of the
 * newest layout; an enriched tool is read and then asked for its contents. The versions come in
 * neighbouring pairs, the last one before a change of layout and the first one after it.
 */
#include <cadcam/streams/attributerecords.h>
#include <cadcam/streams/meshrecords.h>
#include <cadcam/streams/postedrecords.h>
#include <cadcam/streams/toolrecords.h>
#include <cadcam/tools/special/vxGenericTool.h>
#include <cadcam/tools/special/vxWireTool.h>

#include <tests/support/Exceptions.h>
#include <tests/support/Records.h>

namespace
{

using tests::FromBytes;
using tests::ToBytes;
using Attribute = misc::vxAutoPointer<vxExtendedMoveAttribute>;
using Point = cadcam::vxTPoint3d<float>;

// ToBytes takes the width of a number from its type, so a count has to be a size_t; a plain 0 or 1
// would give fewer bytes.
constexpr std::size_t None = 0;
constexpr std::size_t One = 1;
constexpr Point P{1, 2, 3};
constexpr Point Q{4, 5, 6};
const misc::vxstring Empty;
const misc::vxstring A = u"a";
const misc::vxstring B = u"b";

/// What newer versions have added has its usual value.
TEST(AttributeRecord, DiffersInOldFiles)
{
    struct Case
    {
        std::uint32_t version;
        std::string old;
        std::string newest;
    };
    // Where both strings agree, the record passes through unchanged. Otherwise the newest one
    // shows what is filled in or dropped: kind 3 of version 477 is written as kind 0, and the
    // closing flag of kind 1 in versions 370 and 474 is consumed but not written again.
    for (const auto& [version, old, newest] : {
             Case{426, ToBytes(0, One, P), ToBytes(0, false, Empty, One, P, None)},
             Case{427, ToBytes(0, true, A, One, P), ToBytes(0, true, A, One, P, None)},
             Case{476, ToBytes(0, true, A, One, P), ToBytes(0, true, A, One, P, None)},
             Case{477, ToBytes(0, true, A, One, P, One, P, Q), ToBytes(0, true, A, One, P, One, P, Q)},
             Case{477, ToBytes(3, true, A, One, P, Q), ToBytes(0, true, A, None, One, P, Q)},
             Case{369, ToBytes(1, 2.5, 3.5), ToBytes(1, 2.5, 3.5)},
             Case{370, ToBytes(1, 2.5, 3.5, true), ToBytes(1, 2.5, 3.5)},
             Case{474, ToBytes(1, 2.5, 3.5, true), ToBytes(1, 2.5, 3.5)},
             Case{475, ToBytes(1, 2.5, 3.5), ToBytes(1, 2.5, 3.5)},
             Case{457, ToBytes(4, P, Q), ToBytes(4, P, Q, false, 0.0F, false, 0.0F)},
             Case{458, ToBytes(4, P, Q, true), ToBytes(4, P, Q, true, 0.0F, false, 0.0F)},
             Case{497, ToBytes(4, P, Q, true), ToBytes(4, P, Q, true, 0.0F, false, 0.0F)},
             Case{498, ToBytes(4, P, Q, true, 7.0F), ToBytes(4, P, Q, true, 7.0F, false, 0.0F)},
             Case{644, ToBytes(4, P, Q, true, 7.0F), ToBytes(4, P, Q, true, 7.0F, false, 0.0F)},
             Case{645, ToBytes(4, P, Q, true, 7.0F, true), ToBytes(4, P, Q, true, 7.0F, true, 0.0F)},
             Case{772, ToBytes(4, P, Q, true, 7.0F, true), ToBytes(4, P, Q, true, 7.0F, true, 0.0F)},
             Case{773, ToBytes(4, P, Q, true, 7.0F, true, 8.0F), ToBytes(4, P, Q, true, 7.0F, true, 8.0F)},
             Case{904, ToBytes(5, One, A, 1, B), ToBytes(5, One, A, 1, B, Empty, 0)},
             Case{905, ToBytes(5, None, 1, A, B, 9), ToBytes(5, None, 1, A, B, 9)},
             Case{792, ToBytes(7), ToBytes(7, None)},
             Case{793, ToBytes(7, One, A), ToBytes(7, One, A)},
         })
        EXPECT_EQ(ToBytes(FromBytes<Attribute>(old, {.version = version})), newest) << version;
    // Kind 7 is read above, so 8 is the first number past it. Nothing follows the kind, so the
    // refusal has to come from the kind alone.
    for (const int kind : {-1, 8})
        EXPECT_THAT([kind] { return FromBytes<Attribute>(ToBytes(kind)); }, tests::Raises(2637)) << kind;
}

TEST(EnrichedToolRecord, DiffersInOldFiles)
{
    const std::string noTool = ToBytes(9999); // which only old files may have
    const misc::vxAutoPointer<cadcam::vxTool> wire =
        misc::MakeAutoPointer<cadcam::vxWireTool>(0.25, 180, measures::vxUnitsFactory::Metric, true);
    const std::string tool = ToBytes(wire);
    // The first eight bytes are two four-byte numbers, kind and units, which both layouts share;
    // only the size behind them has to be replaced by floats.
    const std::string oldTool = tool.substr(0, 8) + ToBytes(0.25F, 180.0F, true); // kind, units, size
    const std::string numbers = ToBytes(5, 0.01, B);
    const std::string oldMesh = ToBytes(One, 2, 1) + ToBytes(1, None, None); // with its units twice
    struct Case
    {
        std::uint32_t version;
        std::string bytes;
        misc::vxstring name;
        std::size_t meshes = 0;
        bool isAdditive = false;
    };
    // The name first appears in 151, the meshes in 266 and the closing flag in 1061. A case that
    // leaves out its last members expects no meshes and a tool that isn't additive.
    for (const auto& [version, bytes, name, meshes, isAdditive] : {
             Case{150, noTool + numbers, Empty},
             Case{151, noTool + ToBytes(A) + numbers, A},
             Case{265, noTool + ToBytes(A) + numbers, A},
             Case{266, noTool + ToBytes(A) + numbers + oldMesh, A, 1},
             Case{788, oldTool + ToBytes(A) + numbers + oldMesh, A, 1},
             Case{789, oldTool + ToBytes(A) + numbers + ToBytes(One, 2, None), A, 1},
             Case{1060, tool + ToBytes(A) + numbers + ToBytes(None), A},
             Case{1061, tool + ToBytes(A) + numbers + ToBytes(None, true), A, 0, true},
         })
    {
        SCOPED_TRACE(version);
        const auto read = FromBytes<cadcam::vxEnrichedTool>(bytes, {.version = version});
        // Kind 9999 comes back as a vxGenericTool. The cases from 788 on hold a wire tool, for
        // which the cast gives null.
        EXPECT_EQ(dynamic_cast<const cadcam::vxGenericTool*>(read.GetTool().Get()) != nullptr, version < 788);
        EXPECT_EQ(read.GetName(), name);
        // Number and comment stand behind the tool and the name, so a wrong width in either of
        // those would shift them and show up here.
        EXPECT_EQ(read.GetNumber(), 5U);
        EXPECT_EQ(read.GetComment(), B);
        EXPECT_EQ(read.GetMeshes().size(), meshes);
        EXPECT_EQ(read.IsAdditive(), isAdditive);
    }
}

} // namespace
