#pragma once

#include <misc/pack/PackageFormat.h>

#include <functional>
#include <istream>
#include <string>
#include <string_view>
#include <vector>

namespace pack
{

struct PackageEntry
{
    std::u16string name;
    PackageRecord record;
};

/// Reads the package at the end of a stream. Damage raises std::runtime_error, wherever it lies; only a name has no
/// checksum. A self-extracting program is built from this file, too, so it uses nothing of this library.
class PackageReader
{
public:
    /// The stream must live longer than the reader.
    explicit PackageReader(std::istream& stream);

    [[nodiscard]] const std::vector<PackageEntry>& GetEntries() const noexcept { return m_entries; }

    /// Takes the next bytes of an entry. What it raises ends the extraction.
    using Target = std::function<void(std::string_view)>;

    /// Hands on what the entry holds. What is damaged shows only in the end, so the bytes are worth nothing when this
    /// raises.
    void Extract(const PackageEntry& entry, const Target& target);

private:
    void ReadDirectory(const PackageHeader& header, std::uint64_t packageSize);
    void Seek(std::uint64_t offset);
    void Read(void* buffer, std::size_t count);
    template <class T>
    [[nodiscard]] T Read();

    std::istream& m_stream;
    std::uint64_t m_start = 0;
    std::vector<PackageEntry> m_entries;
};

} // namespace pack
