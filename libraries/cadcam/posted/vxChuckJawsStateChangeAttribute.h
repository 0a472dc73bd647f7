#pragma once

#include <cadcam/posted/MoveAttributeOf.h>

#include <misc/core/vxstring.h>

#include <cstdint>
#include <vector>

/// The jaws of a chuck close or open. Either a whole revolving set is named, or single jaws and what they clamp.
class ROVAN_API vxChuckJawsStateChangeAttribute final
    : public opCollection::MoveAttributeOf<vxChuckJawsStateChangeAttribute>
{
public:
    enum ClampState : std::int32_t
    {
        Clamp = 0,
        Unclamp = 1
    };

    /// @param unclampOffset how far the jaws open; 0 opens them as far as they go
    vxChuckJawsStateChangeAttribute(const misc::vxstring& revolvingSetId, ClampState clampState,
                                    std::int32_t unclampOffset)
        : m_clampState(clampState), m_revolvingSetId(revolvingSetId), m_unclampOffset(unclampOffset)
    {
    }

    /// What the jaws clamp is named by SetClampTargetId.
    vxChuckJawsStateChangeAttribute(const std::vector<misc::vxstring>& jawObjects, ClampState clampState)
        : m_clampState(clampState), m_jawObjects(jawObjects)
    {
    }

    [[nodiscard]] ClampState GetClampState() const noexcept { return m_clampState; }
    [[nodiscard]] const misc::vxstring& GetRevolvingSetId() const noexcept { return m_revolvingSetId; }
    [[nodiscard]] std::int32_t GetUnclampOffset() const noexcept { return m_unclampOffset; }
    [[nodiscard]] const misc::vxstring& GetClampTargetId() const noexcept { return m_clampTargetId; }
    void SetClampTargetId(const misc::vxstring& id) { m_clampTargetId = id; }
    [[nodiscard]] const std::vector<misc::vxstring>& GetJawObjects() const noexcept { return m_jawObjects; }

    /// The offset doesn't count.
    bool operator==(const vxChuckJawsStateChangeAttribute& other) const noexcept
    {
        return m_jawObjects == other.m_jawObjects && m_revolvingSetId == other.m_revolvingSetId &&
               m_clampState == other.m_clampState && m_clampTargetId == other.m_clampTargetId;
    }

private:
    ClampState m_clampState;
    misc::vxstring m_revolvingSetId;
    std::int32_t m_unclampOffset = 0;
    misc::vxstring m_clampTargetId;
    std::vector<misc::vxstring> m_jawObjects;
};
