#pragma once

#include <misc/core/vxAutoPointer.h>

namespace opCollection
{

class MoveTimes;

/// What the handles of a loaded programme share with it. It outlives the programme, so they notice when that goes.
class LoadedProgramme
{
public:
    /// @param times may be null
    explicit LoadedProgramme(const MoveTimes* times) noexcept : m_times(times) {}

    [[nodiscard]] bool IsLoaded() const noexcept { return m_isLoaded; }
    void Unload() noexcept { m_isLoaded = false; }

    /// Null when nobody knows them.
    [[nodiscard]] const MoveTimes* GetTimes() const noexcept { return m_isLoaded ? m_times : nullptr; }

private:
    const MoveTimes* m_times;
    bool m_isLoaded = true;
};

using ProgrammeLink = misc::vxAutoPointer<const LoadedProgramme>;

/// For handles that show something of the programme: without it there is nothing to show.
/// @throws misc::vxException "Accessing VX_NULL pointer"
inline void CheckLoaded(const ProgrammeLink& programme)
{
    if (!programme->IsLoaded())
        misc::ThrowNullAccess();
}

} // namespace opCollection
