/*
 * Passes what is written on to one of two writers, chosen by the method when Open is called. The
 * one for bzip2 writes through vxCompressedFile, which needs to go back to the length in the end.
 * The one for zlib keeps its result until Close, since the packed size stands in front of the
 * data, and so never seeks. Both finish their format only in Close, which the destructor calls if
 * nobody else has.
 */
#include <misc/pack/vxCompressedOutputFileStream.h>

#include <misc/core/vxException.h>
#include <misc/files/vxStdCOStream.h>
#include <misc/pack/Deflater.h>
#include <misc/pack/vxCompressedFile.h>

#include <limits>
#include <string>
#include <utility>

namespace pack
{

class vxCompressedOutputFileStream::Writer
{
public:
    virtual ~Writer() = default;
    virtual void Write(const void* bytes, std::uint64_t count) = 0;
    virtual void Close() = 0;
};

class vxCompressedOutputFileStream::BZIPWriter final : public Writer
{
public:
    explicit BZIPWriter(misc::vxAutoPointer<std::ostream> target) : m_file(std::move(target)) {}

    void Write(const void* bytes, std::uint64_t count) override { m_file.Write(bytes, count); }
    void Close() override { m_file.Close(); }

private:
    vxCompressedFile m_file;
};

class vxCompressedOutputFileStream::ZLIBWriter final : public Writer
{
public:
    explicit ZLIBWriter(misc::vxAutoPointer<std::ostream> target) : m_target(std::move(target)) {}

    void Write(const void* bytes, std::uint64_t count) override
    {
        // Compared by subtraction, so that a huge count can't wrap around; this check itself keeps
        // GetSize() from exceeding MostBytes. The limit is 4278190079: after 4278190000 bytes, 79
        // more are taken and 80 raise.
        if (count > MostBytes - m_deflater.GetSize())
            throw misc::vxException(0, u"Failed to compress data");
        m_deflater.Add(bytes, count);
    }

    void Close() override
    {
        // The deflater has to finish first, because the packed size is written before the data.
        const std::string packed = m_deflater.Finish();
        const std::uint32_t sizes[] = {static_cast<std::uint32_t>(packed.size()),
                                       static_cast<std::uint32_t>(m_deflater.GetSize())};
        m_target->write("ZLIB", 4);
        m_target->write(reinterpret_cast<const char*>(sizes), sizeof sizes);
        m_target->write(packed.data(), static_cast<std::streamsize>(packed.size()));
        // Failed writes leave their mark on the stream, so one check at the end is enough.
        if (!m_target->flush())
            throw misc::vxException(0, u"Failed to write to file");
    }

private:
    static constexpr int Fastest = 1;

    /// Both lengths have 32 bits, and what can't be compressed grows a little.
    static constexpr std::uint64_t MostBytes = std::numeric_limits<std::uint32_t>::max() - (1 << 24);

    misc::vxAutoPointer<std::ostream> m_target;
    Deflater m_deflater{Fastest};
};

vxCompressedOutputFileStream::vxCompressedOutputFileStream(std::FILE* file, Method method, bool closes)
{
    Open(misc::MakeAutoPointer<misc::vxStdCOStream>(file, closes), method);
}

vxCompressedOutputFileStream::~vxCompressedOutputFileStream()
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

void vxCompressedOutputFileStream::Open(misc::vxAutoPointer<std::ostream> target, Method method)
{
    // The former writer completes its data before another takes its place. If that raises, the new
    // target isn't used.
    Close();
    switch (method)
    {
    case Method::Bzip2:
        m_writer = std::make_unique<BZIPWriter>(std::move(target));
        break;
    case Method::Zlib:
        m_writer = std::make_unique<ZLIBWriter>(std::move(target));
        break;
    default:
        throw misc::vxException(0,
                                u"pack::vxCompressedOutputFileStream::Open Unknown pack method. Please revisit code.");
    }
}

void vxCompressedOutputFileStream::Write(const char* buffer, std::size_t& count)
{
    if (!m_writer)
        misc::ThrowNullAccess();
    // The count stays as it is, which tells the caller that all bytes were taken; anything less
    // raises.
    m_writer->Write(buffer, count);
}

void vxCompressedOutputFileStream::Close()
{
    // The member is emptied before the writer closes. If closing raises, the writer is still
    // destroyed, and the destructor doesn't try again.
    if (const auto writer = std::exchange(m_writer, nullptr))
        writer->Close();
}

} // namespace pack
