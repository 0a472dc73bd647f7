/*
 * Encodes text into a buffer and writes that to the file whenever it has reached 64 KiB, on flush,
 * on close and on destruction. The public methods pass their work to one Target, which owns the
 * file, the codec, the buffer and the state. A system_error from the file becomes a state bit
 * there, and once a bit is set, Put takes nothing more until an open succeeds.
 */
#include <misc/files/vxOFStream.h>

#include <misc/files/vxASCIICodecvt.h>

#include <platform/file.h>

#include <optional>
#include <system_error>

namespace misc
{
namespace
{

using Access = platform::File::Access;

constexpr std::size_t WrittenBlockSize = 1 << 16;

// Empty for app with trunc, which contradict each other. Otherwise app gives Append, in without
// trunc gives Update, and the rest, such as out or in with trunc, gives Write.
std::optional<Access> AccessFor(std::ios_base::openmode mode) noexcept
{
    const bool appends = (mode & std::ios_base::app) != 0;
    const bool truncates = (mode & std::ios_base::trunc) != 0;
    if (appends)
        return truncates ? std::nullopt : std::optional(Access::Append);
    const bool updates = (mode & std::ios_base::in) != 0 && !truncates;
    return updates ? Access::Update : Access::Write;
}

} // namespace

struct vxOFStream::Target
{
    // Runs before the members go, so the file is still open for the last bytes.
    ~Target() { Flush(); }

    bool Open(const vxstring& path, std::ios_base::openmode mode, int encoding)
    {
        const bool isBinary = (mode & std::ios_base::binary) != 0;
        const vxCodecvt* const wanted = isBinary ? &asBytes : vxCodecvt::Find(encoding);
        const std::optional<Access> access = AccessFor(mode);
        // Comes before the file is opened, because opening may already empty it. A refused call
        // must leave it untouched.
        if (wanted == nullptr || !access || IsOpen())
            return false;
        // Held aside until the position is set as well; if that raises, the Target still has no
        // file.
        platform::File opened(path, *access);
        if ((mode & std::ios_base::ate) != 0)
            opened.SetPosition(opened.GetSize());
        file = std::move(opened);
        codec = wanted;
        // The mark only enters the buffer here and goes out with the first flush, even if no text
        // follows.
        if (access != Access::Append || file.GetSize() == 0)
            bytes = codec->GetByteOrderMark();
        return true;
    }

    [[nodiscard]] bool IsOpen() const noexcept { return file.GetDescriptor() >= 0; }
    [[nodiscard]] std::uint64_t GetSize() const { return IsOpen() ? file.GetSize() : 0; }

    void Put(std::u16string_view text)
    {
        while (!text.empty() && CanTake())
        {
            // Long texts go in pieces of 65536 units, which bounds the buffer and lets the loop
            // stop at the first piece that fails.
            const std::u16string_view piece = text.substr(0, WrittenBlockSize);
            if (!codec->Encode(piece, bytes))
                state |= std::ios_base::badbit;
            FlushWhenFull();
            text.remove_prefix(piece.size());
        }
    }

    void Put(const char* data, std::size_t count)
    {
        if (!CanTake())
            return;
        // In binary mode the bytes need no conversion. Otherwise each becomes a character first
        // and takes the way of all text, so that a line feed here is also written as CR LF.
        if (codec == &asBytes)
        {
            bytes.append(data, count);
            FlushWhenFull();
            return;
        }
        std::u16string text;
        asBytes.Decode({data, count}, true, text);
        Put(text);
    }

    // The destructor calls this, so nothing may escape; failure shows in the state alone.
    void Flush() noexcept
    {
        try
        {
            if (!bytes.empty())
                file.Write(bytes.data(), bytes.size());
        }
        catch (const std::system_error&)
        {
            state |= std::ios_base::badbit;
        }
        // Also after a failure: the bytes are dropped, and neither a later flush nor the
        // destructor tries them again.
        bytes.clear();
    }

    void Close()
    {
        Flush();
        try
        {
            file.Close();
        }
        catch (const std::system_error&)
        {
            state |= std::ios_base::failbit;
        }
    }

    std::ios_base::iostate state = std::ios_base::goodbit;

private:
    // Writing without a file sets the bad state, as a failed write does.
    bool CanTake() noexcept
    {
        if (!IsOpen())
            state |= std::ios_base::badbit;
        return state == std::ios_base::goodbit;
    }

    void FlushWhenFull()
    {
        if (bytes.size() >= WrittenBlockSize)
            Flush();
    }

    platform::File file{-1};
    vxASCIICodecvt asBytes{vxASCIICodecvt::Content::Bytes};
    const vxCodecvt* codec = &asBytes;
    std::string bytes; ///< not yet in the file
};

vxOFStream::vxOFStream() : m_target(std::make_unique<Target>()) {}

vxOFStream::vxOFStream(const vxstring& path, std::ios_base::openmode mode, int encoding) : vxOFStream()
{
    open(path, mode, encoding);
}

vxOFStream::~vxOFStream() = default;

void vxOFStream::open(const vxstring& path, std::ios_base::openmode mode, int encoding)
{
    bool opened = false;
    try
    {
        opened = m_target->Open(path, mode, encoding);
    }
    catch (const std::system_error&)
    {
        opened = false;
    }
    // Success wipes out earlier failures. A failed open adds to them, and if a file was open
    // already, it stays open but takes no more text.
    m_target->state = opened ? std::ios_base::goodbit : m_target->state | std::ios_base::failbit;
}

void vxOFStream::close()
{
    if (is_open())
        m_target->Close();
    else
        m_target->state |= std::ios_base::failbit;
}

bool vxOFStream::is_open() const noexcept
{
    return m_target->IsOpen();
}

vxOFStream& vxOFStream::operator<<(const vxstring& text)
{
    m_target->Put(text);
    return *this;
}

vxOFStream& vxOFStream::put(char16_t character)
{
    m_target->Put(std::u16string_view(&character, 1));
    return *this;
}

vxOFStream& vxOFStream::write(const char* bytes, std::size_t count)
{
    m_target->Put(bytes, count);
    return *this;
}

vxOFStream& vxOFStream::flush()
{
    m_target->Flush();
    return *this;
}

std::uint64_t vxOFStream::GetLength()
{
    // The file knows only the bytes it has received, so the buffer must go out before its size is
    // asked.
    m_target->Flush();
    return m_target->GetSize();
}

bool vxOFStream::good() const noexcept
{
    return m_target->state == std::ios_base::goodbit;
}

bool vxOFStream::fail() const noexcept
{
    return !good(); // an output stream has no end that it could meet
}

} // namespace misc
