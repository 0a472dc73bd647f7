#pragma once

#include <cadcam/values/BoundingBox.h>
#include <cadcam/values/vxMatrix.h>
#include <misc/core/vxAutoPointer.h>
#include <misc/core/vxstring.h>

#include <cstdint>

namespace solid
{
class vxCollSolidObject;
}

namespace collision
{

template <class T>
class vxCollGroup;

/// Tells solids from groups of them. Each entry has a form for those who change what they visit.
template <class T>
class vxCollObjectVisitor
{
public:
    virtual ~vxCollObjectVisitor() = default;
    virtual void Visit(vxCollGroup<T>& group) = 0;
    virtual void Visit(const vxCollGroup<T>& group) = 0;
    virtual void Visit(solid::vxCollSolidObject& solid) = 0;
    virtual void Visit(const solid::vxCollSolidObject& solid) = 0;
};

/// A named body with a place in the world, or a group of them.
template <class T>
class vxCollObject
{
public:
    using Matrix = cadcam::vxMatrix<T, 4, 4>;
    using Pointer = misc::vxAutoPointer<vxCollObject>;

    virtual ~vxCollObject() = default;
    [[nodiscard]] virtual Pointer Clone() const = 0;
    virtual void AcceptVisitor(vxCollObjectVisitor<T>& visitor) = 0;
    virtual void AcceptVisitor(vxCollObjectVisitor<T>& visitor) const = 0;
    [[nodiscard]] virtual cadcam::vx3dBoundingBox<T> GetBoundingBox() const = 0;

    void SetTransform(const Matrix& transform)
    {
        m_transform = transform;
        ApplyTransform(m_transform);
    }
    [[nodiscard]] const Matrix& GetTransform() const noexcept { return m_transform; }

    [[nodiscard]] const misc::vxstring& GetName() const noexcept { return m_name; }
    void SetName(const misc::vxstring& name) { m_name = name; }

    /// Goes along with copies, and adds up when solids are combined.
    [[nodiscard]] std::int32_t GetTag() const noexcept { return m_tag; }
    void SetTag(std::int32_t tag) noexcept { m_tag = tag; }

protected:
    vxCollObject() = default;
    vxCollObject(const vxCollObject&) = default;
    vxCollObject& operator=(const vxCollObject&) = delete;

    /// Makes a transform that has just been stored take effect.
    virtual void ApplyTransform(const Matrix& transform) = 0;

private:
    std::int32_t m_tag = 0;
    misc::vxstring m_name;
    Matrix m_transform;
};

} // namespace collision
