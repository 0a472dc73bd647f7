/*
 * Keeps two maps from action to binding, the current one and the defaults, and fills them from
 * other maps or from key-map files. A file goes through vxKeyMappingParser into a map of its own,
 * which is then merged. The search for an action uses the current map alone.
 */
#include <misc/input/vxKeyMappingService.h>

#include <misc/core/vxmiscException.h>
#include <misc/input/vxKeyMappingParser.h>

#include <algorithm>

namespace misc
{
namespace
{

void Merge(const BindingMap& source, BindingMap& target)
{
    for (const auto& [action, binding] : source)
        target[action] = binding;
}

} // namespace

vxKeyMappingService::vxKeyMappingService(const vxAutoPointer<vxKeyMappingActionStringSheet>& sheet) : m_sheet(sheet) {}

void vxKeyMappingService::AddBinding(BindingMap& target, const std::pair<vxstring, vxActionKeyBinding>& entry) const
{
    if (!m_sheet->IsValidAction(entry.first))
        throw vxmiscException(codes::ActionNotInSheet);
    // insert leaves an existing binding alone, unlike Merge, which overwrites it.
    target.insert(entry);
}

void vxKeyMappingService::MergeIntoCurrent(const BindingMap& source)
{
    Merge(source, m_current);
}

void vxKeyMappingService::MergeIntoDefault(const BindingMap& source)
{
    Merge(source, m_default);
}

bool vxKeyMappingService::LoadCurrentBindings(const vxstring& file)
{
    if (!Load(file, m_current))
        return false;
    // Set even when the file held no binding, so that defaults loaded later don't fill the map
    // that it left empty.
    m_isCurrentLoaded = true;
    return true;
}

bool vxKeyMappingService::LoadDefaultBindings(const vxstring& file)
{
    if (!Load(file, m_default))
        return false;
    // The defaults are copied, so later changes to them don't reach the current bindings.
    if (!m_isCurrentLoaded && m_current.empty())
        m_current = m_default;
    return true;
}

bool vxKeyMappingService::Load(const vxstring& file, BindingMap& target) const
{
    try
    {
        const std::optional<BindingMap> bindings = vxKeyMappingParser(file, m_sheet).Read();
        // Reached only after the whole file was read, so a line that raises leaves the target
        // unchanged.
        if (bindings)
            Merge(*bindings, target);
        return bindings.has_value();
    }
    catch (const vxException&)
    {
        return false;
    }
}

void vxKeyMappingService::SaveCurrentBindings(const vxstring& file) const
{
    vxKeyMappingParser(file, m_sheet).Write(m_current);
}

// Modifiers have to match exactly: a binding "UpArrw,C" has 2 and isn't found for the arrow with
// Shift and Control, which is 3.
vxstring vxKeyMappingService::GetAction(const vxActionKeyBinding& binding) const
{
    // Modifiers alone trigger nothing, though an action whose key has no name may be left with them.
    const auto bound = binding.GetKey().IsValid()
                           ? std::ranges::find(m_current, binding, &BindingMap::value_type::second)
                           : m_current.end();
    return bound == m_current.end() ? vxKeyMappingActionStringSheet::UnknownAction : bound->first;
}

} // namespace misc
