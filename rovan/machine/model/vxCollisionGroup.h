#pragma once

#include <misc/core/vxstring.h>

#include <cstdint>
#include <vector>

namespace rovan
{

/// One side of a collision pair: objects of the machine that are checked against those of the other side.
class ROVAN_API vxCollisionGroup
{
public:
    enum Type : std::int32_t
    {
        ObjectNames = 1
    };

    [[nodiscard]] Type GetType() const noexcept { return m_type; }

    /// The names have the order in which they were added. A name may occur more than once.
    [[nodiscard]] const std::vector<misc::vxstring>& GetNames() const noexcept { return m_names; }

    void AddName(const misc::vxstring& name) { m_names.push_back(name); }
    [[nodiscard]] bool Contains(const misc::vxstring& name) const;
    void RenameName(const misc::vxstring& oldName, const misc::vxstring& newName);

    /// Removes it wherever it occurs.
    void RemoveName(const misc::vxstring& name);

    bool operator==(const vxCollisionGroup&) const = default;

private:
    std::vector<misc::vxstring> m_names;
    Type m_type = ObjectNames;
};

} // namespace rovan
