#pragma once

// Every test program includes this file by itself (see CMakeLists.txt here): were it left to each test, one program
// could hold two ways to print the same type.

#include <concepts>
#include <ostream>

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

namespace cadcam
{

template <class T>
struct vxTPoint2d;
template <class T>
struct vxTPoint3d;

template <class T>
void PrintTo(const vxTPoint2d<T>& point, std::ostream* out)
{
    *out << '(' << point.x << ", " << point.y << ')';
}

template <class T>
void PrintTo(const vxTPoint3d<T>& point, std::ostream* out)
{
    *out << '(' << point.x << ", " << point.y << ", " << point.z << ')';
}

} // namespace cadcam
