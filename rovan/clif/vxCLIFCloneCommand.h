#pragma once

#include <rovan/clif/CLIFCommandOf.h>

#include <misc/core/Kept.h>
#include <misc/core/vxstring.h>

/// Puts a copy of an object of the machine at another place.
class ROVAN_API vxCLIFCloneCommand final : public rovan::CLIFCommandOf<vxCLIFCloneCommand, vxCLIFCommandKind::Clone>
{
public:
    vxCLIFCloneCommand(const misc::vxstring& sourceObject, const misc::vxstring& destinationObject)
        : m_sourceObject(sourceObject), m_destinationObject(destinationObject)
    {
    }

    [[nodiscard]] const misc::vxstring& GetSourceObject() const noexcept { return m_sourceObject; }
    [[nodiscard]] const misc::vxstring& GetDestinationObject() const noexcept { return m_destinationObject; }

    bool operator==(const vxCLIFCloneCommand& other) const noexcept
    {
        return m_sourceObject == other.m_sourceObject && m_destinationObject == other.m_destinationObject;
    }

private:
    misc::Kept<misc::vxstring> m_sourceObject;
    misc::Kept<misc::vxstring> m_destinationObject;
};
