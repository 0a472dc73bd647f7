#include <platform/ResourceModule.h>

#include <platform/file.h>
#include <platform/systemerror.h>
#include <platform/text.h>

namespace platform
{
namespace
{

[[noreturn]] void ThrowDamaged()
{
    ThrowError(ENOEXEC, "resource module");
}

/// Every access to the file goes through here: no offset or count of its own leads out of it.
std::string_view Slice(std::string_view bytes, std::uint64_t offset, std::uint64_t size)
{
    if (offset > bytes.size() || size > bytes.size() - offset)
        ThrowDamaged();
    return bytes.substr(offset, size);
}

template <class T>
T Read(std::string_view bytes, std::uint64_t offset)
{
    T value;
    Slice(bytes, offset, sizeof value).copy(reinterpret_cast<char*>(&value), sizeof value);
    return value;
}

/// A text behind its 16-bit length, as names of resources and string tables have it.
std::string_view GetCountedText(std::string_view bytes, std::uint64_t offset)
{
    return Slice(bytes, offset + 2, 2 * std::uint64_t{Read<std::uint16_t>(bytes, offset)});
}

std::u16string ToText(std::string_view utf16)
{
    std::u16string text(utf16.size() / 2, u'\0');
    utf16.copy(reinterpret_cast<char*>(text.data()), utf16.size());
    return text;
}

/// One table of the tree of resources: types lead to names, names to languages, languages to the data.
///
/// The look-up takes these three steps and no more, so tables that lead back to each other do no harm.
class Directory
{
public:
    Directory(std::string_view tree, std::uint32_t offset) : m_tree(tree)
    {
        const std::uint64_t count =
            std::uint64_t{Read<std::uint16_t>(tree, offset + 12ULL)} + Read<std::uint16_t>(tree, offset + 14ULL);
        m_entries = Slice(tree, offset + 16ULL, count * EntrySize);
    }

    /// What the entry leads to.
    [[nodiscard]] std::optional<std::uint32_t> Find(const ResourceName& name) const
    {
        for (std::size_t entry = 0; entry < m_entries.size(); entry += EntrySize)
            if (IsNamed(Read<std::uint32_t>(m_entries, entry), name))
                return Read<std::uint32_t>(m_entries, entry + 4);
        return std::nullopt;
    }

    [[nodiscard]] std::optional<Directory> FindDirectory(const ResourceName& name) const
    {
        const std::optional<std::uint32_t> target = Find(name);
        if (!target)
            return std::nullopt;
        if ((*target & HighBit) == 0)
            ThrowDamaged();
        return Directory(m_tree, *target & ~HighBit);
    }

    /// What the entry of that language leads to, or the next best.
    [[nodiscard]] std::optional<std::uint32_t> FindLanguage(LanguageIdentifier language) const
    {
        struct Choice
        {
            std::uint32_t mask;
            LanguageIdentifier language;
        };
        constexpr std::uint32_t Whole = 0xFFFF'FFFF;
        constexpr std::uint32_t WithoutCountry = 0x3FF;
        constexpr std::uint32_t Nothing = 0;

        for (const Choice& choice : {Choice{Whole, language},
                                     Choice{WithoutCountry, language},
                                     Choice{WithoutCountry, NeutralLanguage},
                                     Choice{WithoutCountry, AmericanEnglish},
                                     Choice{Nothing, NeutralLanguage}})
            for (std::size_t entry = 0; entry < m_entries.size(); entry += EntrySize)
                if (((Read<std::uint32_t>(m_entries, entry) ^ choice.language) & choice.mask) == 0)
                    return Read<std::uint32_t>(m_entries, entry + 4);
        return std::nullopt;
    }

private:
    static constexpr std::size_t EntrySize = 8;
    static constexpr std::uint32_t HighBit = 0x8000'0000; ///< marks a text among names, a directory among targets

    [[nodiscard]] bool IsNamed(std::uint32_t stored, const ResourceName& name) const
    {
        if (const auto* const number = std::get_if<std::uint16_t>(&name))
            return stored == *number;
        if ((stored & HighBit) == 0)
            return false;
        const std::u16string_view text = std::get<std::u16string_view>(name);
        const std::string_view storedText = GetCountedText(m_tree, stored & ~HighBit);
        return storedText.size() == 2 * text.size() && EqualsIgnoringCase(ToText(storedText), text);
    }

