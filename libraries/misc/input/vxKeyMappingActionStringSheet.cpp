/*
 * Holds pairs of action and keyword and translates both ways. The map is ordered by action, so
 * that direction is a lookup, while FindAction searches the entries for a keyword. The getters
 * raise for what is missing; the IsValid methods answer the same question without raising.
 */
#include <misc/input/vxKeyMappingActionStringSheet.h>

#include <misc/core/vxmiscException.h>

#include <algorithm>

namespace misc
{

vxstring vxKeyMappingActionStringSheet::GetActionString(const vxstring& keyword) const
{
    const vxstring* const action = FindAction(keyword);
    if (action == nullptr)
        throw vxmiscException(codes::UnknownFileKeyword);
    return *action;
}

vxstring vxKeyMappingActionStringSheet::GetFileKeyword(const vxstring& action) const
{
    const auto found = m_keywords.find(action);
    if (found == m_keywords.end())
        throw vxmiscException(codes::ActionWithoutKeyword);
    return found->second;
}

bool vxKeyMappingActionStringSheet::IsValidAction(const vxstring& action) const
{
    return m_keywords.contains(action);
}

bool vxKeyMappingActionStringSheet::IsValidKeyword(const vxstring& keyword) const
{
    return FindAction(keyword) != nullptr;
}

void vxKeyMappingActionStringSheet::AddAction(const std::pair<vxstring, vxstring>& entry)
{
    if (!m_keywords.insert(entry).second)
        throw vxmiscException(codes::ActionHasKeyword);
}

const vxstring* vxKeyMappingActionStringSheet::FindAction(const vxstring& keyword) const
{
    const auto found = std::ranges::find(m_keywords, keyword, &std::pair<const vxstring, vxstring>::second);
    // Points at the key inside the map, so it holds only as long as the entry does; null means
    // that no action has the keyword.
    return found == m_keywords.end() ? nullptr : &found->first;
}

} // namespace misc
