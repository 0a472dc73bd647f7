/*
 * Packs bytes into a bzip2 stream behind their 8-byte length, or unpacks them again. OpenFile or
 * the constructor sets the stream, and Open then makes either a Packer or an Unpacker, whose
 * presence tells the mode. The length isn't known when writing begins, so StartWriting puts 0 in
 * its place and FinishWriting goes back to fill it in. When reading, m_missing counts down from
 * the length, and with the last byte the end of the bzip2 stream is checked, too. Reset ends
 * either mode and lets go of the streams.
 */
#include <misc/pack/vxCompressedFile.h>

#include <misc/core/vxException.h>
#include <misc/files/filestreams.h>
#include <misc/files/filesystem.h>

#include <platform/path.h>

#include <algorithm>
#include <array>
#include <bzlib.h>
#include <cerrno>
#include <cstdio>
#include <limits>
#include <system_error>
#include <utility>

namespace pack
{
namespace
{

[[noreturn]] void Fail(const char16_t* operation, const misc::vxstring& message)
{
    throw misc::vxException(0, misc::vxstring(u"pack::vxCompressedFile::") + operation + u": " + message);
}

const char16_t* GetErrorText(int code) noexcept
{
    switch (code)
    {
    case BZ_SEQUENCE_ERROR:
        return u"Sequence error!";
    case BZ_PARAM_ERROR:
        return u"Parameter error!";
    case BZ_MEM_ERROR:
        return u"Memory error!";
    case BZ_DATA_ERROR:
        return u"Data error!";
    case BZ_DATA_ERROR_MAGIC:
        return u"Unknown file format!";
    case BZ_IO_ERROR:
        return u"IO error!";
    case BZ_UNEXPECTED_EOF:
        return u"Unexpected EOF!";
    case BZ_OUTBUFF_FULL:
        return u"Output buffer overflow!";
    case BZ_CONFIG_ERROR:
        return u"Configuration error!";
    default:
        return u"Unknown exception!";
    }
}

[[noreturn]] void FailWithCode(int code)
{
    throw misc::vxException(0, GetErrorText(code));
}

int Check(int code)
{
    // Only negative codes of bzip2 are errors. The others tell how far it has come, and the
    // callers need BZ_STREAM_END among them.
    if (code < 0)
        FailWithCode(code);
    return code;
}

/// bzip2 counts in 32 bits.
unsigned int GetPart(std::uint64_t count) noexcept
{
    return static_cast<unsigned int>(std::min<std::uint64_t>(count, std::numeric_limits<unsigned int>::max()));
}

using FileBlock = std::array<char, 1 << 16>;

} // namespace

class vxCompressedFile::Packer
{
public:
    explicit Packer(std::ostream& target) : m_target(target)
    {
        constexpr int LargestBlocks = 9;
        Check(BZ2_bzCompressInit(&m_stream, LargestBlocks, 0, 0));
    }
    // The state inside bzip2 points back to its bz_stream, so this object must stay at its
    // address.
    Packer(const Packer&) = delete;
    Packer& operator=(const Packer&) = delete;
    ~Packer() { BZ2_bzCompressEnd(&m_stream); }

    void Write(const void* bytes, std::uint64_t count)
    {
        auto* next = const_cast<char*>(static_cast<const char*>(bytes)); // bzip2 leaves it as it is
        while (count > 0)
        {
            // The counter of bzip2 has 32 bits, so 5 GiB go in as 4294967295 bytes and then
            // 1073741825.
            const unsigned int part = GetPart(count);
            m_stream.next_in = next;
            m_stream.avail_in = part;
            // One call may fill the block before it has taken all input. Without input there must
            // be no call, because bzip2 answers BZ_RUN with an error when it has nothing to do.
            while (m_stream.avail_in > 0)
                Run(BZ_RUN);
            next += part;
            count -= part;
        }
    }

    void Finish()
    {
        // Each call hands on at most one block, and bzip2 may still hold more until it reports the
        // end of the stream.
        while (Run(BZ_FINISH) != BZ_STREAM_END)
        {
        }
    }

private:
    int Run(int action)
    {
        m_stream.next_out = m_block.data();
        m_stream.avail_out = static_cast<unsigned int>(m_block.size());
        const int state = Check(BZ2_bzCompress(&m_stream, action));
        if (!m_target.write(m_block.data(), static_cast<std::streamsize>(m_block.size() - m_stream.avail_out)))
            FailWithCode(BZ_IO_ERROR);
        return state;
    }

