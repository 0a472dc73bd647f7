#include <rovan/machine/model/vxCollisionGroup.h>

#include <algorithm>

namespace rovan
{

bool vxCollisionGroup::Contains(const misc::vxstring& name) const
{
    return std::ranges::find(m_names, name) != m_names.end();
}

void vxCollisionGroup::RenameName(const misc::vxstring& oldName, const misc::vxstring& newName)
{
    const misc::vxstring from = oldName; // either may be an entry of the list
    const misc::vxstring to = newName;
    std::ranges::replace(m_names, from, to);
}

void vxCollisionGroup::RemoveName(const misc::vxstring& name)
{
    std::erase(m_names, misc::vxstring(name)); // a copy, since it may be an entry of the list
}

} // namespace rovan
