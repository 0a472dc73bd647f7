/*
 * Writes the entries of a zip archive one after the other and keeps their directory in memory
 * until the end. Add packs the content, notes a directory record with the present m_size as its
 * offset, and writes local header, name and data. Finish puts the directory and the trailer behind
 * them, so it has to come once, after the last Add.
 */
#include <misc/pack/ZipWriter.h>

#include <misc/core/vxException.h>
#include <misc/pack/Deflater.h>
#include <misc/pack/ZipFormat.h>

#include <limits>

namespace pack
{
namespace
{

void RequireRoom(bool hasRoom)
{
    if (!hasRoom)
        throw misc::vxException(0, u"This is too much for a zip archive.");
}

template <class T>
T Fit(std::uint64_t number)
{
    RequireRoom(number <= std::numeric_limits<T>::max());
    return static_cast<T>(number);
}

/// What lies between the header and the checksum of a zlib stream.
std::string_view GetDeflated(std::string_view stream)
{
    constexpr std::size_t HeaderSize = 2;
    constexpr std::size_t ChecksumSize = 4;
    // A stream of 20 bytes gives the 14 from the third on. The result points into the stream,
    // which has to outlive it.
    return stream.substr(HeaderSize, stream.size() - HeaderSize - ChecksumSize);
}

} // namespace

void ZipWriter::Add(const misc::vxstring& name, std::string_view content)
{
    constexpr int UsualLevel = 6;
    Deflater deflater(UsualLevel);
    deflater.Add(content.data(), content.size());
    const std::string stream = deflater.Finish();
    const std::string_view packed = GetDeflated(stream);
    const std::string entryName = name.ToAscii();

    zip::EntryFields fields;
    fields.checksum = deflater.GetChecksum();
    // Whatever doesn't fit raises here, before the directory or the stream has got anything of
    // this entry.
    fields.packedSize = Fit<std::uint32_t>(packed.size());
    fields.size = Fit<std::uint32_t>(content.size());
    fields.nameLength = Fit<std::uint16_t>(entryName.size());

    zip::ZipEntryRecord record;
    record.fields = fields;
    record.offset = Fit<std::uint32_t>(m_size);
    m_directory.append(reinterpret_cast<const char*>(&record), sizeof record).append(entryName);
    ++m_entryCount;

    zip::ZipLocalHeader header;
    header.fields = fields;
    Write(&header, sizeof header);
    Write(entryName.data(), entryName.size());
    Write(packed.data(), packed.size());
}

void ZipWriter::Finish()
{
    zip::ZipTrailer trailer;
    // The number of entries is checked only here: 65535 fit, 65536 raise.
    trailer.entriesOnDisk = trailer.entryCount = Fit<std::uint16_t>(m_entryCount);
    trailer.directorySize = Fit<std::uint32_t>(m_directory.size());
    // Taken before the directory is written, while m_size is still where it begins.
    trailer.directoryOffset = Fit<std::uint32_t>(m_size);
    Write(m_directory.data(), m_directory.size());
    Write(&trailer, sizeof trailer);
}

void ZipWriter::Write(const void* bytes, std::size_t count)
{
    m_stream.Write(bytes, count);
    m_size += count;
}

} // namespace pack
