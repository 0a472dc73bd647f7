#pragma once

#include <bit>
#include <cstdint>

/// A zip archive, as far as it is written and read here: less than 4 GiB, and not encrypted.
///
///     for each entry: ZipLocalHeader, its name, what it holds
///     for each entry: ZipEntryRecord, its name                 <- directoryOffset
///     ZipTrailer, and perhaps a comment
namespace pack::zip
{

static_assert(std::endian::native == std::endian::little, "the lowest byte comes first, as it does in memory");

enum class Method : std::uint16_t
{
    Stored = 0,
    Deflated = 8
};

constexpr std::uint16_t NeededVersion = 20;
constexpr std::uint16_t FirstDay = 0x21; ///< 1 January 1980, so that equal contents give equal archives

enum Flags : std::uint16_t
{
    Encrypted = 1,
    NamesInUtf8 = 0x800
};

/// What both headers of an entry say.
struct [[gnu::packed]] EntryFields
{
    std::uint16_t neededVersion = NeededVersion;
    std::uint16_t flags = NamesInUtf8;
    Method method = Method::Deflated;
    std::uint16_t time = 0;
    std::uint16_t date = FirstDay;
    std::uint32_t checksum = 0; ///< CRC-32
    std::uint32_t packedSize = 0;
    std::uint32_t size = 0;
    std::uint16_t nameLength = 0;
    std::uint16_t extraLength = 0;
};

struct [[gnu::packed]] ZipLocalHeader
{
    static constexpr std::uint32_t Mark = 0x04034B50;
    std::uint32_t mark = Mark;
    EntryFields fields;
};

struct [[gnu::packed]] ZipEntryRecord
{
    static constexpr std::uint32_t Mark = 0x02014B50;
    std::uint32_t mark = Mark;
    std::uint16_t writingVersion = NeededVersion;
    EntryFields fields;
    std::uint16_t commentLength = 0;
    std::uint16_t disk = 0;
    std::uint16_t internalAttributes = 0;
    std::uint32_t externalAttributes = 0;
    std::uint32_t offset = 0; ///< of the local header
};

struct [[gnu::packed]] ZipTrailer
{
    static constexpr std::uint32_t Mark = 0x06054B50;
    std::uint32_t mark = Mark;
    std::uint16_t disk = 0;
    std::uint16_t directoryDisk = 0;
    std::uint16_t entriesOnDisk = 0;
    std::uint16_t entryCount = 0;
    std::uint32_t directorySize = 0;
    std::uint32_t directoryOffset = 0;
    std::uint16_t commentLength = 0;
};

static_assert(sizeof(ZipLocalHeader) == 30 && sizeof(ZipEntryRecord) == 46 && sizeof(ZipTrailer) == 22);

} // namespace pack::zip
