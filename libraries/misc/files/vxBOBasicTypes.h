#pragma once

#include <misc/core/vxstring.h>
#include <misc/files/BinaryFormat.h>
#include <misc/files/vxReplacingOutputStream.h>

#include <concepts>
#include <cstdint>
#include <type_traits>

namespace misc
{

/// Writes basic values one behind the other, without padding, the lowest byte first. vxBIBasicTypes reads them.
class ROVAN_API vxBOBasicTypes
{
public:
    /// The stream must live longer than the writer.
    /// @param narrow writes 2 bytes for an int and 4 for a double
    explicit vxBOBasicTypes(vxBinOutputStream& stream, bool narrow = false) noexcept
        : m_stream(&stream), m_file(dynamic_cast<vxReplacingOutputStream*>(&stream)), m_narrow(narrow)
    {
    }

    /// An enumeration is written as an int. Sizes and other integers of 64 bits have 8 bytes.
    template <class T>
        requires BasicValue<T> || std::is_enum_v<T>
    vxBOBasicTypes& operator<<(T value)
    {
        if constexpr (std::is_enum_v<T>)
            return *this << static_cast<int>(value);
        else if constexpr (std::same_as<T, int> || std::same_as<T, unsigned int>)
            return m_narrow ? WriteValue(static_cast<std::uint16_t>(value)) : WriteValue(value);
        else if constexpr (std::floating_point<T> && sizeof(T) >= sizeof(double))
            return m_narrow ? WriteValue(static_cast<float>(value)) : WriteValue(static_cast<double>(value));
        else
            return WriteValue(value);
    }

    vxBOBasicTypes& operator<<(const vxstring& text)
    {
        *this << std::uint64_t{text.size()};
        WriteBytes(text.c_str(), text.size() * sizeof(char16_t));
        return *this;
    }

    /// The bytes go as they lie in memory.
    void WriteBytes(const void* bytes, std::size_t count)
    {
        if (m_file != nullptr)
            m_file->Write(static_cast<const char*>(bytes), count);
        else
            m_stream->Write(bytes, count);
    }

    [[nodiscard]] vxBinOutputStream& GetStream() const noexcept { return *m_stream; }

private:
    template <class T>
    vxBOBasicTypes& WriteValue(T value)
    {
        WriteBytes(&value, sizeof value);
        return *this;
    }

    vxBinOutputStream* m_stream;
    vxReplacingOutputStream* m_file; ///< the same, if it is one: then small values cost no call
    bool m_narrow;
};

} // namespace misc
