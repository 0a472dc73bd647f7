/*
 * Writes values to a binary stream in the order of the call and chooses the form of each by its
 * type. It offers the same calls as RecordReader, so one ListFields can describe a record for both
 * directions. The versions passed along are ignored, because the newest layout has the fields of
 * Since and lacks those of Drop.
 */
#pragma once

#include <cadcam/streams/MeshTables.h>
#include <cadcam/streams/fields.h>

#include <misc/core/vxAutoPointer.h>
#include <misc/core/vxColor.h>
#include <misc/files/vxBOBasicTypes.h>

#include <functional>
#include <optional>
#include <ranges>
#include <span>
#include <utility>

namespace cadcam
{

/// Writes records in their newest layout. fields.h tells how they are described. Copies go on in the same stream and
/// know the meshes that it has.
class RecordWriter
{
public:
    static constexpr bool IsReading = false;

    /// The stream must live longer.
    explicit RecordWriter(misc::vxBinOutputStream& stream) : m_writer(stream) {}

    template <class... Fields>
    void operator()(const Fields&... fields)
    {
        (WriteField(fields), ...);
    }

    template <class... Fields>
    void Since(std::uint32_t /*version*/, const Fields&... fields)
    {
        (WriteField(fields), ...);
    }

    /// Version 921 lacks what its neighbours have.
    template <class... Fields>
    void SinceButNot921(std::uint32_t /*version*/, const Fields&... fields)
    {
        (WriteField(fields), ...);
    }

    // True for any version, so code that branches on it takes the same path as Since does here.
    [[nodiscard]] static constexpr bool IsSince(std::uint32_t /*version*/) noexcept { return true; }
    [[nodiscard]] static constexpr bool IsSinceButNot921(std::uint32_t /*version*/) noexcept { return true; }

    /// A field that only old files have.
    template <class Field>
    void Drop(std::uint32_t /*first*/, std::uint32_t /*last*/)
    {
    }

    /// As they lie in memory, without their count.
    template <class T>
        requires IsPlain<T>
    void WritePlain(std::span<const T> values)
    {
        m_writer.WriteBytes(values.data(), values.size_bytes());
    }

    [[nodiscard]] static constexpr std::uint32_t GetVersion() noexcept { return NewestStreamVersion; }
    [[nodiscard]] misc::vxBinOutputStream& GetStream() const noexcept { return m_writer.GetStream(); }
    [[nodiscard]] WrittenMeshes& GetMeshes() const { return *m_meshes; }

private:
    template <class T>
    void WriteField(const T& value)
    {
        // The first branch that fits wins, so their order is part of the format: a plain struct
        // goes out as raw bytes even if it has a Write of its own, and a list with its own Write
        // doesn't get the count of WriteAll. RecordReader has to choose the matching form.
        if constexpr (misc::BasicValue<T> || std::is_enum_v<T> || std::same_as<T, misc::vxstring>)
            m_writer << value;
        else if constexpr (IsPlain<T>)
            WritePlain(std::span<const T>(&value, 1));
        else if constexpr (requires { Write(*this, value); })
            Write(*this, value);
        else if constexpr (std::ranges::sized_range<T>)
            WriteAll(value);
        else
            ListFields(*this, value);
    }

    template <class Object, class Getter, class Setter>
    void WriteField(const Property<Object, Getter, Setter>& property)
    {
        WriteField(std::invoke(property.getter, property.object));
    }

    template <class First, class Second>
    void WriteField(const std::pair<First, Second>& pair)
    {
        WriteField(pair.first);
        WriteField(pair.second);
    }

    template <class T>
    void WriteField(const std::optional<T>& value)
    {
        // An empty optional takes up just this flag; the reader asks for a value only after a
        // true.
        m_writer << value.has_value();
        if (value)
            WriteField(*value);
    }

    void WriteField(const misc::vxColor& color) { (*this)(color.GetRed(), color.GetGreen(), color.GetBlue()); }

    template <class List>
    void WriteAll(const List& values)
    {
        // The count has 64 bits whatever the width of size_t.
        m_writer << std::uint64_t{values.size()};
        // Plain values that lie side by side go out as one block. Others, such as the pairs of a
        // map, pass through WriteField one by one.
        if constexpr (std::ranges::contiguous_range<List> && IsPlain<std::ranges::range_value_t<List>>)
            WritePlain(std::span(std::as_const(values)));
        else
            for (const auto& value : values)
                WriteField(value);
    }

    misc::vxBOBasicTypes m_writer;
    // Held by pointer so that copies of the writer share one table. With a table each, two
    // different meshes in one stream could get the same number.
    misc::vxAutoPointer<WrittenMeshes> m_meshes = misc::MakeAutoPointer<WrittenMeshes>();
};

} // namespace cadcam
