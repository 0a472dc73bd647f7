#pragma once

#include <platform/export.h>

#include <cstddef>
#include <string>
#include <string_view>

namespace misc
{

/// How a text file stores its characters.
enum TextEncoding : int
{
    AsciiEncoding = 0, ///< one byte each; a character above 255 can't be written
    Utf16Encoding = 1  ///< UTF-16 little endian behind the mark FF FE
};

} // namespace misc

/// Turns the characters of a text file into bytes and back. In the file a line ends in CR LF, in the text in a line
/// feed. It keeps nothing between calls, so one serves any number of files.
class ROVAN_API vxCodecvt
{
public:
    /// Null when no encoding has this number.
    [[nodiscard]] static const vxCodecvt* Find(int encoding) noexcept;

    /// The bytes at the start of a file by which the encoding is known; none where there are no such.
    [[nodiscard]] virtual std::string_view GetByteOrderMark() const noexcept = 0;

    struct Progress
    {
        std::size_t used = 0; ///< bytes; the others make sense only together with those that follow
        bool ended = false;   ///< the text is over, whatever follows
    };

    /// Replaces the text by the characters of the bytes.
    /// @param isLast whether the file ends with these bytes; then all of them are used
    virtual Progress Decode(std::string_view bytes, bool isLast, std::u16string& text) const = 0;

    /// Appends the bytes of the text. False when it came to a character that can't be written; those before it are.
    virtual bool Encode(std::u16string_view text, std::string& bytes) const = 0;

protected:
    ~vxCodecvt() = default; // trivial, since a log may still be written when the process ends
};
