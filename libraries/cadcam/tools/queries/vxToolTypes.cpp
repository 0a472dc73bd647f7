/*
 * Classifies a tool by type code, by family, and by whether dimensions describe it. The type comes
 * from a table built at compile time and indexed by the tool's kind; the other answers come from
 * visiting the tool by class. The constructor gathers all three, while the static queries answer
 * single questions without building an object.
 */
#include <cadcam/tools/queries/vxToolTypes.h>
#include <cadcam/tools/queries/visittool.h>

#include <algorithm>
#include <array>

namespace cadcam
{

namespace
{

using Type = vxToolTypes::TOOL_TYPE;
using Family = vxToolTypes::Family;

struct TypedKind
{
    std::size_t index; ///< in ToolKinds
    Type type;
};
template <class Kind>
constexpr TypedKind Is(Type type)
{
    return {ToolKinds::IndexOf<Kind>, type};
}

// The order of the lines is free, because each carries its index. vxSpotDrill stands first here
// but 22nd in ToolKinds, so its type lands in slot 21.
constexpr std::array TypedKinds = {
    Is<vxSpotDrill>(vxToolTypes::SpotDrill),
    Is<vxDrill>(vxToolTypes::Drill),
    Is<vxTapRH>(vxToolTypes::TapRH),
    Is<vxTapLH>(vxToolTypes::TapLH),
    Is<vxReamer>(vxToolTypes::Reamer),
    Is<vxBoreBar>(vxToolTypes::BoreBar),
    Is<vxCtrDrill>(vxToolTypes::CntrBore),
    Is<vxCntrBore>(vxToolTypes::CntrBore),
    Is<vxCSink>(vxToolTypes::CSink),
    Is<vxEndMill>(vxToolTypes::EndMill),
    Is<vxSpherMill>(vxToolTypes::SpherMill),
    Is<vxChamferMill>(vxToolTypes::ChamferMill),
    Is<vxFaceMill>(vxToolTypes::FaceMill),
    Is<vxSlotMill>(vxToolTypes::SlotMill),
    Is<vxRadMill>(vxToolTypes::RadMill),
    Is<vxDoveMill>(vxToolTypes::DoveMill),
    Is<vxTaperMill>(vxToolTypes::TaperMill),
    Is<vxLolMill>(vxToolTypes::LolMill),
    Is<vxBullMill>(vxToolTypes::BullMill),
    Is<vxBarrelMill>(vxToolTypes::BarrelMill),
    Is<vxConvexTipMill>(vxToolTypes::ConvexTipMill),
    Is<vxTriangleTurningTool>(vxToolTypes::TriangleInsert),
    Is<vxDiamondTurningTool>(vxToolTypes::DiamondInsert),
    Is<vxParallelogramTurningTool>(vxToolTypes::ParallelogramInsert),
    Is<vxSquareTurningTool>(vxToolTypes::SquareInsert),
    Is<vxPentagonalTurningTool>(vxToolTypes::PentagonalInsert),
    Is<vxRoundTurningTool>(vxToolTypes::RoundInsert),
    Is<vxOctagonalTurningTool>(vxToolTypes::OctagonalInsert),
    Is<vxHexagonalTurningTool>(vxToolTypes::HexagonalInsert),
    Is<vxGenericRevolvedTool>(vxToolTypes::GenericRevolved),
    Is<vxGrooveTurningTool>(vxToolTypes::GrooveInsert),
    Is<vxGenericExtrudedTool>(vxToolTypes::GenericExtruded),
    Is<vxWireTool>(vxToolTypes::FlatWire),
    Is<vxGenericSawingTool>(vxToolTypes::GenericSawing),
    Is<vxChainSawTool>(vxToolTypes::ChainSaw),
    Is<vxGenericTool>(vxToolTypes::Generic),
    Is<vxBarrelAdvancedMill>(vxToolTypes::BarrelAdvancedMill),
    Is<vxOpticDiamondTool>(vxToolTypes::OpticDiamond),
    Is<vxSpeedShapeTool>(vxToolTypes::SpeedShape),
    Is<vxContourTurningTool>(vxToolTypes::ContourInsert),
    Is<vxBarrelTangentMill>(vxToolTypes::BarrelTangentMill),
    Is<vxBarrelLensMill>(vxToolTypes::BarrelLensMill),
    Is<vxBarrelTaperMill>(vxToolTypes::BarrelTaperMill),
};

constexpr auto TypesByIndex = []
{
    // There is one slot for each line of the table. An index beyond them can't be written in a
    // constant expression, so it stops the build.
    std::array<Type, TypedKinds.size()> types{};
    for (const TypedKind& kind : TypedKinds)
        types[kind.index] = kind.type;
    return types;
}();
// A kind listed twice in place of another leaves a slot at Type(), which is caught here. For the
// same reason no line may use a type whose value is 0.
static_assert(std::ranges::count(TypesByIndex, Type()) == 0, "a kind has no type");

Type FindType(const vxTool& tool)
{
    // A wire has two possible types, so its flag decides. Its line in the table only fills the
    // slot for the assertion above and isn't read here.
    return VisitTool(
        tool,
        [](const vxWireTool& wire) { return wire.GetFlag() ? vxToolTypes::FlatWire : vxToolTypes::RoundWire; },
        [](const vxTool& other) { return TypesByIndex.at(other.GetKindIndex()); });
}

Family FindFamily(const vxTool& tool)
{
    // There is no case for vxTool on purpose of coverage: a kind outside these classes raises
    // VisitNotImplemented and doesn't slip into a wrong family.
    return VisitTool(
        tool,
        [](const vxRevolvedTool&) { return Family::Revolved; },
        [](const vxExtrudedTool&) { return Family::Turning; },
        [](const vxWireTool&) { return Family::Wire; },
        [](const vxSawingTool&) { return Family::Sawing; },
        [](const vxOpticDiamondTool&) { return Family::OpticDiamond; },
        [](const vxSpeedShapeTool&) { return Family::SpeedShape; },
        [](const vxGenericTool&) { return Family::Generic; });
}

bool IsDescribedByDimensions(const vxTool& tool)
{
    // Only the four generic kinds are excluded; any other kind, wires included, falls to the last
    // case.
    return VisitTool(
        tool,
        [](const vxGenericRevolvedTool&) { return false; },
        [](const vxGenericExtrudedTool&) { return false; },
        [](const vxGenericSawingTool&) { return false; },
        [](const vxGenericTool&) { return false; },
        [](const vxTool&) { return true; });
}

bool IsPartOfTurningTool(const PlacedToolPart& placed)
{
    return placed.part.GetSolid().GetKind() == SolidKind::Extruded &&
           placed.placement.GetRotation() == vxMatrix<double, 4, 4>();
}

} // namespace

// Each answer depends on the tool alone, so the order in which the members are set doesn't matter.
vxToolTypes::vxToolTypes(const vxTool& tool)
    : m_type(FindType(tool)), m_family(FindFamily(tool)), m_isTyped(IsDescribedByDimensions(tool))
{
}

bool vxToolTypes::IsRevolvedTool(const vxTool& tool)
{
    return FindFamily(tool) == Family::Revolved;
}

bool vxToolTypes::IsSawingTool(const vxTool& tool)
{
    return FindFamily(tool) == Family::Sawing;
}

/// Asked for each tool in each step of a simulation.
bool vxToolTypes::IsWireTool(const vxTool& tool)
{
    // Comparing the index takes one virtual call and no visit, which keeps this cheap for frequent
    // use.
    return tool.GetKindIndex() == ToolKinds::IndexOf<vxWireTool>;
}

// Wider than Family::Turning: a generic tool can count as a turning tool here, although its family
// stays Generic.
bool vxToolTypes::IsTurningTool(const vxTool& tool)
{
    return VisitTool(
        tool,
        [](const vxExtrudedTool&) { return true; },
        [](const vxGenericTool& generic)
        {
            const vxGenericTool::Parts parts = generic.GetCuttingParts();
            // Without the test for empty, all_of would be true for a generic tool that has no
            // cutting parts. A single part that fails the test rules the tool out.
            return !parts.empty() && std::ranges::all_of(parts, IsPartOfTurningTool);
        },
        [](const vxTool&) { return false; });
}

bool vxToolTypes::IsTypedTurningTool(const vxTool& tool)
{
    // Goes by class alone, so a generic tool that IsTurningTool accepts for its parts is refused
    // here.
    return VisitTool(tool, [](const vxTypedExtrudedTool&) { return true; }, [](const vxTool&) { return false; });
}

} // namespace cadcam
