/*
 * Reads a file in blocks of 64 KiB, decodes each into UTF-16 and hands it out by character or by
 * line. All that concerns a file sits in one Source: open builds a new one aside and swaps it in
 * when nothing has failed, close puts an empty one in its place, so there is one at any time. get
 * and GetLine call Fill, which reads and decodes more only when the decoded text is used up. The
 * state bits gather in the Source, and once one is set neither method reads further.
 */
#include <misc/files/vxIFStream.h>

#include <misc/core/vxmiscException.h>
#include <misc/files/vxASCIICodecvt.h>

#include <platform/file.h>

#include <algorithm>
#include <system_error>

namespace misc
{
namespace
{

constexpr std::size_t BlockSize = 1 << 16;
constexpr std::string_view Utf8Mark = "\xEF\xBB\xBF";

/// As text.find(u'\n'), which looks at one unit at a time where the search for a byte looks at many.
std::size_t FindLineFeed(std::u16string_view text) noexcept
{
    const std::string_view bytes(reinterpret_cast<const char*>(text.data()), text.size() * sizeof(char16_t));
    std::size_t byte = bytes.find('\n');
    // A hit may be half of another character. U+010A at index 3 has the byte 0A at offset 6; 6 / 2
    // = 3, the unit there is no line feed, and the search goes on at byte 7.
    while (byte != std::string_view::npos && text[byte / sizeof(char16_t)] != u'\n')
        byte = bytes.find('\n', byte + 1);
    return byte == std::string_view::npos ? std::u16string_view::npos : byte / sizeof(char16_t);
}

} // namespace

// The default one stands for a closed stream: its descriptor is -1, and isLast is set, so Fill
// meets the end without touching the file.
struct vxIFStream::Source
{
    Source() = default;

    explicit Source(const vxstring& path)
        : file(path, platform::File::Access::Read), sizeAtFirst(file.GetSize()), isLast(false)
    {
    }

    void ReadBytes()
    {
        // What Decode couldn't use yet stays in front, and the new block goes behind it.
        const std::size_t kept = bytes.size();
        bytes.resize(kept + BlockSize);
        const std::size_t count = file.Read(bytes.data() + kept, BlockSize);
        bytes.resize(kept + count);
        // Only a block that isn't full counts as the last. A file of exactly 65536 bytes takes a
        // second read, which brings 0.
        isLast = count < BlockSize;
        // Somebody cuts the file off, and half a number looks like a whole one.
        if (isLast && file.GetSize() < sizeAtFirst)
            throw std::system_error(std::make_error_code(std::errc::io_error));
    }

    // For text files only. A binary one keeps the codec asBytes, and its first block is read by
    // Fill.
    void DetectEncoding()
    {
        ReadBytes();
        if (bytes.starts_with(Utf8Mark))
            throw vxmiscException(codes::Utf8NotSupported);
        const vxCodecvt& utf16 = *vxCodecvt::Find(Utf16Encoding);
        const bool isUtf16 = bytes.starts_with(utf16.GetByteOrderMark());
        codec = isUtf16 ? &utf16 : vxCodecvt::Find(AsciiEncoding);
        // An empty file is at its end as soon as it is open, so good() is false from the start.
        if (bytes.empty())
            state = std::ios_base::eofbit;
        bytes.erase(0, codec->GetByteOrderMark().size());
        Decode();
    }

    // Call it only when the old text is used up, since next starts again at 0. The codec can
    // declare the end too, and then Fill reads no more.
    void Decode()
    {
        const vxCodecvt::Progress progress = codec->Decode(bytes, isLast, text);
        next = 0;
        isLast = isLast || progress.ended;
        bytes.erase(0, progress.used);
    }

    /// Makes the next characters available. False, with the state that tells why, when there are none.
    bool Fill()
    {
        try
        {
            // A block may give no character at all, so this goes on until there is one or the file
            // ends.
            while (next == text.size() && !isLast)
            {
                ReadBytes();
                Decode();
            }
        }
        catch (const std::system_error&)
        {
            // The end bit stays unset, which lets callers tell a failed read from a finished one.
            // The cut-off that ReadBytes raises ends here too.
            state |= std::ios_base::badbit;
            return false;
        }
        if (next == text.size())
            state |= std::ios_base::eofbit;
        return next < text.size();
    }

