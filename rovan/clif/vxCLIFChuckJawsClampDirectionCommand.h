#pragma once

#include <rovan/clif/CLIFCommandOf.h>

#include <misc/core/Kept.h>
#include <misc/core/vxstring.h>

/// Tells which way the jaws of a chuck go to clamp.
class ROVAN_API vxCLIFChuckJawsClampDirectionCommand final
    : public rovan::CLIFCommandOf<vxCLIFChuckJawsClampDirectionCommand, vxCLIFCommandKind::ChuckJawsClampDirection>
{
public:
    enum class ClampDirection : std::uint32_t
    {
        Outwards = 0, ///< towards the greatest values of the jaws' axes
        Inwards = 1   ///< towards the smallest; also where nothing is said
    };

    vxCLIFChuckJawsClampDirectionCommand(const misc::vxstring& revolvingSetId, ClampDirection clampDirection)
        : m_revolvingSetId(revolvingSetId), m_clampDirection(clampDirection)
    {
    }

    [[nodiscard]] const misc::vxstring& GetRevolvingSetId() const noexcept { return m_revolvingSetId; }
    [[nodiscard]] ClampDirection GetClampDirection() const noexcept { return m_clampDirection; }

    bool operator==(const vxCLIFChuckJawsClampDirectionCommand& other) const noexcept
    {
        return m_revolvingSetId == other.m_revolvingSetId && m_clampDirection == other.m_clampDirection;
    }

private:
    misc::Kept<misc::vxstring> m_revolvingSetId;
    ClampDirection m_clampDirection;
};
