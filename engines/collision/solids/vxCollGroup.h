#pragma once

#include <engines/collision/solids/vxCollObject.h>

#include <vector>

namespace collision
{

/// Gathers the solids below an object, each as the pointer by which its group holds it.
template <class T>
class vxCollObjectsVisitor final : public vxCollObjectVisitor<T>
{
public:
    using Pointer = typename vxCollObject<T>::Pointer;

    /// @throws misc::vxException "Accessing VX_NULL pointer" for an empty one, also within groups
    explicit vxCollObjectsVisitor(const Pointer& object) { Collect(object); }

    [[nodiscard]] const std::vector<Pointer>& GetObjects() const noexcept { return m_objects; }

private:
    void Visit(vxCollGroup<T>& group) override;
    void Visit(const vxCollGroup<T>& group) override;
    void Visit(solid::vxCollSolidObject&) override { m_objects.push_back(m_current); }
    void Visit(const solid::vxCollSolidObject&) override { m_objects.push_back(m_current); }

    void Collect(const Pointer& object)
    {
        m_current = object;
        object->AcceptVisitor(*this);
    }

    Pointer m_current;
    std::vector<Pointer> m_objects;
};

/// Collision objects that move together. It shares them with whoever else holds them.
template <class T>
class vxCollGroup final : public vxCollObject<T>
{
public:
    using typename vxCollObject<T>::Matrix;
    using typename vxCollObject<T>::Pointer;

    /// @throws misc::vxException when a solid of the object is in this group already, at any depth, and for an object
    /// that holds this group; nothing has changed then
    void AddObject(const Pointer& object);

    /// Wherever it stands in the list; one that isn't there is ignored.
    void RemoveObject(const Pointer& object) { std::erase(m_objects, object); }

    [[nodiscard]] const std::vector<Pointer>& GetObjects() const noexcept { return m_objects; }

    /// Has the same children, not copies of them.
    [[nodiscard]] Pointer Clone() const override { return misc::MakeAutoPointer<vxCollGroup>(*this); }

    void AcceptVisitor(vxCollObjectVisitor<T>& visitor) override { visitor.Visit(*this); }
    void AcceptVisitor(vxCollObjectVisitor<T>& visitor) const override { visitor.Visit(*this); }

    /// That of an empty group reaches from 1e308 to -1e308.
    [[nodiscard]] cadcam::vx3dBoundingBox<T> GetBoundingBox() const override;

private:
    /// All children stand where the group stands.
    void ApplyTransform(const Matrix& transform) override
    {
        for (const Pointer& object : m_objects)
            object->SetTransform(transform);
    }

    [[nodiscard]] bool Holds(const vxCollObject<T>* object) const;

    std::vector<Pointer> m_objects;
};

extern template class vxCollGroup<double>;
extern template class vxCollObjectsVisitor<double>;

} // namespace collision
