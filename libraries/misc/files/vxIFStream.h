#pragma once

#include <misc/core/vxstring.h>

#include <ios>
#include <memory>
#include <optional>

namespace misc
{

/// Reads a text file. Two encodings exist: one byte for a character, and UTF-16 little endian, which a file announces
/// by its first two bytes. CR LF arrives as a line feed.
///
/// Opened with std::ios_base::binary, it gives the bytes as they are, each as one character.
class ROVAN_API vxIFStream
{
public:
    vxIFStream();

    /// Opens at once; see open.
    vxIFStream(const vxstring& path, std::ios_base::openmode mode);
    ~vxIFStream();

    /// Only std::ios_base::binary matters of the mode. Whatever fails, also that a file is open already, sets the fail
    /// state; for a text file it also raises.
    /// @throws vxException "File: ... couldn't be opened." and the system's reason
    /// @throws vxmiscException Utf8NotSupported for a file that begins with the mark of UTF-8
    void open(const vxstring& path, std::ios_base::openmode mode);
    void close();
    [[nodiscard]] bool is_open() const noexcept;

    /// Whether the open file is this user's or the administrator's, and only they and the user's group may write to it.
    [[nodiscard]] bool IsOnlyOurs() const;

    /// Whether each character stands for one byte of the file.
    [[nodiscard]] bool IsNarrow() const noexcept;

    /// Nothing at the end of the file, which then sets the end and fail states. Where reading fails, or somebody cuts
    /// the file off meanwhile, the end state stays unset.
    std::optional<char16_t> get();

    /// The next line without its line feed; the end state tells that the last one had none. False, with the fail state,
    /// when there is no line or when it is longer than the most that was asked for; that part of it is then in the
    /// text.
    bool GetLine(vxstring& line, std::size_t most = vxstring::npos);

    [[nodiscard]] bool good() const noexcept;
    [[nodiscard]] bool eof() const noexcept;
    [[nodiscard]] bool fail() const noexcept;
    explicit operator bool() const noexcept { return !fail(); }

private:
    struct Source;
    std::unique_ptr<Source> m_source;
};

} // namespace misc
