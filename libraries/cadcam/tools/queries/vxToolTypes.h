#pragma once

#include <cadcam/tools/base/vxTool.h>

namespace cadcam
{

/// What a tool is, in the numbers that hosts and files know.
class ROVAN_API vxToolTypes
{
public:
    enum TOOL_TYPE : std::int32_t
    {
        SpotDrill = 2,
        Drill = 3,
        TapRH = 4,
        TapLH = 5,
        Reamer = 6,
        BoreBar = 7,
        CntrBore = 8, ///< also of centre drills
        CSink = 9,
        EndMill = 10,
        SpherMill = 11,
        ChamferMill = 12,
        FaceMill = 13,
        SlotMill = 14,
        RadMill = 15,
        DoveMill = 16,
        TaperMill = 17,
        LolMill = 18,
        BullMill = 19,
        BarrelMill = 20,
        ConvexTipMill = 21,
        TriangleInsert = 22,
        DiamondInsert = 23,
        ParallelogramInsert = 24,
        SquareInsert = 25,
        PentagonalInsert = 26,
        RoundInsert = 27,
        OctagonalInsert = 28,
        HexagonalInsert = 29,
        GenericRevolved = 30,
        GrooveInsert = 31,
        GenericExtruded = 40,
        FlatWire = 41,
        GenericSawing = 42,
        ChainSaw = 43,
        RoundWire = 44,
        Generic = 45,
        BarrelAdvancedMill = 46,
        OpticDiamond = 47,
        SpeedShape = 48,
        ContourInsert = 49,
        BarrelTangentMill = 50,
        BarrelLensMill = 51,
        BarrelTaperMill = 52
    };

    enum class Family : std::int32_t
    {
        Revolved = 0, ///< mills, drills and taps
        Turning = 1,
        Wire = 2,
        Sawing = 3,
        OpticDiamond = 4,
        SpeedShape = 5,
        Generic = 20
    };

    explicit vxToolTypes(const vxTool& tool);

    [[nodiscard]] TOOL_TYPE GetType() const noexcept { return m_type; }
    [[nodiscard]] Family GetFamily() const noexcept { return m_family; }
    /// Whether a few dimensions describe the tool. The others are drawn freely.
    [[nodiscard]] bool IsTypedTool() const noexcept { return m_isTyped; }

    [[nodiscard]] static bool IsRevolvedTool(const vxTool& tool);
    [[nodiscard]] static bool IsSawingTool(const vxTool& tool);
    [[nodiscard]] static bool IsWireTool(const vxTool& tool);

    /// A generic tool counts when all its cutting parts are extruded and none is turned.
    [[nodiscard]] static bool IsTurningTool(const vxTool& tool);

    /// Whether the tool is an insert in a turning holder.
    [[nodiscard]] static bool IsTypedTurningTool(const vxTool& tool);

private:
    TOOL_TYPE m_type;
    Family m_family;
    bool m_isTyped;
};

} // namespace cadcam
