#pragma once

#include <mmedia/objects/vx3dGraphicObjectBase.h>

#include <cadcam/curves/vx3dArc.h>
#include <cadcam/curves/vx3dPolyLine.h>

namespace mmedia
{

/// The points by which an arc is drawn. They lie on it in equal steps, so near to each other that the lines between
/// them stay within the tolerance, and end less than a step before the arc does. An arc that is small beside the
/// tolerance has none.
/// @throws misc::vxException "The NormalVector and the StartVector must not be collinear!"
[[nodiscard]] cadcam::vx3dPolyLine<float> MakeArcPolyLine(const cadcam::vx3dArc<float>& arc, float tolerance);

/// A part of a circle. There are those of float only.
template <class T>
class vx3dArcGraphic final : public vx3dGraphicObjectBase
{
public:
    /// @throws misc::vxException "Accessing VX_NULL pointer" without an arc, and as MakeArcPolyLine
    vx3dArcGraphic(const misc::vxAutoPointer<cadcam::vx3dArc<T>>& arc, float tolerance)
        : vx3dGraphicObjectBase(arc), m_polyLine(MakeArcPolyLine(*arc, tolerance))
    {
    }

    void AcceptVisitor(vx3dGraphicObjectVisitor& visitor) override { visitor.Visit(*this); }

private:
    cadcam::vx3dPolyLine<T> m_polyLine;
};

} // namespace mmedia
