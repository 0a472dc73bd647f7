#pragma once

#include <cadcam/streams/LostData.h>
#include <cadcam/streams/MeshTables.h>
#include <cadcam/streams/fields.h>

#include <misc/core/vxAutoPointer.h>
#include <misc/core/vxColor.h>
#include <misc/files/vxBIBasicTypes.h>

#include <algorithm>
#include <functional>
#include <map>
#include <optional>
#include <span>
#include <utility>
#include <vector>

namespace cadcam
{

/// Reads records as files of all versions hold them. fields.h tells how they are described. A field that the file lacks
/// keeps its value.
///
/// Lists grow with what is read, so that a damaged count claims no memory for what never comes. Copies go
/// on in the same stream and know the meshes that were read.
class RecordReader
{
public:
    static constexpr bool IsReading = true;

    /// The stream must live longer.
    /// @throws misc::vxException 2335 for a version that can't be read
    explicit RecordReader(misc::vxBinInputStream& stream, std::uint32_t version = NewestStreamVersion,
                          misc::BinaryFormat format = {})
        : m_reader(stream, format), m_format(format), m_version(version)
    {
        CheckStreamVersion(version);
    }

    /// Fields, or Property.
    template <class... Fields>
    void operator()(Fields&&... fields)
    {
        (ReadField(fields), ...);
    }

    template <class... Fields>
    void Since(std::uint32_t version, Fields&&... fields)
    {
        if (IsSince(version))
            (ReadField(fields), ...);
    }

    /// Version 921 lacks what its neighbours have.
    template <class... Fields>
    void SinceButNot921(std::uint32_t version, Fields&&... fields)
    {
        if (IsSinceButNot921(version))
            (ReadField(fields), ...);
    }

    [[nodiscard]] bool IsSince(std::uint32_t version) const noexcept { return m_version >= version; }
    [[nodiscard]] bool IsSinceButNot921(std::uint32_t version) const noexcept
    {
        return m_version >= version && m_version != 921;
    }

    /// Passes over a field that only the versions from the first to the last one have.
    template <class Field>
    void Drop(std::uint32_t first, std::uint32_t last)
    {
        if (m_version >= first && m_version <= last)
            static_cast<void>(Take<Field>());
    }

    template <class T>
    [[nodiscard]] T Take()
    {
        T value{};
        ReadField(value);
        return value;
    }

    /// As they lie in memory, without their count.
    template <class T>
        requires IsPlain<T>
    void ReadPlain(std::span<T> values)
    {
        if (!values.empty())
            m_reader.ReadBytes(values.data(), values.size_bytes());
    }

    [[nodiscard]] std::uint32_t GetVersion() const noexcept { return m_version; }
    [[nodiscard]] const misc::BinaryFormat& GetFormat() const noexcept { return m_format; }
    [[nodiscard]] misc::vxBIBasicTypes& GetBasicReader() noexcept { return m_reader; }
    [[nodiscard]] ReadMeshes& GetMeshes() const { return *m_meshes; }

    /// Gets an entry for each thing that was read otherwise than it had been written.
    [[nodiscard]] std::vector<LostData>& GetLostData() const { return *m_lostData; }

private:
    template <class T>
    void ReadField(T& value)
    {
        if constexpr (std::same_as<T, std::size_t>)
            value = m_reader.ReadSize();
        else if constexpr (std::is_enum_v<T>)
            value = static_cast<T>(Take<std::int32_t>());
        else if constexpr (misc::BasicValue<T> || std::same_as<T, misc::vxstring>)
            m_reader >> value;
        else if constexpr (IsPlain<T>)
            ReadPlain(std::span<T>(&value, 1));
        else if constexpr (requires { Read(*this, value); })
            Read(*this, value);
        else if constexpr (requires { value.push_back({}); })
            ReadList(value);
        else
            ListFields(*this, value);
    }

    template <class Object, class Getter, class Setter>
    void ReadField(Property<Object, Getter, Setter>& property)
    {
        using Value = std::remove_cvref_t<std::invoke_result_t<Getter, Object&>>;
        std::invoke(property.setter, property.object, Take<Value>());
    }

    template <class First, class Second>
    void ReadField(std::pair<First, Second>& pair)
    {
        ReadField(pair.first);
        ReadField(pair.second);
    }

    void ReadField(misc::vxColor& color)
    {
        float components[3];
        ReadPlain(std::span<float>(components));
        color = misc::vxColor(components[0], components[1], components[2]);
    }

    template <class T>
    void ReadField(std::optional<T>& value)
    {
        value.reset();
        if (Take<bool>())
            value = Take<T>();
    }

    /// The last one counts of several entries with one key.
    template <class Key, class Value>
    void ReadField(std::map<Key, Value>& map)
    {
        map.clear();
        for (std::size_t missing = m_reader.ReadSize(); missing > 0; --missing)
        {
            const auto key = Take<Key>();
            const auto value = Take<std::remove_const_t<Value>>();
            map.erase(key);
            map.emplace_hint(map.end(), key, value);
        }
    }

    /// Room for a long list at once, as far as the file can hold what its count says.
    template <class List>
    void Reserve(List& values, std::size_t count)
    {
        constexpr std::size_t LongList = 4096;
        if constexpr (requires { values.reserve(count); })
            if (count > LongList)
                values.reserve(
                    std::min<std::size_t>(count, m_reader.GetStream().GetLength() / sizeof(typename List::value_type)));
    }

    template <class List>
    void ReadList(List& values)
    {
        using Value = typename List::value_type;
        values.clear();
        std::size_t missing = m_reader.ReadSize();
        Reserve(values, missing);
        if constexpr (IsPlain<Value>)
        {
            constexpr std::size_t BlockSize = (1 << 20) / sizeof(Value);
            while (missing > 0)
            {
                const std::size_t count = std::min(missing, BlockSize);
                values.resize(values.size() + count);
                ReadPlain(std::span<Value>(values).last(count));
                missing -= count;
            }
        }
        else
            for (; missing > 0; --missing)
                ReadField(values.emplace_back());
    }

    misc::vxBIBasicTypes m_reader;
    misc::BinaryFormat m_format;
    std::uint32_t m_version;
    misc::vxAutoPointer<ReadMeshes> m_meshes = misc::MakeAutoPointer<ReadMeshes>();
    misc::vxAutoPointer<std::vector<LostData>> m_lostData = misc::MakeAutoPointer<std::vector<LostData>>();
};

} // namespace cadcam
