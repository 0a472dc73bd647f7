/*
 * Keeps the axis names in their order, beside a map that finds a name's position without walking
 * the list.
 */
#include <rovan/operations/store/AxisNames.h>

namespace opCollection
{

AxisNames::AxisNames(const List& names) : m_names(names)
{
    // An existing entry stays as it is: X, Y, X gives X at 0 and Y at 1.
    for (std::size_t index = 0; const misc::vxAutoPointer<misc::vxstring>& name : names)
        m_indexes.emplace(*name, index++);
}

std::optional<std::size_t> AxisNames::Find(const misc::vxstring& name) const
{
    const auto entry = m_indexes.find(name);
    if (entry == m_indexes.end() || name.empty())
        return std::nullopt;
    return entry->second;
}

} // namespace opCollection
