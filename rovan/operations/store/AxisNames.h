#pragma once

#include <misc/core/vxAutoPointer.h>
#include <misc/core/vxstring.h>

#include <cstddef>
#include <list>
#include <map>
#include <optional>

namespace opCollection
{

/// Which axis each value of a move belongs to.
class AxisNames
{
public:
    using List = std::list<misc::vxAutoPointer<misc::vxstring>>;

    AxisNames() = default;
    /// @throws misc::vxException "Accessing VX_NULL pointer" for an empty pointer
    explicit AxisNames(const List& names);

    [[nodiscard]] const List& GetList() const noexcept { return m_names; }
    [[nodiscard]] std::size_t GetCount() const noexcept { return m_names.size(); }

    /// The first place of the name, or nothing. Nothing is named by an empty text.
    [[nodiscard]] std::optional<std::size_t> Find(const misc::vxstring& name) const;

private:
    List m_names;
    std::map<misc::vxstring, std::size_t> m_indexes; ///< of the first place of each name
};

} // namespace opCollection
