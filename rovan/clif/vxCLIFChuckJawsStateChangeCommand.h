#pragma once

#include <rovan/clif/CLIFCommandOf.h>
#include <rovan/clif/vxCLIFMoveCommand.h>

#include <misc/core/Given.h>

/// Closes or opens the jaws of a chuck. Either a whole revolving set is named, or single jaws and what they clamp.
class ROVAN_API vxCLIFChuckJawsStateChangeCommand final
    : public rovan::CLIFCommandOf<vxCLIFChuckJawsStateChangeCommand, vxCLIFCommandKind::ChuckJawsStateChange,
                                  vxCLIFMoveCommand>
{
public:
    /// @param clamps false opens the jaws
    /// @param unclampOffset how far they open; 0 opens them as far as they go
    vxCLIFChuckJawsStateChangeCommand(bool clamps, const misc::vxstring& revolvingSetId, std::int32_t unclampOffset,
                                      const misc::vxstring& comment, float feedRate, float time,
                                      const misc::vxstring& id)
        : CLIFCommandOf({}, id, comment, false, feedRate, time, 0.0F, false),
          m_clamps(clamps),
          m_revolvingSetId(revolvingSetId),
          m_unclampOffset(unclampOffset)
    {
    }

    /// @param axisValues where the jaws then stand
    vxCLIFChuckJawsStateChangeCommand(bool clamps, const misc::vxstring& clampTargetId,
                                      const std::vector<misc::vxstring>& jawObjects, const AxisValues& axisValues,
                                      const misc::vxstring& comment, float feedRate, float time,
                                      const misc::vxstring& id)
        : CLIFCommandOf(axisValues, id, comment, false, feedRate, time, 0.0F, false),
          m_clamps(clamps),
          m_clampTargetId(clampTargetId),
          m_jawObjects(jawObjects)
    {
    }

    [[nodiscard]] bool IsNewChuckJawsClampStateClamped() const noexcept { return m_clamps; }
    [[nodiscard]] const misc::vxstring& GetRevolvingSetId() const noexcept { return m_revolvingSetId; }
    [[nodiscard]] std::int32_t GetUnclampOffset() const noexcept { return m_unclampOffset; }
    [[nodiscard]] const misc::vxstring& GetClampTargetID() const noexcept { return m_clampTargetId; }
    [[nodiscard]] const std::vector<misc::vxstring>& GetJawObjects() const noexcept { return m_jawObjects; }

    /// The revolving set and the offset don't count.
    bool operator==(const vxCLIFChuckJawsStateChangeCommand& other) const
    {
        return vxCLIFMoveCommand::operator==(other) && m_clamps == other.m_clamps &&
               m_clampTargetId == other.m_clampTargetId && m_jawObjects == other.m_jawObjects;
    }

private:
    bool m_clamps;
    misc::Kept<misc::vxstring> m_revolvingSetId;
    std::int32_t m_unclampOffset = 0;
    misc::Kept<misc::vxstring> m_clampTargetId;
    misc::Given<std::vector<misc::vxstring>> m_jawObjects;
};
