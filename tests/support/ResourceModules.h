#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <variant>
#include <vector>

namespace tests
{

/// Texts stand before numbers, as modules order them.
using ResourceKey = std::variant<std::u16string, std::uint16_t>;

struct Resource
{
    ResourceKey type;
    ResourceKey name;
    std::uint16_t language;
    std::string content;
};

/// The string tables with these texts by their identifiers.
[[nodiscard]] std::vector<Resource> MakeStringTables(std::uint16_t language,
                                                     const std::map<std::uint32_t, std::u16string>& texts);

/// The bytes of a 64-bit DLL that holds nothing but resources.
[[nodiscard]] std::string MakeResourceModule(const std::vector<Resource>& resources);

/// A library of messages. The map has lines such as "#1200#ErrorMessages#5206#".
[[nodiscard]] std::string MakeMessageLibrary(std::string map, std::uint16_t language,
                                             const std::map<std::uint32_t, std::u16string>& texts);

} // namespace tests
