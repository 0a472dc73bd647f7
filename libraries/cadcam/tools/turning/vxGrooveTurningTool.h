#pragma once

#include <cadcam/solids/vxTurningSolidDefinition.h>
#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/turning/vxTypedExtrudedTool.h>

namespace cadcam
{

/// An insert for grooves: a body with a tooth on top that cuts. Lengths are in the unit of the tool.
struct GrooveInsert
{
    std::uint32_t grooveType; ///< the shape of the tooth, 0 to 4
    double cornerRadius;
    double A; ///< how high body and tooth reach
    double B; ///< the width of the tooth, for type 1 only that of its flat top
    double C; ///< the height of the tooth for types 0 and 2, of the body for the others
    double D; ///< the width of the body
    double E; ///< an angle in degrees: how far the flanks lean outwards for type 1, the slope of the top for 2 and 4

    bool operator==(const GrooveInsert&) const = default;
    friend GrooveInsert operator*(const GrooveInsert& insert, double factor)
    {
        GrooveInsert scaled = insert;
        for (double GrooveInsert::* const length :
             {&GrooveInsert::cornerRadius, &GrooveInsert::A, &GrooveInsert::B, &GrooveInsert::C, &GrooveInsert::D})
            scaled.*length *= factor;
        return scaled;
    }
};

/// Cuts grooves.
class ROVAN_API vxGrooveTurningTool final : public ToolOf<vxGrooveTurningTool, vxTypedExtrudedTool>
{
public:
    /// The usual insert of that type, in the usual holder.
    /// @throws vxcadcamException CantMakeGrooveTurningTool for an unknown type
    explicit vxGrooveTurningTool(Units units, std::uint32_t grooveType = 0);

    /// @throws vxcadcamException CantMakeGrooveTurningTool when the holder is made for other inserts, or the values
    /// don't fit each other
    vxGrooveTurningTool(const InsertBody& body, const GrooveInsert& insert);

    [[nodiscard]] const GrooveInsert& GetInsert() const noexcept { return m_insert; }

private:
    friend ToolOf;
    static constexpr auto GetFields() { return std::tuple(toolfields::Length(&vxGrooveTurningTool::m_insert)); }

    GrooveInsert m_insert;
};

} // namespace cadcam
