#pragma once

#include <mmedia/objects/vx3dGraphicObject.h>

#include <vector>

namespace mmedia
{

/// Objects that are drawn together, one after the other, with the appearance of the group.
class vx3dGroupGraphic final : public vx3dGraphicObject
{
public:
    using Children = std::vector<misc::vxAutoPointer<vx3dGraphicObject>>;

    explicit vx3dGroupGraphic(Children children) : m_children(std::move(children)) {}

    void AcceptVisitor(vx3dGraphicObjectVisitor& visitor) override { visitor.Visit(*this); }

    [[nodiscard]] const Children& GetChildren() const noexcept { return m_children; }

    /// The box around all children. Their own places don't count: a group is drawn in one place.
    [[nodiscard]] Box GetBoundingBox() const override
    {
        Box box;
        for (const auto& child : m_children)
            box.Extend(child->GetBoundingBox());
        return box;
    }

private:
    Children m_children;
};

} // namespace mmedia
