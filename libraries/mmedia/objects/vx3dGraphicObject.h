#pragma once

#include <mmedia/objects/vx3dGraphicObjectVisitor.h>
#include <mmedia/values/vxAppearance.h>

#include <cadcam/values/BoundingBox.h>
#include <cadcam/values/vxMatrix.h>

#include <misc/core/vxAutoPointer.h>

namespace mmedia
{

/// Something that a scene draws: what it is, where it stands and how it looks. It knows nothing of OpenGL.
class ROVAN_API vx3dGraphicObject
{
public:
    using Matrix = cadcam::vxMatrix<float, 4, 4>;
    using Box = cadcam::vx3dBoundingBox<float>;

    virtual ~vx3dGraphicObject() = default;

    /// Whether it changes between frames. It is then drawn anew in each, and nothing of it is kept.
    [[nodiscard]] virtual bool IsDynamic() const { return false; }

    /// Calls the visit of the object's own kind.
    virtual void AcceptVisitor(vx3dGraphicObjectVisitor& visitor) = 0;

    /// The box has the object's own coordinates.
    [[nodiscard]] virtual Box GetBoundingBox() const = 0;

    /// Leads from the object's coordinates to those of the scene.
    /// @throws misc::vxException "Accessing VX_NULL pointer" when somebody has set none, as does GetAppearance
    [[nodiscard]] virtual const Matrix& GetTransformation() const { return *m_transformation; }
    virtual void SetTransformation(const misc::vxAutoPointer<Matrix>& transformation);
    virtual void SetTransformation(const Matrix& transformation);

    [[nodiscard]] virtual vxAppearance& GetAppearance() { return *m_appearance; }
    [[nodiscard]] virtual const vxAppearance& GetAppearance() const { return *m_appearance; }
    /// Shares the appearance with whoever else holds it.
    virtual void SetAppearance(const misc::vxAutoPointer<vxAppearance>& appearance);
    virtual void SetAppearance(const vxAppearance& appearance);

    /// Called in place of drawing while the object is hidden, where the object stands.
    virtual void DrawHidden() {}

    [[nodiscard]] bool IsVisible() const noexcept { return m_isVisible; }
    void SetVisible(bool isVisible) noexcept { m_isVisible = isVisible; }

protected:
    /// Grey, visible, and not moved.
    vx3dGraphicObject();
    vx3dGraphicObject(const vx3dGraphicObject&) = default;
    vx3dGraphicObject& operator=(const vx3dGraphicObject&) = default;

private:
    misc::vxAutoPointer<vxAppearance> m_appearance;
    misc::vxAutoPointer<Matrix> m_transformation;
    bool m_isVisible = true;
};

} // namespace mmedia
