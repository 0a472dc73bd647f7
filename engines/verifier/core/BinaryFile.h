#pragma once

#include <misc/core/vxException.h>
#include <misc/files/vxBinInputStream.h>
#include <misc/files/vxBinOutputStream.h>
#include <misc/pack/Deflater.h>

#include <type_traits>
#include <vector>

namespace verifier
{

/// What can be written as it lies in memory: numbers, and records of them without gaps.
template <class T>
concept PlainValue = std::is_trivially_copyable_v<T> && !std::is_pointer_v<T>;

class BinaryWriter
{
public:
    explicit BinaryWriter(misc::vxBinOutputStream& stream) noexcept : m_stream(stream) {}

    template <PlainValue T>
    void Write(const T& value)
    {
        WriteBytes(&value, sizeof value);
    }

    template <PlainValue T>
    void WriteList(const std::vector<T>& values)
    {
        Write(std::uint64_t{values.size()});
        WriteBytes(values.data(), values.size() * sizeof(T));
    }

    /// The checksum is that of all that was written before.
    void WriteChecksum()
    {
        const std::uint32_t checksum = m_checksum; // which changes with every byte
        Write(checksum);
    }

private:
    void WriteBytes(const void* bytes, std::size_t count)
    {
        if (count == 0) // an empty list has no bytes to point to
            return;
        m_checksum = pack::GetChecksum(bytes, count, m_checksum);
        m_stream.Write(bytes, count);
    }

    misc::vxBinOutputStream& m_stream;
    std::uint32_t m_checksum = 0;
};

class BinaryReader
{
public:
    explicit BinaryReader(misc::vxBinInputStream& stream) noexcept : m_stream(stream) {}

    [[noreturn]] static void Fail() { throw misc::vxException(0, u"The stock file is damaged"); }
    static void Require(bool condition)
    {
        if (!condition)
            Fail();
    }

    template <PlainValue T>
    [[nodiscard]] T Read()
    {
        T value;
        ReadBytes(&value, sizeof value);
        return value;
    }

    /// Takes no more memory than there are bytes in the file, whatever the count says.
    template <PlainValue T>
    [[nodiscard]] std::vector<T> ReadList()
    {
        constexpr std::uint64_t atATime = (std::uint64_t{1} << 20) / sizeof(T);
        std::vector<T> values;
        for (std::uint64_t left = Read<std::uint64_t>(); left > 0;)
        {
            const std::uint64_t count = std::min(left, atATime);
            const std::size_t first = values.size();
            values.resize(first + count);
            ReadBytes(&values[first], count * sizeof(T));
            left -= count;
        }
        return values;
    }

    /// @throws misc::vxException when what was read before isn't what was written
    void CheckChecksum()
    {
        const std::uint32_t expected = m_checksum;
        Require(Read<std::uint32_t>() == expected);
    }

private:
    void ReadBytes(void* bytes, std::size_t size)
    {
        if (size == 0)
            return;
        std::size_t count = size;
        m_stream.Read(static_cast<char*>(bytes), count);
        Require(count == size);
        m_checksum = pack::GetChecksum(bytes, size, m_checksum);
    }

    misc::vxBinInputStream& m_stream;
    std::uint32_t m_checksum = 0;
};

}