    platform::File file{-1};
    std::uint64_t sizeAtFirst = 0;
    vxASCIICodecvt asBytes{vxASCIICodecvt::Content::Bytes};
    // Points into this very object, so a Source must not be copied or moved; the unique_ptr moves
    // only its address.
    const vxCodecvt* codec = &asBytes;
    std::string bytes;    ///< read and not yet decoded
    std::u16string text;  ///< decoded
    std::size_t next = 0; ///< the first character of the text that nobody has taken
    bool isLast = true;   ///< nothing follows in the file
    std::ios_base::iostate state = std::ios_base::goodbit;
};

vxIFStream::vxIFStream() : m_source(std::make_unique<Source>()) {}

vxIFStream::vxIFStream(const vxstring& path, std::ios_base::openmode mode) : vxIFStream()
{
    open(path, mode);
}

vxIFStream::~vxIFStream() = default;

void vxIFStream::open(const vxstring& path, std::ios_base::openmode mode)
{
    const bool isText = (mode & std::ios_base::binary) == 0;
    // Set before anything can fail, so each way out by an exception leaves the stream failed.
    // Success discards this state together with the old Source. A second open leaves the first
    // file open, but nothing more is read from it.
    m_source->state = std::ios_base::failbit;
    try
    {
        if (is_open())
            throw std::system_error(std::make_error_code(std::errc::device_or_resource_busy));
        auto source = std::make_unique<Source>(path);
        if (isText)
            source->DetectEncoding();
        m_source = std::move(source);
    }
    catch (const std::system_error& error)
    {
        if (isText)
            throw vxException(0, u"File: " + path + u" couldn't be opened." + vxstring(error.code().message()));
    }
}

void vxIFStream::close()
{
    // The state outlives the file: after reading to the end and closing, eof() still holds.
    const std::ios_base::iostate state = m_source->state;
    const bool wasOpen = is_open();
    m_source = std::make_unique<Source>();
    m_source->state = wasOpen ? state : state | std::ios_base::failbit;
}

bool vxIFStream::is_open() const noexcept
{
    return m_source->file.GetDescriptor() >= 0;
}

bool vxIFStream::IsOnlyOurs() const
{
    return is_open() && m_source->file.IsOnlyOurs();
}

bool vxIFStream::IsNarrow() const noexcept
{
    // A closed stream and a binary one use asBytes and so count as narrow.
    return m_source->codec != vxCodecvt::Find(Utf16Encoding);
}

std::optional<char16_t> vxIFStream::get()
{
    if (good() && m_source->Fill())
        return m_source->text[m_source->next++];
    m_source->state |= std::ios_base::failbit;
    return std::nullopt;
}

bool vxIFStream::GetLine(vxstring& line, std::size_t most)
{
    line.clear();
    while (good() && m_source->Fill())
    {
        const std::u16string_view rest = std::u16string_view(m_source->text).substr(m_source->next);
        const std::size_t end = FindLineFeed(rest);
        const std::size_t length = std::min(end, rest.size());
        // The line never grows beyond the most, so the difference can't wrap. With a most of 5 and
        // a line of 8, 5 are taken, the call fails, and next stays at the sixth. A line of exactly
        // 5 succeeds.
        const std::size_t taken = std::min(length, most - line.size());
        line += rest.substr(0, taken);
        m_source->next += taken;
        if (taken < length)
        {
            m_source->state |= std::ios_base::failbit;
            return false;
        }
        // The line goes on in the next block, or the file ends without a line feed; Fill finds out
        // which.
        if (end == std::u16string_view::npos)
            continue;
        ++m_source->next;
        return true;
    }
    // After "a\n" the second call finds nothing and fails, so a reading loop gets no extra empty
    // line. A last line without its line feed still succeeds, unless reading broke off.
    if (line.empty())
        m_source->state |= std::ios_base::failbit;
    return !fail();
}

bool vxIFStream::good() const noexcept
{
    return m_source->state == std::ios_base::goodbit;
}

bool vxIFStream::eof() const noexcept
{
    return (m_source->state & std::ios_base::eofbit) != 0;
}

bool vxIFStream::fail() const noexcept
{
    return (m_source->state & (std::ios_base::failbit | std::ios_base::badbit)) != 0;
}

} // namespace misc