    std::ostream& m_target;
    bz_stream m_stream{};
    FileBlock m_block{};
};

class vxCompressedFile::Unpacker
{
public:
    explicit Unpacker(std::istream& source) : m_source(source) { Check(BZ2_bzDecompressInit(&m_stream, 0, 0)); }
    Unpacker(const Unpacker&) = delete;
    Unpacker& operator=(const Unpacker&) = delete;
    ~Unpacker() { BZ2_bzDecompressEnd(&m_stream); }

    /// Reads exactly that many bytes.
    void Read(void* buffer, unsigned int count)
    {
        m_stream.next_out = static_cast<char*>(buffer);
        m_stream.avail_out = count;
        // One call may give fewer bytes than wanted, so it goes on until the buffer is full. If
        // the stream ends before that, it holds less than the length promised.
        while (m_stream.avail_out > 0 && !m_isAtEnd)
            Run();
        if (m_stream.avail_out > 0)
            FailWithCode(BZ_DATA_ERROR);
    }

    /// Reads the checksum behind the last byte, and makes sure that it was the last.
    void Finish()
    {
        // Room for one byte lets bzip2 go on to its end, where it compares the checksum. If that
        // byte gets filled, the stream holds more than its length says. Once the end is reached, a
        // further call does nothing, so reading on at the end does no harm.
        char further = 0;
        m_stream.next_out = &further;
        m_stream.avail_out = 1;
        while (!m_isAtEnd && m_stream.avail_out > 0)
            Run();
        if (m_stream.avail_out == 0)
            FailWithCode(BZ_DATA_ERROR);
    }

private:
    void Run()
    {
        if (m_stream.avail_in == 0)
            Fetch();
        // After the end bzip2 must not be called again, as it would report a sequence error; the
        // loops above look at m_isAtEnd for that.
        m_isAtEnd = Check(BZ2_bzDecompress(&m_stream)) == BZ_STREAM_END;
    }

    void Fetch()
    {
        m_source.read(m_block.data(), static_cast<std::streamsize>(m_block.size()));
        // A short last block also sets the fail state, so only bad() counts as an error here and
        // gcount() tells what has come. The source may be read beyond the end of the bzip2 stream,
        // by less than a block.
        if (m_source.bad())
            FailWithCode(BZ_IO_ERROR);
        m_stream.next_in = m_block.data();
        m_stream.avail_in = static_cast<unsigned int>(m_source.gcount());
        if (m_stream.avail_in == 0)
            FailWithCode(BZ_UNEXPECTED_EOF);
    }