    std::string_view m_tree;
    std::string_view m_entries;
};

} // namespace

ResourceModule ResourceModule::Load(std::u16string_view path)
{
    constexpr std::uint64_t LargestModule = 0xFFFF'FFFF;

    File file(path, File::Access::Read);
    std::string content(2, '\0');
    if (file.Read(content.data(), content.size()) < content.size() || content != "MZ" || file.GetSize() > LargestModule)
        ThrowDamaged(); // before a large file of another kind is read for nothing
    content.resize(file.GetSize());
    content.resize(2 + file.Read(content.data() + 2, content.size() - 2));
    return ResourceModule(std::move(content));
}

ResourceModule::ResourceModule(std::string content) : m_content(std::move(content))
{
    constexpr std::uint64_t FileHeaderSize = 24;
    constexpr std::uint16_t Format64 = 0x20B;
    constexpr std::uint32_t ResourceDirectory = 2;

    const std::uint64_t header = Read<std::uint32_t>(m_content, 0x3C);
    if (!m_content.starts_with("MZ") || Slice(m_content, header, 4) != std::string_view("PE\0\0", 4))
        ThrowDamaged();
    const std::string_view options =
        Slice(m_content, header + FileHeaderSize, Read<std::uint16_t>(m_content, header + 20));
    m_sections = header + FileHeaderSize + options.size();
    m_sectionCount = Read<std::uint16_t>(m_content, header + 6);

    const std::uint64_t directories = Read<std::uint16_t>(options, 0) == Format64 ? 112 : 96;
    if (Read<std::uint32_t>(options, directories - 4) > ResourceDirectory)
        m_resources = Read<std::uint32_t>(options, directories + 8ULL * ResourceDirectory);
}

/// From an address of the loaded module to the end of the section that holds it.
std::string_view ResourceModule::GetMemory(std::uint32_t address) const
{
    constexpr std::uint64_t HeaderSize = 40;

    const std::string_view headers = Slice(m_content, m_sections, m_sectionCount * HeaderSize);
    for (std::uint64_t header = 0; header < headers.size(); header += HeaderSize)
    {
        const auto start = Read<std::uint32_t>(headers, header + 12);
        const auto size = Read<std::uint32_t>(headers, header + 16);
        if (address >= start && address - start < size)
            return Slice(m_content, Read<std::uint32_t>(headers, header + 20), size).substr(address - start);
    }
    ThrowDamaged();
}

std::optional<std::string_view> ResourceModule::Find(const ResourceName& type, const ResourceName& name,
                                                     LanguageIdentifier language) const
{
    if (m_resources == 0)
        return std::nullopt;
    const std::string_view tree = GetMemory(m_resources);
    const std::optional<Directory> names = Directory(tree, 0).FindDirectory(type);
    const std::optional<Directory> languages = names ? names->FindDirectory(name) : std::nullopt;
    const std::optional<std::uint32_t> data = languages ? languages->FindLanguage(language) : std::nullopt;
    if (!data)
        return std::nullopt;
    return Slice(GetMemory(Read<std::uint32_t>(tree, *data)), 0, Read<std::uint32_t>(tree, *data + 4ULL));
}

std::optional<std::u16string> ResourceModule::FindString(std::uint32_t identifier, LanguageIdentifier language) const
{
    constexpr std::uint16_t StringTable = 6;
    constexpr std::uint32_t BlockSize = 16;

    const std::uint32_t block = identifier / BlockSize + 1;
    if (block > UINT16_MAX)
        return std::nullopt;
    const std::optional<std::string_view> strings = Find(StringTable, static_cast<std::uint16_t>(block), language);
    if (!strings)
        return std::nullopt;
    std::uint64_t offset = 0;
    for (std::uint32_t index = 0; index < identifier % BlockSize; ++index)
        offset += 2 + GetCountedText(*strings, offset).size();
    return ToText(GetCountedText(*strings, offset));
}

} // namespace platform
