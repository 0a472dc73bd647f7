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

    /// Whether the object draws only those faces that OpenGL is told to leave (GL_CULL_FACE) when it is transparent. It
    /// is then drawn twice in a frame, first its back and then its front, with what lies in it in between.
    [[nodiscard]] virtual bool ObeysCulling() const { return false; }

    /// Whether another thread may draw what this one tells OpenGL, a moment later. Then the drawing tells it nothing
    /// that can't stand in a display list, and makes nothing of pixels.
    [[nodiscard]] virtual bool CanBeNoted() const { return false; }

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
