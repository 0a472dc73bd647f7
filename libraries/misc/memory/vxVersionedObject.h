#pragma once

#include <platform/export.h>

#include <cstdint>

namespace misc
{

/// Counts the changes of its content, so that whoever has worked with it can tell whether his result still holds.
class ROVAN_API vxVersionedObject
{
public:
    virtual ~vxVersionedObject() = default;

    /// 0 for a new object.
    [[nodiscard]] std::uint32_t GetVersion() const noexcept { return m_version; }

    /// Whoever changes the content calls this, from inside the class or outside.
    void IncreaseVersion() noexcept { ++m_version; }

private:
    std::uint32_t m_version = 0;
};

} // namespace misc
