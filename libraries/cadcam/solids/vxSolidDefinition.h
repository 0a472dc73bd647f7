#pragma once

#include <cadcam/values/BoundingBox.h>

#include <misc/core/vxMeasurable.h>

namespace cadcam
{

/// The numbers under which files and callers know the kinds.
enum class SolidKind : std::int32_t
{
    Revolved = 1,
    Extruded = 2,
    Mesh = 3,
    Turning = 4,
    Wire = 5,
    ContourTurning = 6
};

/// How the shape of a tool's part is made, in the frame of that part: it stands on z = 0, the tool's axis is z.
/// Tell the kinds apart with VisitSolid.
class ROVAN_API vxSolidDefinition : public measures::vxMeasurable
{
public:
    [[nodiscard]] virtual SolidKind GetKind() const noexcept = 0;

    /// Empty for a solid without a body.
    [[nodiscard]] virtual vx3dBoundingBox<double> GetBoundingBox() const = 0;

    /// How far the box reaches along z; turning holders lie down, and answer along y. 0 for the empty box.
    [[nodiscard]] virtual double GetHeight() const { return GetBoundingBox().GetSizeZ(); }

    /// The box seen from the front: x against z. A solid without a body gives one that holds everything.
    [[nodiscard]] vx2dBoundingBox<double> Get2dBoundingBox() const;

protected:
    using vxMeasurable::vxMeasurable;
    vxSolidDefinition(const vxSolidDefinition&) = default;
    vxSolidDefinition& operator=(const vxSolidDefinition&) = default;
};

} // namespace cadcam
