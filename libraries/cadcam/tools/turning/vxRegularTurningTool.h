#pragma once

#include <cadcam/solids/vxTurningSolidDefinitionParameters.h>
#include <cadcam/tools/base/toolfields.h>
#include <cadcam/tools/turning/vxTypedExtrudedTool.h>

namespace cadcam
{

/// An insert with equal sides and equal corners. The kinds differ in how many they have.
class ROVAN_API vxRegularTurningTool : public vxTypedExtrudedTool
{
public:
    struct Sizes
    {
        double cornerRadius;
        double inscribedCircleDiameter;
    };

    [[nodiscard]] double GetCornerRadius() const noexcept { return m_cornerRadius; }
    [[nodiscard]] double GetInscribedCircleDiameter() const noexcept { return m_inscribedCircleDiameter; }

protected:
    /// What tells the kinds apart.
    struct Kind
    {
        HolderInsertType insertType;
        std::uint32_t errorCode;
    };

    /// @throws vxcadcamException with the kind's code when the holder is made for other inserts, and unless the
    /// diameter is at least twice the corner radius, and both are above 0
    vxRegularTurningTool(const InsertBody& body, const Sizes& sizes, const Kind& kind);

    /// An insert of the usual size, in the usual holder.
    vxRegularTurningTool(Units units, const Kind& kind);

    static constexpr auto GetFields()
    {
        return std::tuple(toolfields::Length(&vxRegularTurningTool::m_cornerRadius),
                          toolfields::Length(&vxRegularTurningTool::m_inscribedCircleDiameter));
    }

private:
    double m_cornerRadius;
    double m_inscribedCircleDiameter;
};

} // namespace cadcam
