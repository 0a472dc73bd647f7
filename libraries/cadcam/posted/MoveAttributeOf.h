#pragma once

#include <cadcam/posted/vxExtendedMoveAttribute.h>
#include <cadcam/posted/vxExtendedMoveAttributeVisitor.h>

#include <typeinfo>

/// What every kind of attribute does alike: `class vxThreadAttribute final : public
/// MoveAttributeOf<vxThreadAttribute>`. The kind brings its operator==.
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
