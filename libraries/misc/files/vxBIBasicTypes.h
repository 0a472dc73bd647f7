#pragma once

#include <misc/core/vxstring.h>
#include <misc/files/BinaryFormat.h>
#include <misc/files/vxBinInputStream.h>

#include <concepts>
#include <cstdint>
#include <string>

namespace misc
{

/// Reads the values that vxBOBasicTypes has written, the lowest byte first. It buffers nothing, so several
/// readers may take turns on one stream.
///  All reads raise vxmiscException UnexpectedEndOfLog when the stream ends inside a value; at the very end the stream
/// itself raises.
class ROVAN_API vxBIBasicTypes
{
public:
    /// The stream must live longer than the reader.
    explicit vxBIBasicTypes(vxBinInputStream& stream, BinaryFormat format = {}) noexcept
        : m_stream(&stream), m_format(format)
    {
    }

    template <BasicValue T>
    vxBIBasicTypes& operator>>(T& value)
    {
        static_assert(!std::integral<T> || sizeof(T) <= 4, "ReadSize and ReadInt64 tell how many bytes are meant");
        if constexpr (std::same_as<T, bool>)
            value = ReadBytes<unsigned char>() != 0;
        else if constexpr (std::same_as<T, int>)
            value = m_format.narrow ? ReadBytes<std::int16_t>() : ReadBytes<int>();
        else if constexpr (std::same_as<T, unsigned int>)
            value = m_format.narrow ? ReadBytes<std::uint16_t>() : ReadBytes<unsigned int>();
        else if constexpr (std::floating_point<T> && sizeof(T) >= sizeof(double))
            value = m_format.narrow ? RoundToSixDecimals(ReadBytes<float>()) : ReadBytes<double>();
        else
            value = ReadBytes<T>();
        return *this;
    }

    /// When it raises, the text holds the characters that were there.
    vxBIBasicTypes& operator>>(vxstring& text);

    /// The same for texts whose characters have 2 bytes in every file.
    vxBIBasicTypes& operator>>(std::u16string& text);

    /// A count or an index, which has 4 bytes in old files.
    [[nodiscard]] std::size_t ReadSize();

    /// Always 8 bytes.
    [[nodiscard]] std::int64_t ReadInt64() { return ReadBytes<std::int64_t>(); }

    [[nodiscard]] vxBinInputStream& GetStream() const noexcept { return *m_stream; }

private:
    [[noreturn]] static void ThrowCutValue();
    static double RoundToSixDecimals(double value) noexcept;

    template <class T>
    T ReadBytes()
    {
        T value;
        std::size_t count = sizeof value;
        m_stream->Read(reinterpret_cast<char*>(&value), count);
        if (count != sizeof value)
            ThrowCutValue();
        return value;
    }

    template <class Text>
    vxBIBasicTypes& ReadText(Text& text, bool isWide);

    vxBinInputStream* m_stream;
    BinaryFormat m_format;
};

/// Both names stand for the one reader.
using vxCompilerBIBasicTypes = vxBIBasicTypes;

} // namespace misc
