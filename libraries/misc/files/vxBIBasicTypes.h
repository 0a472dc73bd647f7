#pragma once

#include <misc/core/vxstring.h>
#include <misc/files/BinaryFormat.h>
#include <misc/files/vxStdInputStream.h>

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
        : m_stream(&stream), m_file(dynamic_cast<vxStdInputStream*>(&stream)), m_format(format)
    {
    }
    vxBIBasicTypes(vxBinInputStream& stream, bool narrow, bool wideStrings, bool longSizes) noexcept
        : vxBIBasicTypes(stream, {.narrow = narrow, .wideStrings = wideStrings, .longSizes = longSizes})
    {
    }

    template <BasicValue T>
    vxBIBasicTypes& operator>>(T& value)
    {
        static_assert(!std::integral<T> || sizeof(T) <= 4, "ReadSize and ReadInt64 tell how many bytes are meant");
        if constexpr (std::same_as<T, bool>)
            value = ReadValue<unsigned char>() != 0;
        else if constexpr (std::same_as<T, int>)
            value = m_format.narrow ? ReadValue<std::int16_t>() : ReadValue<int>();
        else if constexpr (std::same_as<T, unsigned int>)
            value = m_format.narrow ? ReadValue<std::uint16_t>() : ReadValue<unsigned int>();
        else if constexpr (std::floating_point<T> && sizeof(T) >= sizeof(double))
            value = m_format.narrow ? RoundToSixDecimals(ReadValue<float>()) : ReadValue<double>();
        else
            value = ReadValue<T>();
        return *this;
    }

    /// When it raises, the text holds the characters that were there.
    vxBIBasicTypes& operator>>(vxstring& text);

    /// The same for texts whose characters have 2 bytes in every file.
    vxBIBasicTypes& operator>>(std::u16string& text);

    /// A count or an index, which has 4 bytes in old files.
    [[nodiscard]] std::size_t ReadSize();

    /// Always 8 bytes.
    [[nodiscard]] std::int64_t ReadInt64() { return ReadValue<std::int64_t>(); }

    /// The bytes come as they lie in the file.
    void ReadBytes(void* bytes, std::size_t count)
    {
        std::size_t read = count;
        if (m_file != nullptr)
            m_file->Read(static_cast<char*>(bytes), read);
        else
            m_stream->Read(static_cast<char*>(bytes), read);
        if (read != count)
            ThrowCutValue();
    }

    [[nodiscard]] vxBinInputStream& GetStream() const noexcept { return *m_stream; }

private:
    [[noreturn]] static void ThrowCutValue();
    static double RoundToSixDecimals(double value) noexcept;

    template <class T>
    T ReadValue()
    {
        T value;
        ReadBytes(&value, sizeof value);
        return value;
    }

    template <class Text>
    vxBIBasicTypes& ReadText(Text& text, bool isWide);

    vxBinInputStream* m_stream;
    vxStdInputStream* m_file; ///< the same, if it is one: then small values cost no call
    BinaryFormat m_format;
};

/// Both names stand for the one reader.
using vxCompilerBIBasicTypes = vxBIBasicTypes;

} // namespace misc
