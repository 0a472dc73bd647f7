#pragma once

#include <cadcam/streams/RecordReader.h>
#include <cadcam/streams/RecordWriter.h>

namespace post
{

/// A value that has one byte in the file.
template <class Enum>
struct ByteEnum
{
    Enum& value;
};
template <class Enum>
ByteEnum(Enum&) -> ByteEnum<Enum>;

template <class Enum>
void Write(cadcam::RecordWriter& writer, const ByteEnum<Enum>& field)
{
    writer(static_cast<char>(field.value));
}
template <class Enum>
void Read(cadcam::RecordReader& reader, ByteEnum<Enum>& field)
{
    field.value = static_cast<Enum>(static_cast<signed char>(reader.Take<char>()));
}

} // namespace post
