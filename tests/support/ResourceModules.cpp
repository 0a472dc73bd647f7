/*
 * Makes the bytes of a 64-bit Windows library that holds resources and no code. Resources are
 * sorted by type, name and language, AppendTree writes them as nested directories into one
 * section, and MakeHeaders supplies the block in front of it. Places within the tree count from
 * the start of the section, but those of contents count from the start of the loaded module.
 * Numbers are copied as they lie in memory, so the host has to be little-endian like the format.
 */
#include <tests/support/ResourceModules.h>

#include <cstring>

namespace tests
{
namespace
{

// The headers fill exactly one such unit, so this is also where the section starts in the file.
constexpr std::uint32_t FileAlignment = 0x200;
constexpr std::uint32_t SectionAddress = 0x1000;
// In the first half of a directory entry it marks a text instead of a number, in the second half a
// further directory instead of data.
constexpr std::uint32_t HighBit = 0x8000'0000;

// Overwrites and never grows the string, so the place has to exist already. Copying bytes also
// works at offsets that do not suit the type.
template <class T>
void Put(std::string& bytes, std::size_t offset, T value)
{
    std::memcpy(bytes.data() + offset, &value, sizeof value);
}

// Pads to a multiple of 4 first: after 5 bytes the new part starts at 8. Callers keep offsets,
// since pointers would not survive the growth.
std::uint32_t Append(std::string& bytes, std::string_view more)
{
    bytes.resize((bytes.size() + 3) / 4 * 4);
    const auto offset = static_cast<std::uint32_t>(bytes.size());
    bytes += more;
    return offset;
}

// The length counts 16-bit units and no zero follows: "ab" takes 6 bytes, an empty text 2.
std::string ToCountedText(std::u16string_view text)
{
    std::string bytes(2 + 2 * text.size(), '\0');
    Put(bytes, 0, static_cast<std::uint16_t>(text.size()));
    std::memcpy(bytes.data() + 2, text.data(), 2 * text.size());
    return bytes;
}

// Ends the recursion at the content of one resource. The result is the place of the 16-byte entry
// that describes the content, not of the content itself.
std::uint32_t AppendTree(std::string& tree, const std::string& content)
{
    const std::uint32_t data = Append(tree, content);
    const std::uint32_t entry = Append(tree, std::string(16, '\0'));
    // With the content at 0x60, this holds 0x1060.
    Put(tree, entry, SectionAddress + data);
    Put(tree, entry + 4, static_cast<std::uint32_t>(content.size()));
    return entry;
}

template <class Key, class Value>
std::uint32_t AppendTree(std::string& tree, const std::map<Key, Value>& entries)
{
    // Room for all entries is taken at once, because they have to lie together while texts and
    // subdirectories are appended behind them.
    const std::uint32_t directory = Append(tree, std::string(16 + 8 * entries.size(), '\0'));
    std::uint16_t texts = 0;
    std::uint32_t entry = directory + 16;
    // The format wants entries with texts before those with numbers, each kind rising. The order
    // of the map's keys has to provide that.
    for (const auto& [key, value] : entries)
    {
        if (const auto* const text = std::get_if<std::u16string>(&key))
        {
            ++texts;
            Put(tree, entry, Append(tree, ToCountedText(*text)) | HighBit);
        }
        else
            Put(tree, entry, std::uint32_t{std::get<std::uint16_t>(key)});
        const std::uint32_t target = AppendTree(tree, value);
        Put(tree, entry + 4, std::is_same_v<Value, std::string> ? target : target | HighBit);
        entry += 8;
    }
    Put(tree, directory + 12, texts);
    Put(tree, directory + 14, static_cast<std::uint16_t>(entries.size() - texts));
    return directory;
}

std::string MakeHeaders(std::uint32_t sectionSize, std::uint32_t alignedSize)
{
    // The signature and file header take 24 bytes, so the options start at 88 and the section
    // header at 328. Its 40 bytes end at 368, within the 512 available.
    constexpr std::size_t File = 64;
    constexpr std::size_t Options = File + 24;
    constexpr std::size_t OptionsSize = 240;
    constexpr std::size_t Section = Options + OptionsSize;

    std::string headers(FileAlignment, '\0');
    headers.replace(0, 2, "MZ");
    Put(headers, 0x3C, std::uint32_t{File});
    // The two zero bytes that complete the signature are there already.
    headers.replace(File, 2, "PE");
    Put(headers, File + 4, std::uint16_t{0x8664});
    Put(headers, File + 6, std::uint16_t{1}); // section
    Put(headers, File + 20, std::uint16_t{OptionsSize});
    Put(headers, File + 22, std::uint16_t{0x2022}); // a library
    Put(headers, Options, std::uint16_t{0x20B});    // 64 bits
    Put(headers, Options + 32, SectionAddress);     // alignment in memory
    Put(headers, Options + 36, FileAlignment);
    // Size in memory, in whole pages: a section of 0x1234 bytes takes 0x2000, which makes 0x3000
    // with the page before it.
    Put(headers, Options + 56, SectionAddress + (sectionSize + 0xFFF) / 0x1000 * 0x1000);
    Put(headers, Options + 60, FileAlignment);
    Put(headers, Options + 108, std::uint32_t{16}); // directories, of which the third is that of the resources
    // The directories begin at 112 with 8 bytes each, so the third is at 112 + 2 * 8 = 128.
    Put(headers, Options + 128, SectionAddress);
    Put(headers, Options + 132, sectionSize);
    headers.replace(Section, 5, ".rsrc");
    Put(headers, Section + 8, sectionSize);
    Put(headers, Section + 12, SectionAddress);
    Put(headers, Section + 16, alignedSize);
    Put(headers, Section + 20, FileAlignment);
    Put(headers, Section + 36, std::uint32_t{0x4000'0040}); // data to be read
    return headers;
}

} // namespace

std::vector<Resource> MakeStringTables(std::uint16_t language, const std::map<std::uint32_t, std::u16string>& texts)
{
    constexpr std::uint32_t BlockSize = 16;

    std::vector<Resource> tables;
    // The inner loop moves on by at least one text, the one that chose the block, so this ends.
    // Blocks without texts get no table.
    for (auto text = texts.begin(); text != texts.end();)
    {
        const std::uint32_t block = text->first / BlockSize;
        std::string content;
        // A table has no numbers in it, only 16 texts in order, so gaps need an empty text to keep
        // later ones in place.
        for (std::uint32_t identifier = block * BlockSize; identifier < (block + 1) * BlockSize; ++identifier)
        {
            const bool isHere = text != texts.end() && text->first == identifier;
            content += ToCountedText(isHere ? text++->second : u"");
        }
        constexpr std::uint16_t StringTable = 6;
        // Tables are named from 1: text 40 is in block 40 / 16 = 2, so it is the ninth text of
        // table 3.
        tables.push_back({StringTable, static_cast<std::uint16_t>(block + 1), language, content});
    }
    return tables;
}

std::string MakeResourceModule(const std::vector<Resource>& resources)
{
    // Of resources that agree in type, name and language, the last one stays.
    std::map<ResourceKey, std::map<ResourceKey, std::map<ResourceKey, std::string>>> types;
    for (const Resource& resource : resources)
        types[resource.type][resource.name][resource.language] = resource.content;
    std::string section;
    // The section has to be empty before this, as the outermost directory must lie at its start.
    AppendTree(section, types);

    // Taken before the padding, since the headers state both sizes: 0x234 bytes are padded to
    // 0x400.
    const auto size = static_cast<std::uint32_t>(section.size());
    section.resize((size + FileAlignment - 1) / FileAlignment * FileAlignment);
    return MakeHeaders(size, static_cast<std::uint32_t>(section.size())) + section;
}

std::string MakeMessageLibrary(std::string map, std::uint16_t language,
                               const std::map<std::uint32_t, std::u16string>& texts)
{
    std::vector<Resource> resources = MakeStringTables(language, texts);
    // The type is a text here and a number for the string tables, so the outermost directory can
    // hold both kinds of key.
    resources.push_back({u"VXMSGMAP", std::uint16_t{12}, language, std::move(map)});
    return MakeResourceModule(resources);
}

} // namespace tests