    std::istream& m_source;
    bz_stream m_stream{};
    FileBlock m_block{};
    bool m_isAtEnd = false;
};

vxCompressedFile::vxCompressedFile(const misc::vxstring& path, Mode mode)
{
    OpenFile(path, mode);
    Open(mode);
}

vxCompressedFile::vxCompressedFile(misc::vxAutoPointer<std::ostream> target) : m_target(std::move(target))
{
    Open(Mode::Write);
}

vxCompressedFile::~vxCompressedFile()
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

void vxCompressedFile::OpenFile(const misc::vxstring& path, Mode mode)
{
    Close();
    if (mode != Mode::Read && mode != Mode::Write)
        return; // Open refuses it, and the file stays as it is
    bool isOpen = false;
    if (mode == Mode::Read)
    {
        const auto file = misc::MakeInputFileStream(path, std::ios_base::in | std::ios_base::binary);
        isOpen = file->is_open();
        m_source = file;
    }
    else
    {
        const auto file = misc::MakeOutputFileStream(path, std::ios_base::out | std::ios_base::binary);
        isOpen = file->is_open();
        m_target = file;
    }
    if (isOpen)
        return;

    // The stream that didn't open must not stay behind for Open to use.
    Reset();
    misc::vxstring message = u"File open failed.\n";
    if (mode == Mode::Read && !misc::FileExists(path))
        message += u"File: '" + path + u"' doesn't exist\n";
    if (platform::ToExactSystemPath(path).size() >= FILENAME_MAX)
        message += u"File: '" + path + u"'\nFile path exceeds the maximum path length allowed by OS";
    Fail(u"OpenFile", message);
}

void vxCompressedFile::Open(Mode mode)
{
    // Not without this condition: Close also lets go of the stream that OpenFile or the
    // constructor has just set.
    if (m_packer || m_unpacker)
        Close();
    try
    {
        switch (mode)
        {
        case Mode::Read:
            StartReading();
            break;
        case Mode::Write:
            StartWriting();
            break;
        default:
            Fail(u"Open", u"Unsupported open mode!");
        }
    }
    catch (const misc::vxException&)
    {
        // Exceptions of this library go on unchanged, while others, such as std::bad_alloc, become
        // a vxException below. In each case nothing half opened remains.
        Reset();
        throw;
    }
    catch (const std::exception& error)
    {
        Reset();
        Fail(u"Open", u"std::exception caught with the message:" + misc::vxstring(error.what()));
    }
    catch (...)
    {
        Reset();
        Fail(u"Open", u"Unknown Exception has occurred");
    }
}

void vxCompressedFile::StartWriting()
{
    // Cleared, so that a value found after tellp isn't left over from an earlier call.
    errno = 0;
    m_lengthPosition = m_target->tellp();
    if (!*m_target)
    {
        const int error = errno;
        Fail(u"Open",
             error != 0 ? misc::vxstring(std::generic_category().message(error))
                        : u"Unknown error has occurred while trying to access output stream");
    }
    // m_length is 0 here and only keeps the place. From position 100 on, the stream must stand at
    // 108 afterwards, and the packed bytes follow there.
    WriteLength();
    if (m_target->tellp() - m_lengthPosition != sizeof m_length)
        Fail(u"Open", u"Couldn't write to the output stream");
    m_packer = std::make_unique<Packer>(*m_target);
}

void vxCompressedFile::StartReading()
{
    if (m_source.IsNull())
        Fail(u"Open", u"Input stream not set");
    if (!m_source->read(reinterpret_cast<char*>(&m_length), sizeof m_length))
        Fail(u"Open", u"Couldn't read from the given handle!");
    m_missing = m_length;
    m_unpacker = std::make_unique<Unpacker>(*m_source);
}

void vxCompressedFile::Write(const void* bytes, std::uint64_t count)
{
    if (!m_packer)
        FailWithCode(m_unpacker ? BZ_SEQUENCE_ERROR : BZ_PARAM_ERROR);
    m_packer->Write(bytes, count);
    m_length += count;
}

bool vxCompressedFile::Read(void* buffer, std::uint64_t& count)
{
    if (!m_unpacker)
        FailWithCode(m_packer ? BZ_SEQUENCE_ERROR : BZ_PARAM_ERROR);
    // With 10 bytes missing and room for 8, the first call gives 8 and returns true, the next
    // gives 2 and returns false. A single call never gives more than 32 bits can count, so the
    // caller has to look at count.
    const unsigned int part = GetPart(std::min(count, m_missing));
    m_unpacker->Read(buffer, part);
    count = part;
    m_missing -= part;
    if (m_missing == 0)
        m_unpacker->Finish();
    return m_missing > 0;
}

void vxCompressedFile::Close()
{
    try
    {
        if (m_packer)
            FinishWriting();
    }
    catch (...)
    {
        // Without the packer, the Close in the destructor won't try to finish a second time.
        // Whatever the cause was, the caller gets the same message.
        Reset();
        Fail(u"Close", u"Unknown exception");
    }
    Reset();
}

void vxCompressedFile::FinishWriting()
{
    m_packer->Finish();
    m_target->seekp(m_lengthPosition);
    WriteLength();
    // A failed seek or write leaves the stream in its fail state, so this one check covers the
    // steps before it, too.
    if (!m_target->flush())
        FailWithCode(BZ_IO_ERROR);
}

void vxCompressedFile::WriteLength()
{
    m_target->write(reinterpret_cast<const char*>(&m_length), sizeof m_length);
}

void vxCompressedFile::Reset() noexcept
{
    // The packer and unpacker hold references to the streams, so they go first.
    m_packer.reset();
    m_unpacker.reset();
    m_target = nullptr;
    m_source = nullptr;
    m_length = 0;
    m_missing = 0;
}

} // namespace pack
