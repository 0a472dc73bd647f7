#pragma once

// Every test program includes this file by itself (see CMakeLists.txt here): were it left to each test, one program
// could hold two ways to print the same type.

#include <array>
#include <charconv>
#include <concepts>
#include <cstddef>
#include <ostream>
#include <string>

namespace misc
{

class vxstring;
class vxException;

/// What a failed assertion shows of a text. A template, so that programs without the base library can include it.
template <std::same_as<vxstring> Text>
void PrintTo(const Text& text, std::ostream* out)
{
    *out << '"' << text.ToAscii() << '"';
}

template <std::derived_from<vxException> Exception>
void PrintTo(const Exception& exception, std::ostream* out)
{
    *out << "exception " << exception.GetErrorCode() << " \"" << exception.GetMessageWithHistory().ToAscii() << '"';
}
} // namespace misc

namespace tests
{

/// With all the digits that tell it from others: rounded ones would make different numbers look the same.
template <std::floating_point Number>
void PrintNumber(Number number, std::ostream* out)
{
    std::array<char, 32> text{};
    out->write(text.data(), std::to_chars(text.data(), text.data() + text.size(), number).ptr - text.data());
}

} // namespace tests

namespace cadcam
{

template <class T>
struct vxTPoint2d;
template <class T>
struct vxTPoint3d;
template <class Point>
class BoundingBox;
template <class T, std::size_t Rows, std::size_t Columns>
class vxMatrix;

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
    if (!box.IsInitialized())
    {
        *out << "empty box";
        return;
    }
    PrintTo(box.min, out);
    *out << " to ";
    PrintTo(box.max, out);
}

template <class T, std::size_t Rows, std::size_t Columns>
void PrintTo(const vxMatrix<T, Rows, Columns>& matrix, std::ostream* out)
{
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
template <class T>
std::string Describe(const vx2dGeometry<T>& curve);
template <class T>
std::string Describe(const vx3dGeometry<T>& curve);
template <class T>
std::string Describe(const vxContainerMeshDefines<T>& mesh);

/// Curves and meshes.
template <class Shape>
    requires requires(const Shape& shape) { cadcam::Describe(shape); }
void PrintTo(const Shape& shape, std::ostream* out)
{
    *out << cadcam::Describe(shape);
}

} // namespace cadcam
