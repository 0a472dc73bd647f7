/*
 * Finds message texts in a Windows resource library by number and section. Loading reads the
 * library's message map into m_texts, which ties each number and section to a string in the
 * library it came from; the text itself is fetched only when GetMessage asks for it, in the
 * language noted at construction. Both forms of GetMessage go through Find, which needs a loaded
 * library, and then Read.
 */
#include <misc/messages/vxResourceDll.h>

#include <misc/core/numbertext.h>
#include <misc/core/vxmiscException.h>
#include <misc/messages/messagemap.h>

#include <system_error>

namespace misc
{
namespace
{

/// What a damaged library raises becomes the error that callers know.
template <class Look>
auto LookInto(const platform::ResourceModule& library, Look look)
{
    try
    {
        return look(library);
    }
    catch (const std::system_error&)
    {
        throw vxmiscException(codes::CantLoadResource);
    }
}

std::string_view GetMessageMap(const platform::ResourceModule& library)
{
    static constexpr std::uint16_t Name = 12;
    const auto map = LookInto(library, [](const auto& module) { return module.Find(u"VXMSGMAP", Name); });
    if (!map)
        throw vxmiscException(codes::ResourceNotFound);
    return *map;
}

} // namespace

vxResourceDll::vxResourceDll() : m_language(platform::GetLanguageIdentifier()) {}

void vxResourceDll::LoadResourceFile(const vxstring& fileName)
{
    m_library.SetFileName(fileName);
    const auto& library = m_library.GetModule();
    // Reads the whole map before m_texts changes, so a map that can't be read leaves the earlier
    // messages in place.
    const std::vector<MessageMapEntry> entries = ReadMessageMap(GetMessageMap(*library));

    std::map<Key, Text> texts;
    // When the map lists a number and section twice, the first entry wins, since try_emplace keeps
    // what is there.
    for (const MessageMapEntry& entry : entries)
        texts.try_emplace({entry.number, entry.section}, library, entry.string);
    if (m_texts.empty() && !entries.empty())
        m_defaultSection = entries.front().section;
    // Moves over only the keys that the new map lacks: with messages 5 and 7 from before and 7 and
    // 9 now, 5 stays with the old library while 7 and 9 come from the new one.
    texts.merge(m_texts);
    m_texts = std::move(texts);
}

vxstring vxResourceDll::GetMessage(std::uint32_t number, const vxstring& section) const
{
    if (const Text* const text = Find(number, section))
        return Read(*text);
    throw vxException(0,
                      u"The message ID " + ToString(number) + u" from section " + section +
                          u" was not found in the resource dll!");
}

vxstring vxResourceDll::GetMessage(std::uint32_t number) const
{
    if (const Text* const text = Find(number, m_defaultSection))
        return Read(*text);
    throw vxException(0, u"The requested message (No. " + ToString(number) + u") doesn't exist!");
}

const vxResourceDll::Text* vxResourceDll::Find(std::uint32_t number, const vxstring& section) const
{
    if (!IsLoaded())
        throw vxmiscException(codes::NoResourceLibrary);
    const auto text = m_texts.find({number, section});
    return text != m_texts.end() ? &text->second : nullptr;
}

vxstring vxResourceDll::Read(const Text& text) const
{
    const auto found =
        LookInto(*text.library, [&](const auto& module) { return module.FindString(text.string, m_language); });
    if (!found)
        throw vxException(0, u"The message ID " + ToString(text.string) + u" was not found in the resource dll!");
    return *found;
}

} // namespace misc
