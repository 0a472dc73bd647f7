#pragma once

#include <misc/core/vxAutoPointer.h>

#include <list>

class vxExtendedMoveAttributeVisitor;

/// Something that happens with a move besides its motion, such as jaws that open. Attributes are shared between the
/// moves that carry them, so nobody changes one that a move has.
///
/// To tell the kinds apart, let a vxExtendedMoveAttributeVisitor in.
class ROVAN_API vxExtendedMoveAttribute
{
public:
    virtual ~vxExtendedMoveAttribute() = default;

    virtual void AcceptVisitor(vxExtendedMoveAttributeVisitor& visitor) const = 0;

    /// Whether both are of one kind and equal in what that kind compares.
    friend bool operator==(const vxExtendedMoveAttribute& left, const vxExtendedMoveAttribute& right)
    {
        return left.IsEqualTo(right);
    }

protected:
    vxExtendedMoveAttribute() = default;
    vxExtendedMoveAttribute(const vxExtendedMoveAttribute&) = default;
    vxExtendedMoveAttribute& operator=(const vxExtendedMoveAttribute&) = default;

private:
    [[nodiscard]] virtual bool IsEqualTo(const vxExtendedMoveAttribute& other) const = 0;
};

namespace opCollection
{

/// What one move carries, in its order.
using MoveAttributes = std::list<misc::vxAutoPointer<vxExtendedMoveAttribute>>;

} // namespace opCollection
