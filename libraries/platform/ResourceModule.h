#pragma once

#include <platform/export.h>
#include <platform/language.h>

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

namespace platform
{

/// Names a resource or its type: a number, or a text without regard to case.
using ResourceName = std::variant<std::uint16_t, std::u16string_view>;

/// The resources of a Windows module (a DLL that holds texts, say), read as data: nothing of the module ever runs.
///
/// The file may come from anywhere. What is damaged throws std::system_error with ENOEXEC: here, or in the look-up that
/// comes across it.
class ROVAN_API ResourceModule
{
public:
    /// @throws std::system_error also when the file can't be read
    [[nodiscard]] static ResourceModule Load(std::u16string_view path);

    /// Takes the bytes of a module.
    explicit ResourceModule(std::string content);

    /// The resource in that language; else in that language as another country writes it; else the neutral one, else
    /// the English one, else the first that there is, so that a library in one language serves every user. Nothing when
    /// the module lacks the resource.
    /// The bytes belong to this object.
    [[nodiscard]] std::optional<std::string_view> Find(const ResourceName& type, const ResourceName& name,
                                                       LanguageIdentifier language = NeutralLanguage) const;

    /// An entry of the string tables, with the same choice of language; empty when only its neighbours have a text.
    [[nodiscard]] std::optional<std::u16string> FindString(std::uint32_t identifier,
                                                           LanguageIdentifier language = NeutralLanguage) const;

private:
    [[nodiscard]] std::string_view GetMemory(std::uint32_t address) const;

    std::string m_content;
    std::string_view::size_type m_sections = 0; ///< where the headers of the sections begin
    std::uint16_t m_sectionCount = 0;
    std::uint32_t m_resources = 0; ///< the address of the resources in the loaded module; 0 when it has none
};

} // namespace platform
