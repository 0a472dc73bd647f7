#pragma once

#include <array>
#include <bit>
#include <cstdint>

/// A package, as it lies in a file. All offsets count from its start, which a reader finds from its end:
///
///     PackageHeader
///     what each entry holds, a zlib stream for each
///     PackageRecord for each entry, in the same order      <- directoryOffset
///     the names, in the same order, in UTF-16
///     PackageTrailer
namespace pack
{

static_assert(std::endian::native == std::endian::little, "the lowest byte comes first, as it does in memory");

struct PackageHeader
{
    std::array<char, 4> mark = {'P', 'A', 'K', 'H'};
    std::uint32_t entryCount = 0;
    std::uint32_t directoryOffset = sizeof(PackageHeader);
};

struct [[gnu::packed]] PackageRecord
{
    std::uint32_t offset = 0;
    std::uint32_t packedChecksum = 0; ///< these two are CRC-32
    std::uint32_t packedSize = 0;
    std::uint32_t checksum = 0;
    std::uint32_t size = 0;
    std::uint16_t nameLength = 0; ///< in units of UTF-16
};

struct PackageTrailer
{
    std::array<char, 4> mark = {'P', 'A', 'K', 'F'};
    std::uint32_t packageSize = 0; ///< from the header to the end of this trailer
};

static_assert(sizeof(PackageHeader) == 12 && sizeof(PackageRecord) == 22 && sizeof(PackageTrailer) == 8);

} // namespace pack
