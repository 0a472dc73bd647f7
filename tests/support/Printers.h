/*
 * Tells GoogleTest how to show values in failed assertions. It calls PrintTo without a namespace,
 * so the overloads stand in the namespaces of the types they print. Enumerations and simple
 * records go through PrintPlain, which hands each field back to GoogleTest, so nested values find
 * their own printers. Classes with a form of their own are only declared here, and their printers
 * are templates, whose bodies need the full class just when they are used.
 */
#pragma once

// Every test program includes this file by itself (see CMakeLists.txt here): were it left to each test, one program
// could hold two ways to print the same type.

#include <gtest/gtest-printers.h>

#include <array>
#include <charconv>
#include <concepts>
#include <cstddef>
#include <ostream>
#include <string>
#include <type_traits>
#include <utility>

namespace tests
{

/// With all the digits that tell it from others: rounded ones would make different numbers look the same.
template <std::floating_point Number>
void PrintNumber(Number number, std::ostream* out)
{
    // The shortest text that reads back as the same number needs at most 24 characters for a
    // double, so 32 suffice. There is no closing zero, hence the length from the returned end.
    std::array<char, 32> text{};
    out->write(text.data(), std::to_chars(text.data(), text.data() + text.size(), number).ptr - text.data());
}

// Stands in for a field of unknown type while CountFields tries out initialisers. It is never
// really converted, so the operator needs no body.
struct Anything
{
    template <class T>
    operator T() const; // NOLINT: it stands for any field
};

// Adds one initialiser at a time until T no longer accepts them. For a record of two numbers, one
// and two compile and three do not, so the result is 2.
template <class T, class... Fields>
consteval std::size_t CountFields()
{
    if constexpr (requires { T{Fields{}..., Anything{}}; })
        return CountFields<T, Fields..., Anything>();
    else
        return sizeof...(Fields);
}

/// Records that are compared field by field, and enumerations. GoogleTest prints lists by itself.
template <class T>
concept Record = std::is_aggregate_v<T> && std::equality_comparable<T> && !requires { std::tuple_size<T>::value; } &&
                 !requires(const T& list) { list.begin(); } && CountFields<T>() >= 1 && CountFields<T>() <= 9;
// The limit of nine fields in Record matches the branches of PrintPlain, whose last one takes nine
// for granted. Raise both together.
template <class T>
concept Plain = std::is_enum_v<T> || Record<T>;

// A structured binding has to name exactly as many fields as there are, so each count has its own
// branch.
template <Plain T>
void PrintPlain(const T& value, std::ostream* out)
{
    const auto print = [out](const auto&... fields)
    {
        // The first field gets the brace and later ones the comma: 1 and 2 give {1, 2}. The fold
        // runs from left to right, which keeps the fields in order.
        const char* separator = "{";
        ((*out << std::exchange(separator, ", ") << testing::PrintToString(fields)), ...);
        *out << '}';
    };
    // The cast lets scoped enumerations through as well, which do not turn into numbers by
    // themselves.
    if constexpr (std::is_enum_v<T>)
        *out << "value " << static_cast<long long>(value);
    else if constexpr (CountFields<T>() == 1)
    {
        const auto& [a] = value;
        print(a);
    }
    else if constexpr (CountFields<T>() == 2)
    {
        const auto& [a, b] = value;
        print(a, b);
    }
    else if constexpr (CountFields<T>() == 3)
    {
        const auto& [a, b, c] = value;
        print(a, b, c);
    }
    else if constexpr (CountFields<T>() == 4)
    {
        const auto& [a, b, c, d] = value;
        print(a, b, c, d);
    }
    else if constexpr (CountFields<T>() == 5)
    {
        const auto& [a, b, c, d, e] = value;
        print(a, b, c, d, e);
    }
    else if constexpr (CountFields<T>() == 6)
    {
        const auto& [a, b, c, d, e, f] = value;
        print(a, b, c, d, e, f);
    }
    else if constexpr (CountFields<T>() == 7)
    {
        const auto& [a, b, c, d, e, f, g] = value;
        print(a, b, c, d, e, f, g);
    }
    else if constexpr (CountFields<T>() == 8)
    {
        const auto& [a, b, c, d, e, f, g, h] = value;
        print(a, b, c, d, e, f, g, h);
    }
    else
    {
        // Nine fields, as Plain lets no other count get here.
        const auto& [a, b, c, d, e, f, g, h, i] = value;
        print(a, b, c, d, e, f, g, h, i);
    }
}

} // namespace tests

