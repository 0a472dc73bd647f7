#pragma once

#include <cadcam/posted/MoveAttributeOf.h>

/// Marks a move for the host itself.
class ROVAN_API vxCustomerMoveAttribute final : public opCollection::MoveAttributeOf<vxCustomerMoveAttribute>
{
public:
    bool operator==(const vxCustomerMoveAttribute&) const noexcept { return true; }
};
