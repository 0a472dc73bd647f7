#pragma once

#include <rovan/errors/vxRovanException.h>

namespace exceptions
{

/// 83: the machine has no such element to read or to set.
class ROVAN_API vxRovanConfigMismatchException final
    : public misc::vxRaisable<vxRovanConfigMismatchException, vxRovanException>
{
public:
    enum op : std::int32_t
    {
        ValueGet,
        ValueSet
    };

    vxRovanConfigMismatchException(const misc::vxstring& elementName, op operation);

    [[nodiscard]] const misc::vxstring& GetElementName() const noexcept { return m_elementName; }
    [[nodiscard]] op GetOperation() const noexcept { return m_operation; }

private:
    misc::vxstring m_elementName;
    op m_operation;
};

} // namespace exceptions
