#pragma once

#include <string_view>
#include <tinyxml.h>

/// How the document of a machine is gone through.
namespace rovan
{

[[nodiscard]] inline bool IsNamed(const TiXmlElement& element, std::string_view name)
{
    return element.ValueStr() == name;
}

/// Calls the function with each section of the document until it answers false. What follows an inner
/// "machine_definition" doesn't count.
/// @param document TiXmlDocument, also a const one; so are the elements
template <class Document, class Function>
void ForEachSection(Document& document, Function function)
{
    auto* element = document.FirstChildElement();
    while (element != nullptr)
    {
        if (IsNamed(*element, "machine_definition"))
        {
            element = element->FirstChildElement();
            continue;
        }
        if (!function(*element))
            return;
        element = element->NextSiblingElement();
    }
}

/// Null when there is none.
[[nodiscard]] inline const TiXmlElement* FindMachineData(const TiXmlDocument& document)
{
    const TiXmlElement* data = nullptr;
    const auto find = [&data](const TiXmlElement& element)
    {
        data = IsNamed(element, "machine_data") ? &element : nullptr;
        return data == nullptr;
    };
    ForEachSection(document, find);
    return data;
}

/// @param postDefinition the section that holds them
template <class Function>
void ForEachPostSettings(const TiXmlElement& postDefinition, Function function)
{
    constexpr char Name[] = "post_settings";
    for (const TiXmlElement* settings = postDefinition.FirstChildElement(Name); settings != nullptr;
         settings = settings->NextSiblingElement(Name))
        function(*settings);
}

} // namespace rovan
