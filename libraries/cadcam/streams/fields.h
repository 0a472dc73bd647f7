#pragma once

#include <cadcam/streams/streamversion.h>
#include <cadcam/values/vxMatrix.h>
#include <cadcam/values/vxTPoint2d.h>
#include <cadcam/values/vxTPoint3d.h>

#include <concepts>
#include <type_traits>

/// How records of binary files are described. Each kind has one list of its fields, in the order of the file, which
/// RecordWriter and RecordReader both go through:
///
///     void ListFields(auto& archive, cadcam::Record<Mounting> auto& mounting)
///     {
///         archive(mounting.mountPoint, mounting.object);
///         archive.Since(403, mounting.transfersStock); // the version that has brought it
///     }
///
/// The list stands in the namespace of the record or in this one. What can't be described so, such as a kind that only
/// the file knows, has a Write(RecordWriter&, const T&) and a Read(RecordReader&, T&) instead.
namespace cadcam
{

/// The record itself when it is read, and a constant one when it is written.
template <class T, class Kind>
concept Record = std::same_as<std::remove_const_t<T>, Kind>;

/// A field behind a getter and a setter.
template <class Object, class Getter, class Setter>
struct Property
{
    Object& object;
    Getter getter;
    Setter setter;
};
template <class Object, class Getter, class Setter>
Property(Object&, Getter, Setter) -> Property<Object, Getter, Setter>;

/// Lies in the file as it does in memory, so many of them are copied at once.
template <class T>
inline constexpr bool IsPlain = std::floating_point<T>;
template <class T>
inline constexpr bool IsPlain<vxTPoint2d<T>> = sizeof(vxTPoint2d<T>) == 2 * sizeof(T);
template <class T>
inline constexpr bool IsPlain<vxTPoint3d<T>> = sizeof(vxTPoint3d<T>) == 3 * sizeof(T);
template <class T>
inline constexpr bool IsPlain<vxMatrix<T, 4, 4>> = sizeof(vxMatrix<T, 4, 4>) == 16 * sizeof(T);

} // namespace cadcam
