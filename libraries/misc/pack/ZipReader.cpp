/*
 * Reads a zip archive that lies in memory as a whole. The constructor finds the trailer, follows
 * it to the directory and keeps by name what the records there say. Read goes from such a record
 * to the local header, unpacks what lies behind it and compares size and checksum. Offsets and
 * lengths come from the archive itself, so GetBytes checks them against its end before they are
 * used.
 */
#include <misc/pack/ZipReader.h>

#include <misc/core/vxException.h>
#include <misc/pack/Deflater.h>

#include <algorithm>
#include <cstring>
#include <new>
#include <zlib.h>

namespace pack
{
namespace
{

void RequireSound(bool condition)
{
    if (!condition)
        throw misc::vxException(0, u"The zip archive is damaged.");
}

std::string_view GetBytes(std::string_view archive, std::uint64_t offset, std::uint64_t count)
{
    // The offset is compared first, so that the subtraction can't wrap around. In an archive of
    // 100 bytes, offset 90 leaves 10, and a count of 20 is refused.
    RequireSound(offset <= archive.size() && count <= archive.size() - offset);
    return archive.substr(offset, count);
}

template <class T>
T GetRecord(std::string_view archive, std::uint64_t offset)
{
    T record;
    std::memcpy(&record, GetBytes(archive, offset, sizeof record).data(), sizeof record);
    RequireSound(record.mark == T::Mark);
    return record;
}

/// It stands at the end, but for a comment.
zip::ZipTrailer FindTrailer(std::string_view archive)
{
    const std::uint32_t mark = zip::ZipTrailer::Mark;
    const std::size_t offset = archive.rfind(std::string_view(reinterpret_cast<const char*>(&mark), sizeof mark));
    RequireSound(offset != std::string_view::npos);
    return GetRecord<zip::ZipTrailer>(archive, offset);
}

/// @param size what it must have then
std::string Inflate(std::string_view packed, std::uint32_t size)
{
    constexpr std::uint64_t MostForOneByte = 1032; // so that nobody makes room for what can't come
    RequireSound(size <= MostForOneByte * (packed.size() + 1));
    std::string content(size, '\0');
    char none = 0;
    z_stream stream{};
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data())); // zlib leaves it as it is
    stream.avail_in = static_cast<uInt>(packed.size());
    stream.next_out = reinterpret_cast<Bytef*>(content.empty() ? &none : content.data());
    stream.avail_out = size;
    // Negative window bits stand for bare deflate data without zlib's header and checksum, which
    // is why Read has to compare the CRC-32 itself.
    if (inflateInit2(&stream, -MAX_WBITS) != Z_OK)
        throw std::bad_alloc();
    const int state = inflate(&stream, Z_FINISH);
    inflateEnd(&stream);
    // All input and all room were there at once, so a single call must reach the end. Content that
    // is longer than the directory says gives another state, and shorter content leaves room over.
    RequireSound(state == Z_STREAM_END && stream.avail_out == 0);
    return content;
}

} // namespace

ZipReader::ZipReader(std::string_view archive) : m_archive(archive)
{
    const zip::ZipTrailer trailer = FindTrailer(archive);
    std::uint64_t offset = trailer.directoryOffset;
    for (int missing = trailer.entryCount; missing > 0; --missing)
    {
        const auto record = GetRecord<zip::ZipEntryRecord>(archive, offset);
        offset += sizeof record;
        const std::string name(GetBytes(archive, offset, record.fields.nameLength));
        // Of several records with the same name, the last one counts.
        m_entries.insert_or_assign(misc::vxstring(name), Entry{record.fields, record.offset});
        offset += name.size() + record.fields.extraLength + record.commentLength;
    }
}

std::string ZipReader::Read(const misc::vxstring& name) const
{
    const auto found = m_entries.find(name);
    if (found == m_entries.end())
        throw misc::vxException(0, u"The zip archive lacks the file " + name + u".");
    const auto& [fields, offset] = found->second;
    RequireSound((fields.flags & zip::Encrypted) == 0);

    const auto header = GetRecord<zip::ZipLocalHeader>(m_archive, offset);
    // The name and extra lengths are those of the local header, as they may differ from the
    // directory's. The sizes and the checksum are the directory's, because a local header may
    // leave them at 0.
    const std::uint64_t start =
        std::uint64_t{offset} + sizeof header + header.fields.nameLength + header.fields.extraLength;
    const std::string_view packed = GetBytes(m_archive, start, fields.packedSize);
    const bool isStored = fields.method == zip::Method::Stored;
    RequireSound(isStored ? fields.packedSize == fields.size : fields.method == zip::Method::Deflated);
    std::string content = isStored ? std::string(packed) : Inflate(packed, fields.size);
    RequireSound(GetChecksum(content.data(), content.size()) == fields.checksum);
    return content;
}

} // namespace pack
