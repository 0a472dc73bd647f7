#include <misc/pack/vxPackWriter.h>

#include <misc/core/vxException.h>
#include <misc/files/filestreams.h>
#include <misc/files/filesystem.h>
#include <misc/pack/Deflater.h>

#include <algorithm>
#include <limits>
#include <new>
#include <utility>

namespace pack
{

constexpr std::uint64_t LargestSize = std::numeric_limits<std::uint32_t>::max();

vxPackWriter::vxPackWriter(misc::vxAutoPointer<std::ostream> stream)
    : m_stream(std::move(stream)), m_start(m_stream->tellp())
{
    const PackageHeader placeholder{.mark = {}, .directoryOffset = 0};
    Write(&placeholder, sizeof placeholder);
}

vxPackWriter::~vxPackWriter()
{
    try
    {
        Close();
    }
    catch (...)
    {
        // Whoever wants to know calls Close.
    }
}

void vxPackWriter::AddFile(const misc::vxstring& name, const misc::vxstring& path)
{
    const auto file = misc::MakeInputFileStream(path, std::ios_base::in | std::ios_base::binary);
    if (!file->is_open())
        Fail(u"AddFile", u"Failed to open file");
    const std::int64_t size = misc::GetFileSize(path);
    if (size < 0 || static_cast<std::uint64_t>(size) > LargestSize)
        Fail(u"AddFile", u"Failed to get file size");

    const auto feed = [&file, size](Deflater& deflater)
    {
        std::vector<char> block(1 << 20);
        for (std::int64_t missing = size; missing > 0;)
        {
            const std::int64_t count = std::min(missing, static_cast<std::int64_t>(block.size()));
            if (!file->read(block.data(), count))
                Fail(u"AddFile", u"Failed to read from file");
            deflater.Add(block.data(), static_cast<std::uint64_t>(count));
            missing -= count;
        }
    };
    AddEntry(name, feed);
}

void vxPackWriter::AddData(const misc::vxstring& name, const void* data, std::uint64_t size)
{
    if (size > LargestSize)
        Fail(u"Compress", u"Failed to compress data");
    AddEntry(name, [data, size](Deflater& deflater) { deflater.Add(data, size); });
}

bool vxPackWriter::HasEntry(const misc::vxstring& name) const
{
    return std::ranges::find(m_entries, name, &Entry::name) != m_entries.end();
}

/// Nothing reaches the stream before the whole entry is ready, so one that fails leaves the package sound.
template <class Feed>
void vxPackWriter::AddEntry(const misc::vxstring& name, Feed feed)
{
    if (HasEntry(name))
        return;
    PackageRecord record;
    std::string packed;
    try
    {
        constexpr int Tightest = 9;
        Deflater deflater(Tightest);
        feed(deflater);
        packed = deflater.Finish();
        record.checksum = deflater.GetChecksum();
        record.size = static_cast<std::uint32_t>(deflater.GetSize());
    }
    catch (const std::bad_alloc&)
    {
        Fail(u"Compress", u"Failed to compress data");
    }

    const std::uint64_t directorySize = m_directorySize + sizeof record + name.size() * sizeof(char16_t);
    const bool isNameTooLong = name.size() > std::numeric_limits<std::uint16_t>::max();
    if (isNameTooLong || m_dataOffset + packed.size() + directorySize > LargestSize)
        Fail(u"Write", u"Failed to write to file");
    record.nameLength = static_cast<std::uint16_t>(name.size());
    record.offset = m_dataOffset;
    record.packedChecksum = GetChecksum(packed.data(), packed.size());
    record.packedSize = static_cast<std::uint32_t>(packed.size());

    m_entries.push_back({name, record});
    Write(packed.data(), packed.size());
    m_dataOffset += record.packedSize;
    m_directorySize = directorySize;
}

void vxPackWriter::Close()
{
    if (m_stream.IsNull())
        return;
    try
    {
        for (const Entry& entry : m_entries)
            Write(&entry.record, sizeof entry.record);
        for (const Entry& entry : m_entries)
            Write(entry.name.c_str(), entry.name.size() * sizeof(char16_t));
        const PackageTrailer trailer{.packageSize = static_cast<std::uint32_t>(m_dataOffset + m_directorySize)};
        Write(&trailer, sizeof trailer);

        Do([&] { m_stream->seekp(m_start); }); // which writes what waits
        const PackageHeader header{.entryCount = static_cast<std::uint32_t>(m_entries.size()),
                                   .directoryOffset = m_dataOffset};
        Write(&header, sizeof header);
        Do([&] { m_stream->seekp(m_start + std::streamoff{trailer.packageSize}).flush(); });
    }
    catch (...)
    {
        m_stream = nullptr;
        throw;
    }
    m_stream = nullptr;
}

template <class Step>
void vxPackWriter::Do(const Step& step)
{
    const auto isDone = [&]
    {
        step();
        return m_stream->good();
    };
    misc::RequireOfStream(isDone, misc::vxException(0, u"pack::vxPackWriter::Write: Failed to write to file"));
}

void vxPackWriter::Write(const void* bytes, std::size_t count)
{
    Do([&] { m_stream->write(static_cast<const char*>(bytes), static_cast<std::streamsize>(count)); });
}

void vxPackWriter::Fail(std::u16string_view operation, std::u16string_view message)
{
    throw misc::vxException(
        0, misc::vxstring(u"pack::vxPackWriter::") + misc::vxstring(operation) + u": " + misc::vxstring(message));
}

} // namespace pack