namespace misc
{

// Names are enough for the constraints below, so programs that do not use these classes need not
// include them.
class vxstring;
class vxException;
class vxColor;
template <class T>
class vxAutoPointer;

template <tests::Plain T>
void PrintTo(const T& value, std::ostream* out)
{
    tests::PrintPlain(value, out);
}

// A plain function would need the whole class right here; as a template it waits until a colour is
// printed.
template <std::same_as<vxColor> Color>
void PrintTo(const Color& color, std::ostream* out)
{
    *out << "red " << color.GetRed() << ", green " << color.GetGreen() << ", blue " << color.GetBlue();
}

// Shows the address and not the object, so null pointers can be printed too.
template <class T>
void PrintTo(const vxAutoPointer<T>& pointer, std::ostream* out)
{
    *out << "pointer to " << static_cast<const void*>(pointer.Get());
}

/// What a failed assertion shows of a text. A template, so that programs without the base library can include it.
template <std::same_as<vxstring> Text>
void PrintTo(const Text& text, std::ostream* out)
{
    *out << '"' << text.ToAscii() << '"';
}

// Takes derived exceptions as well, where same_as would leave them out.
template <std::derived_from<vxException> Exception>
void PrintTo(const Exception& exception, std::ostream* out)
{
    *out << "exception " << exception.GetErrorCode() << " \"" << exception.GetMessageWithHistory().ToAscii() << '"';
}
} // namespace misc

namespace intersect
{

// Repeated for this namespace, as the lookup by argument would not find the one in misc.
template <tests::Plain T>
void PrintTo(const T& value, std::ostream* out)
{
    tests::PrintPlain(value, out);
}

} // namespace intersect

namespace post
{

template <tests::Plain T>
void PrintTo(const T& value, std::ostream* out)
{
    tests::PrintPlain(value, out);
}

} // namespace post

namespace cadcam
{

// Points, boxes and matrices have more specialised overloads below, which win even if such a type
// also counts as Plain.
template <tests::Plain T>
void PrintTo(const T& value, std::ostream* out)
{
    tests::PrintPlain(value, out);
}

class IntervalSet;
template <std::same_as<IntervalSet> Set>
void PrintTo(const Set& set, std::ostream* out)
{
    *out << testing::PrintToString(set.GetIntervals());
}

// These have to agree with the real declarations in their template parameters, or programs that
// include both will not compile.
template <class T>
struct vxTPoint2d;
template <class T>
struct vxTPoint3d;
template <class Point>
class BoundingBox;
template <class T, std::size_t Rows, std::size_t Columns>
class vxMatrix;

// PrintNumber takes floating-point coordinates only, so a point of whole numbers does not compile
// here.
template <class T>
void PrintTo(const vxTPoint2d<T>& point, std::ostream* out)
{
    *out << '(';
    tests::PrintNumber(point.x, out);
    *out << ", ";
    tests::PrintNumber(point.y, out);
    *out << ')';
}

template <class T>
void PrintTo(const vxTPoint3d<T>& point, std::ostream* out)
{
    *out << '(';
    tests::PrintNumber(point.x, out);
    *out << ", ";
    tests::PrintNumber(point.y, out);
    *out << ", ";
    tests::PrintNumber(point.z, out);
    *out << ')';
}

template <class Point>
void PrintTo(const BoundingBox<Point>& box, std::ostream* out)
{
    // Without this, a box that holds nothing would show its corners as if they were real.
    if (!box.IsInitialized())
    {
        *out << "empty box";
        return;
    }
    // Picks the overload for points of the plane or of space by the type of the corner.
    PrintTo(box.min, out);
    *out << " to ";
    PrintTo(box.max, out);
}

template <class T, std::size_t Rows, std::size_t Columns>
void PrintTo(const vxMatrix<T, Rows, Columns>& matrix, std::ostream* out)
{
    // Rows are parted by a bar: the identity of size 2 gives [1 0 | 0 1].
    for (std::size_t row = 0; row < Rows; ++row)
        for (std::size_t column = 0; column < Columns; ++column)
        {
            *out << (column > 0 ? " " : row > 0 ? " | " : "[");
            tests::PrintNumber(matrix(row, column), out);
        }
    *out << ']';
}

// As cadcam/debugging/describing.h has them, which is too much for programs that test other libraries.
template <class T>
class vx2dGeometry;
template <class T>
class vx3dGeometry;
template <class T>
class vxContainerMeshDefines;
// These have to stand above the last PrintTo, because a name with its namespace in front is looked
// up where the template is written, not where it is used.
template <class T>
std::string Describe(const vx2dGeometry<T>& curve);
template <class T>
std::string Describe(const vx3dGeometry<T>& curve);
template <class T>
std::string Describe(const vxContainerMeshDefines<T>& mesh);

/// Curves and meshes.
template <class Shape>
    requires requires(const Shape& shape) { cadcam::Describe(shape); }
// Classes derived from the bases above match too, since Describe deduces its parameter from the
// base.
void PrintTo(const Shape& shape, std::ostream* out)
{
    *out << cadcam::Describe(shape);
}

} // namespace cadcam
