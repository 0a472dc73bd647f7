#pragma once

#include <misc/messages/vxLibraryHandle.h>
#include <misc/messages/vxResourceIntf.h>

#include <map>
#include <utility>

namespace misc
{

/// Messages from a resource library: a Windows DLL whose string tables hold the texts, and whose resource "VXMSGMAP"
/// tells which string belongs to which message.
///
/// The texts come in the language that the user wanted when the object was made, or in one that the library has.
class ROVAN_API vxResourceDll final : public vxResourceIntf
{
public:
    vxResourceDll();

    /// Takes the place of the library that was there. Messages that only the old one has keep their texts.
    ///
    /// When the new library turns out to be none of messages, it stays loaded, and the messages are those from before.
    /// @throws vxException CantLoadFile when the file can't be read or is no library
    /// @throws vxmiscException CantLoadResource, ResourceNotFound, InvalidMessageMap or NoNumberInText for a map that
    /// is missing or damaged
    void LoadResourceFile(const vxstring& fileName);

    /// Empty before the first load.
    [[nodiscard]] const vxstring& GetFileName() const noexcept { return m_library.GetFileName(); }

    /// @throws vxException when the library has no such message
    /// @throws vxmiscException NoResourceLibrary when none is loaded, CantLoadResource when it is damaged
    [[nodiscard]] vxstring GetMessage(std::uint32_t number, const vxstring& section) const override;

    /// The default section is the first that was ever loaded.
    [[nodiscard]] vxstring GetMessage(std::uint32_t number) const override;
    [[nodiscard]] bool IsLoaded() const noexcept override { return !m_library.GetModule().IsNull(); }

private:
    using Key = std::pair<std::uint32_t, vxstring>;

    /// The same number is another text in another library.
    struct Text
    {
        vxAutoPointer<const platform::ResourceModule> library;
        std::uint32_t string;
    };

    [[nodiscard]] const Text* Find(std::uint32_t number, const vxstring& section) const;
    [[nodiscard]] vxstring Read(const Text& text) const;

    platform::LanguageIdentifier m_language;
    vxLibraryHandle m_library;
    std::map<Key, Text> m_texts;
    vxstring m_defaultSection;
};

} // namespace misc
