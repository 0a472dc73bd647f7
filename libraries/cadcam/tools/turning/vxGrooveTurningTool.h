#pragma once

#include <cadcam/tools/base/ToolOf.h>
#include <cadcam/tools/turning/grooveinsert.h>
#include <cadcam/tools/turning/vxTypedExtrudedTool.h>

namespace cadcam
{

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
