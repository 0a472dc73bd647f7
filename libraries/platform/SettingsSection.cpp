/*
 * Keeps a tree of settings in nested vectors, where each section owns its values and its inner
 * sections. A path is cut into names first, and each name is then sought one level further down by
 * a linear search. Finding gives null for what is missing, opening and setting create it, and
 * deleting throws. Pointers and references into the tree hold only until a vector on their way
 * changes.
 */
#include <platform/SettingsSection.h>

#include <platform/systemerror.h>
#include <platform/text.h>

#include <algorithm>

namespace platform
{
namespace
{

constexpr std::size_t LongestPath = 512;

/// The entry of that name, or the end.
template <class Entries, class Name>
auto FindNamed(Entries& entries, Name member, std::u16string_view name)
{
    const auto isWanted = [name](std::u16string_view other) { return EqualsIgnoringCase(other, name); };
    return std::ranges::find_if(entries, isWanted, member);
}

/// Several backslashes count as one.
std::vector<std::u16string_view> SplitPath(std::u16string_view path)
{
    std::vector<std::u16string_view> names;
    while (!path.empty())
    {
        const std::size_t length = std::min(path.find(u'\\'), path.size());
        if (length > 0)
            names.push_back(path.substr(0, length));
        // Takes away the name and the backslash behind it. The last name may have none: for "ab"
        // the length is 2, and min(3, 2) keeps the view within its bounds.
        path.remove_prefix(std::min(length + 1, path.size()));
    }
    return names;
}

} // namespace

bool SettingsSection::operator==(const SettingsSection& other) const = default;

const SettingsSection* SettingsSection::FindSection(std::u16string_view path) const
{
    const SettingsSection* section = this;
    for (const std::u16string_view name : SplitPath(path))
    {
        const auto inner = FindNamed(section->m_sections, &SettingsSection::m_name, name);
        if (inner == section->m_sections.end())
            return nullptr;
        section = &*inner;
    }
    return section;
}

const SettingsValue* SettingsSection::FindValue(std::u16string_view name) const
{
    const auto value = FindNamed(m_values, &Value::name, name);
    return value == m_values.end() ? nullptr : &value->content;
}

SettingsSection& SettingsSection::OpenSection(std::u16string_view path)
{
    const auto names = SplitPath(path);
    // Checked before the loop creates anything, so a refused path leaves the tree as it was.
    if (names.size() > LongestPath)
        ThrowError(ENAMETOOLONG, "settings");
    SettingsSection* section = this;
    for (const std::u16string_view name : names)
    {
        auto& sections = section->m_sections;
        const auto inner = FindNamed(sections, &SettingsSection::m_name, name);
        // Appending may move the siblings, which ends earlier references to them.
        section = inner == sections.end() ? &sections.emplace_back(name) : &*inner;
    }
    return *section;
}

void SettingsSection::SetValue(std::u16string_view name, SettingsValue content)
{
    const auto value = FindNamed(m_values, &Value::name, name);
    if (value == m_values.end())
        m_values.push_back({std::u16string(name), std::move(content)});
    else
        value->content = std::move(content);
}

void SettingsSection::DeleteSection(std::u16string_view path)
{
    const auto names = SplitPath(path);
    // Must come before OpenSection, which would create the missing parents.
    if (names.empty() || FindSection(path) == nullptr)
        ThrowError(ENOENT, "settings");
    const std::size_t parentLength = static_cast<std::size_t>(names.back().data() - path.data());
    auto& siblings = OpenSection(path.substr(0, parentLength)).m_sections;
    const auto section = FindNamed(siblings, &SettingsSection::m_name, names.back());
    if (!section->m_sections.empty())
        ThrowError(ENOTEMPTY, "settings");
    siblings.erase(section);
}

void SettingsSection::DeleteValue(std::u16string_view name)
{
    const auto value = FindNamed(m_values, &Value::name, name);
    if (value == m_values.end())
        ThrowError(ENOENT, "settings");
    m_values.erase(value);
}

} // namespace platform
