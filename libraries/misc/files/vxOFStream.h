#pragma once

#include <misc/core/vxstring.h>
#include <misc/files/vxCodecvt.h>

#include <cstdint>
#include <ios>
#include <memory>

namespace misc
{

/// Writes a text file in place; a line feed is written as CR LF. All failures show in the state, none raises.
///
/// Opened with std::ios_base::binary, it writes each character up to 255 as that byte and no mark.
/// To replace a file that a user would miss, take ReplaceTextFile instead.
class ROVAN_API vxOFStream
{
public:
    vxOFStream();

    /// Opens at once; see open.
    vxOFStream(const vxstring& path, std::ios_base::openmode mode, int encoding = AsciiEncoding);

    /// Writes what is still in the buffer; only close tells whether that worked.
    ~vxOFStream();

    /// Creates the file, or empties it unless the mode says std::ios_base::app; with std::ios_base::in it must exist
    /// and is written over from its start. The mark of the encoding is not appended to a file that has content.
    void open(const vxstring& path, std::ios_base::openmode mode, int encoding = AsciiEncoding);
    void close();
    [[nodiscard]] bool is_open() const noexcept;

    vxOFStream& operator<<(const vxstring& text);
    vxOFStream& operator<<(const char16_t* text) { return *this << vxstring(text); }
    vxOFStream& put(char16_t character);

    /// Each byte as the character of its value, so the bytes as they are in binary mode.
    vxOFStream& write(const char* bytes, std::size_t count);
    vxOFStream& flush();

    /// In bytes, with those that are still in the buffer; 0 without a file.
    [[nodiscard]] std::uint64_t GetLength();

    [[nodiscard]] bool good() const noexcept;
    [[nodiscard]] bool fail() const noexcept;
    explicit operator bool() const noexcept { return !fail(); }

private:
    struct Target;
    std::unique_ptr<Target> m_target;
};

} // namespace misc
