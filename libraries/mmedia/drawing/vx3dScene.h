#pragma once

#include <mmedia/objects/vx3dGraphicObjectCollection.h>
#include <mmedia/objects/vx3dGraphicObjectState.h>
#include <mmedia/values/vxOpenGLCamera.h>

namespace mmedia
{

class vx3dScene;

/// Is handed the scene by its AcceptConstSceneVisitor and AcceptSceneVisitor.
class vx3dSceneVisitor
{
public:
    virtual ~vx3dSceneVisitor() = default;
    virtual void Visit(const vx3dScene& scene) = 0;
    virtual void Visit(vx3dScene& scene) = 0;
};

/// Objects in space that are drawn together.
///
/// Most operations need the scene's rendering context to be current on the calling thread; an arena sees to that
/// itself.
class vx3dScene
{
public:
    using Matrix = cadcam::vxMatrix<float, 4, 4>;
    using Point = cadcam::vxTPoint3d<float>;
    using Box = cadcam::vx3dBoundingBox<float>;
    using Object = misc::vxAutoPointer<vx3dGraphicObject>;

    virtual ~vx3dScene() = default;

    /// Shares the object. With a name it can be looked up, together with the others of that name; its identifier must
    /// then differ from theirs. The markers "__Should_Smooth_Angle__" and "__Can_Show_Labels__" within the name set the
    /// flags of its state and are taken out.
    /// @throws misc::vxException "graphicObjectId already present"; nothing is added then
    virtual void AddGraphicObject(const Object& object, const misc::vxstring& name,
                                  const misc::vxstring& graphicObjectId) = 0;
    /// Adds all parts, and keeps the collection under the name in place of what was there.
    virtual void AddGraphicObjectCollection(const vx3dGraphicObjectCollection& collection,
                                            const misc::vxstring& name) = 0;
    virtual void RemoveAllGraphicObjects() = 0;
    /// With it goes its name; other objects of that name are still drawn until they are removed.
    virtual void RemoveGraphicObject(const vx3dGraphicObject& object, bool redraw) = 0;

    virtual void Draw(bool drawLabels) = 0;
    virtual void DrawObjects(bool drawLabels) = 0;
    virtual void DrawLabels(const misc::vxstring& name) = 0;
    virtual void DrawGraphicObjectImmediately(vx3dGraphicObject& object) = 0;

    /// Prepares the object for drawing, unless that was done and its appearance is still the same.
    /// @returns the OpenGL display list, or NoList for an object that is drawn anew in each frame
    virtual std::uint32_t CompileGraphicObject(vx3dGraphicObject& object) = 0;
    virtual void RecompileAll() = 0;
    virtual void RecompileAndDraw() = 0;

    // The stack of transformations that OpenGL keeps.

    /// @throws misc::vxException "This function is not implemented yet."
    virtual void PushTransformation(const Matrix& matrix) = 0;
    virtual void PopTransformation() = 0;
    virtual void PopAllTransformations() = 0;
    /// The numbers go to OpenGL as they are, column by column.
    virtual void SetTransformation(const Matrix& matrix) = 0;
    virtual void LoadIdentityTransformation() = 0;
    virtual void PushTranslation(const Point& translation) = 0;
    /// @param angle degrees, about an axis of length 1
    virtual void PushRotation(const Point& axis, double angle) = 0;
    virtual void PushScaling(double x, double y, double z) = 0;
    [[nodiscard]] virtual Matrix GetModelViewMatrix() = 0;

    /// Of all objects, each in its own coordinates.
    [[nodiscard]] virtual const Box& GetBoundingBox() const = 0;

    virtual void AcceptConstSceneVisitor(vx3dSceneVisitor& visitor) const = 0;
    virtual void AcceptSceneVisitor(vx3dSceneVisitor& visitor) = 0;

    [[nodiscard]] virtual bool IsTransparencyEnabled() const = 0;
    [[nodiscard]] virtual bool IsReflectionEnabled() const = 0;

    /// Turns the view by three angles in degrees, where there is one.
    virtual void RotateView(float x, float y, float z) = 0;
    [[nodiscard]] virtual vxOpenGLCamera GetCamera() const = 0;

    /// Shows the same picture from now on, whatever changes: the next one that is drawn, or, without captureNow, an
    /// empty one.
    virtual void SetFrozenImage(bool freeze, bool captureNow) = 0;
    [[nodiscard]] virtual bool IsImageFrozen() const = 0;

    /// Nothing for a name that isn't there.
    virtual void SetGraphicObjectState(const misc::vxstring& name, const vx3dGraphicObjectState& state) = 0;
    /// The default state for a name that isn't there.
    [[nodiscard]] virtual vx3dGraphicObjectState GetGraphicObjectState(const misc::vxstring& name) const = 0;

protected:
    vx3dScene() = default;
    vx3dScene(const vx3dScene&) = delete;
    vx3dScene& operator=(const vx3dScene&) = delete;
};

} // namespace mmedia
