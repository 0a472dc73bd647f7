#pragma once

#include <cadcam/posted/vxExtendedMoveAttribute.h>
#include <cadcam/posted/vxExtendedMoveAttributeVisitor.h>

#include <typeinfo>

namespace opCollection
{

/// What every kind of attribute does alike. A kind derives from this with itself as argument, and brings its
/// operator==.
template <class Kind>
class ROVAN_API MoveAttributeOf : public vxExtendedMoveAttribute
{
public:
    void AcceptVisitor(vxExtendedMoveAttributeVisitor& visitor) const final { visitor.Visit(GetKind()); }

private:
    [[nodiscard]] bool IsEqualTo(const vxExtendedMoveAttribute& other) const final
    {
        return typeid(other) == typeid(Kind) && GetKind() == static_cast<const Kind&>(other);
    }
    [[nodiscard]] const Kind& GetKind() const noexcept { return static_cast<const Kind&>(*this); }
};

} // namespace opCollection
