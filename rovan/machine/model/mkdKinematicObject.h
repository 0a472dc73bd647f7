#pragma once

#include <rovan/machine/model/mkdKOVisitor.h>
#include <rovan/machine/model/mkdObjectType.h>

#include <cadcam/values/vxMatrix.h>

#include <misc/core/vxMeasurable.h>
#include <misc/core/vxstring.h>

#include <cstdint>

namespace rovan
{

class mkdKinematicTree;

/// An object of a machine: an axis, a fixed transform or a thing that can be seen. Trees say what carries what.
///
/// Objects are shared between machine definitions and whoever moves them. Of the trees that hold an object, the
/// listening one that it joined last places it; none does after it has left that tree, or when it is a copy.
class ROVAN_API mkdKinematicObject : public measures::vxMeasurable
{
public:
    using Matrix = cadcam::vxMatrix<float, 4, 4>;

    [[nodiscard]] const misc::vxstring& GetName() const noexcept { return m_name; }

    /// The definition finds objects by the names under which they were added: rename there, too.
    void SetName(misc::vxstring name) { m_name = std::move(name); }

    /// The matrix leads from the object's own coordinates to the machine's.
    [[nodiscard]] const Matrix& GetTransform() const noexcept { return m_transform; }

    /// Puts the object where its parent would put it, and with it all that it carries.
    void SetTransform(const Matrix& placement);

    [[nodiscard]] virtual mkdObjectType GetType() const noexcept = 0;
    virtual void AcceptVisitor(mkdKOConstVisitor& visitor) const = 0;
    virtual void AcceptVisitor(mkdKOVisitor& visitor) = 0;

    /// An independent object of the same class.
    /// @param light leave out what can be seen: meshes, their files and their looks
    [[nodiscard]] virtual misc::vxAutoPointer<mkdKinematicObject> Clone(bool light) const = 0;

protected:
    mkdKinematicObject(misc::vxstring name, Units units) : vxMeasurable(units), m_name(std::move(name)) {}
    mkdKinematicObject(const mkdKinematicObject& other)
        : vxMeasurable(other), m_name(other.m_name), m_transform(other.m_transform), m_isPlain(other.m_isPlain)
    {
    }
    mkdKinematicObject& operator=(const mkdKinematicObject&) = delete;

    /// Takes the place that the parent gives, and prepares the one to hand on.
    virtual void Place(const Matrix& placement) noexcept { m_transform = placement; }

    /// Says that the object now stands exactly where its parent puts it and has nothing to hand on. Place need not be
    /// called then, which counts where most of a machine's objects are placed at each step.
    void SetIsPlain(bool isPlain) noexcept { m_isPlain = isPlain; }
    [[nodiscard]] bool IsPlain() const noexcept { return m_isPlain; }

    /// For kinds that carry others: what they hand on has changed. Place works it out again, at the latest when the
    /// tree has got all its values, and the children follow.
    void PlaceChildren();

    /// Gives a fresh copy its own data where the copy constructor shares it.
    virtual void BecomeIndependent(bool /*light*/) {}

private:
    friend class mkdKinematicTree;

    misc::vxstring m_name;
    Matrix m_transform;
    mkdKinematicTree* m_tree = nullptr; ///< the one that places it
    std::uint32_t m_place = 0;          ///< in that tree's order
    bool m_isPlain = false;
};

/// The parts of an object that are alike in every class that has objects.
template <class Self, mkdObjectType Type, class Base>
class ROVAN_API mkdKind : public Base
{
public:
    using Base::Base;

    [[nodiscard]] mkdObjectType GetType() const noexcept override { return Type; }
    void AcceptVisitor(mkdKOConstVisitor& visitor) const override { visitor.Visit(static_cast<const Self&>(*this)); }
    void AcceptVisitor(mkdKOVisitor& visitor) override { visitor.Visit(static_cast<Self&>(*this)); }

    [[nodiscard]] misc::vxAutoPointer<mkdKinematicObject> Clone(bool light) const override
    {
        const auto copy = misc::MakeAutoPointer<Self>(static_cast<const Self&>(*this));
        static_cast<mkdKind&>(*copy).BecomeIndependent(light);
        return copy;
    }
};

} // namespace rovan
