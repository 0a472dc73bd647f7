#pragma once

#include <platform/export.h>

class vxAdditionalInfoAttribute;
class vxArcAttribute;
class vxChuckJawsStateChangeAttribute;
class vxCustomerMoveAttribute;
class vxExtendedMoveAttribute;
class vxKeepPartsAttribute;
class vxShortestPathRotationAttribute;
class vxThreadAttribute;

/// Is told by an attribute what it is.
class ROVAN_API vxExtendedMoveAttributeVisitor
{
public:
    virtual ~vxExtendedMoveAttributeVisitor() = default;

    virtual void Visit(const vxShortestPathRotationAttribute& attribute) = 0;
    virtual void Visit(const vxCustomerMoveAttribute& attribute) = 0;
    virtual void Visit(const vxChuckJawsStateChangeAttribute& attribute) = 0;
    virtual void Visit(const vxArcAttribute& attribute) = 0;
    virtual void Visit(const vxThreadAttribute& attribute) = 0;
    virtual void Visit(const vxAdditionalInfoAttribute& attribute) = 0;
    virtual void Visit(const vxKeepPartsAttribute& attribute) = 0;

    /// Only for an attribute that doesn't tell its kind; there is none here.
    /// @throws misc::vxException "Cannot visit abstract class"
    virtual void Visit(const vxExtendedMoveAttribute& attribute);
};
