#pragma once

#include <rovan/clif/CLIFCommandOf.h>

#include <misc/core/Kept.h>
#include <misc/core/vxstring.h>

/// The machine waits.
class ROVAN_API vxCLIFDwellCommand final : public rovan::CLIFCommandOf<vxCLIFDwellCommand, vxCLIFCommandKind::Dwell>
{
public:
    /// @param isToolChange whether it waits for the tool changer
    vxCLIFDwellCommand(const float& dwellTime, const misc::vxstring& moveComment, bool isToolChange)
        : m_dwellTime(dwellTime), m_moveComment(moveComment), m_isToolChange(isToolChange)
    {
    }

    [[nodiscard]] const float& GetDwellTime() const noexcept { return m_dwellTime; }
    [[nodiscard]] const misc::vxstring& GetMoveComment() const noexcept { return m_moveComment; }
    [[nodiscard]] bool IsToolChange() const noexcept { return m_isToolChange; }

    bool operator==(const vxCLIFDwellCommand& other) const noexcept
    {
        return m_dwellTime == other.m_dwellTime && m_moveComment == other.m_moveComment &&
               m_isToolChange == other.m_isToolChange;
    }

private:
    float m_dwellTime;
    misc::Kept<misc::vxstring> m_moveComment;
    bool m_isToolChange;
};
