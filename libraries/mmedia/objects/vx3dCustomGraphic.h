#pragma once

#include <mmedia/objects/vx3dGraphicObjectBase.h>

#include <cadcam/curves/vx3dPolyLine.h>

#include <vector>

namespace mmedia
{

/// A graphic object that draws itself with commands of OpenGL, within the frame of a scene.
///
/// The scene puts back whatever the drawing changes of OpenGL's state.
class ROVAN_API vx3dCustomGraphic : public vx3dGraphicObjectBase
{
public:
    using PolyLines = std::vector<misc::vxAutoPointer<cadcam::vx3dPolyLine<float>>>;

    using vx3dGraphicObjectBase::vx3dGraphicObjectBase;

    void AcceptVisitor(vx3dGraphicObjectVisitor& visitor) override { visitor.Visit(*this); }

    virtual void Draw() {}

    /// What users can point at: the line that the object shows, if it is one.
    [[nodiscard]] virtual PolyLines GetPickedLines() const
    {
        // The parts of a machine draw themselves, too, but what they carry is a mesh.
        auto line = misc::DynamicPointerCast<cadcam::vx3dPolyLine<float>>(GetGeometryObject());
        return line ? PolyLines{std::move(line)} : PolyLines();
    }

    /// Whether the object draws in the coordinates of the scene, not in its own.
    [[nodiscard]] virtual bool IsPreTransformed() const { return false; }
};

} // namespace mmedia
