#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace platform
{

using SettingsValue = std::variant<std::vector<std::uint8_t>, std::uint32_t, std::u16string>;

/// A branch of the user's settings: named values, and further sections.
///
/// Names are found in any case, but keep the one in which they were first written; values and sections keep the order
/// in which they came. A path leads from this section downwards, with backslashes between the names.
class SettingsSection
{
public:
    struct Value
    {
        std::u16string name;
        SettingsValue content;
        bool operator==(const Value&) const = default;
    };

    explicit SettingsSection(std::u16string_view name = {}) : m_name(name) {}
    bool operator==(const SettingsSection& other) const;

    [[nodiscard]] const std::u16string& GetName() const noexcept { return m_name; }
    [[nodiscard]] const std::vector<Value>& GetValues() const noexcept { return m_values; }
    [[nodiscard]] const std::vector<SettingsSection>& GetSections() const noexcept { return m_sections; }

    /// Null when it is missing. The empty path leads to this section itself.
    [[nodiscard]] const SettingsSection* FindSection(std::u16string_view path) const;
    [[nodiscard]] const SettingsValue* FindValue(std::u16string_view name) const;

    /// Creates what is missing of the path.
    /// @throws std::system_error filename_too_long for a path of more than 512 names
    SettingsSection& OpenSection(std::u16string_view path);
    void SetValue(std::u16string_view name, SettingsValue content);

    /// @throws std::system_error no_such_file_or_directory, or directory_not_empty for a section that holds others
    void DeleteSection(std::u16string_view path);
    /// @throws std::system_error no_such_file_or_directory
    void DeleteValue(std::u16string_view name);

private:
    std::u16string m_name;
    std::vector<Value> m_values;
    std::vector<SettingsSection> m_sections;
};

} // namespace platform
