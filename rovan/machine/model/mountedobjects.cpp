/*
 * Picks out, among the direct children of a named object, those that count as mounted. Both
 * overloads share GetChildren and differ in the condition they hand to it. Membership in a
 * magazine is decided by IsInMagazine, which looks in that magazine's name map.
 */
#include <rovan/machine/model/mountedobjects.h>

#include <algorithm>

namespace rovan
{
namespace
{

using Object = MachineTrees::Object;

// Objects further down are not looked at, and the result keeps the order of the children.
template <class Condition>
std::vector<Object> GetChildren(const MachineTrees& machine, const misc::vxstring& name, const Condition& isMounted)
{
    std::vector<Object> children;
    for (const auto& child : machine.GetObjectNode(name)->GetChildren())
        if (isMounted(child->GetValue()))
            children.push_back(child->GetValue());
    return children;
}

bool IsInMagazine(const MachineTrees& machine, const Object& object, const misc::vxstring& magazineName)
{
    const vxNameMap& names = machine.GetNameMap(magazineName);
    const auto entry = names.find(object->GetName());
    // The name alone is not enough: a child that merely has the same name as an object in the
    // magazine doesn't count.
    return entry != names.end() && entry->second.position->GetValue() == object;
}

} // namespace

std::vector<Object> GetMountedObjects(const MachineTrees& machine, const misc::vxstring& name)
{
    const bool isAdapter = machine.GetKinematicObject(name)->GetType() == mkdObjectType::MountAdapter;
    const std::vector<misc::vxstring> magazines = machine.GetMagazineNames();
    const auto isMounted = [&](const Object& object)
    {
        // On an adapter the magazines are not searched at all; elsewhere the first one that holds
        // the object settles it.
        return isAdapter || std::ranges::any_of(magazines,
                                                [&](const misc::vxstring& magazine)
                                                { return IsInMagazine(machine, object, magazine); });
    };
    return GetChildren(machine, name, isMounted);
}

std::vector<Object> GetMountedObjects(const MachineTrees& machine, const misc::vxstring& name,
                                      const misc::vxstring& magazineName)
{
    // An adapter gets no special treatment here, so what stands on it without being in this
    // magazine is left out.
    if (!machine.ContainsObjectInTree(name, {}) || !machine.HasMagazineTree(magazineName))
        return {};
    return GetChildren(
        machine, name, [&](const Object& object) { return IsInMagazine(machine, object, magazineName); });
}

} // namespace rovan
