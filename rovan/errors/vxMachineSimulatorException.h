#pragma once

#include <rovan/errors/vxRovanException.h>

namespace rovan
{

/// An error of the machine that is simulated.
class ROVAN_API vxMachineSimulatorException final
    : public misc::vxRaisable<vxMachineSimulatorException, exceptions::vxRovanException>
{
public:
    /// Codes of errors.
    enum Cause : std::uint32_t
    {
        NoSuchElement = 10,
        NoElementOfClass = 11,
        XmlUtilities = 12,
        XmlParser = 13,
        DuplicateId = 48
    };

    /// The detail, unless it is empty, follows in brackets.
    explicit vxMachineSimulatorException(Cause cause, const misc::vxstring& detail = {});
};

} // namespace rovan
