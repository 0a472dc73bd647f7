/*
 * Tells binary STL files from ASCII ones, reads both into a mesh and writes meshes in either form.
 * A read looks at the file's size, then at its first 160 bytes, and hands the content to the
 * parser that fits. Writing goes through WriteFile, which lends its stream to a callback and
 * commits it only after that has returned. Nothing is shared between calls: each opens the file
 * anew by its name.
 */
#include <cadcam/stl/vxTSTLTranslator.h>

#include <cadcam/stl/asciistl.h>
#include <cadcam/stl/binarystl.h>
#include <cadcam/stl/vxSTLParserException.h>

#include <misc/files/filesystem.h>
#include <misc/files/vxReplacingOutputStream.h>
#include <misc/files/vxStdInputStream.h>

#include <algorithm>
#include <string>
#include <string_view>

namespace cadcam
{
namespace
{

/// Up to that many bytes from the start of the file.
std::string ReadStart(const misc::vxFileName& fileName, std::size_t size)
{
    std::string bytes(size, '\0');
    misc::vxStdInputStream(fileName.GetFullPath()).Read(bytes.data(), size);
    // Cut to the size that Read leaves, so a shorter file gives a shorter string instead of one
    // padded with zeros. IsText needs this to notice a short file.
    bytes.resize(size);
    return bytes;
}

bool ContainsSTLKeyword(std::string_view text) noexcept
{
    constexpr std::string_view Keywords[] = {"solid", "facet", "normal", "outer", "loop", "vertex"};
    return std::ranges::any_of(Keywords,
                               [&](std::string_view word) { return text.find(word) != std::string_view::npos; });
}

/// Whether a zero stands where the highest byte of a binary file's count does. A text that ends before has no facets.
bool HasSmallCount(const std::string& start) noexcept
{
    // The count follows the header with its lowest byte first, so its fourth byte is zero below
    // 16777216 triangles. For 12 triangles the bytes are 12, 0, 0, 0.
    constexpr std::size_t HighestByte = STLHeaderSize + 3;
    return start.size() > HighestByte && start[HighestByte] == '\0';
}

/// Tells text from numbers by the start of a file.
bool IsText(const std::string& start, std::size_t wantedSize)
{
    // Many programs begin the header of a binary file with "solid", too. But text has no zero bytes.
    const bool beginsLikeText = start.starts_with("solid") || start.starts_with("SOLID") || start.starts_with('#');
    if (beginsLikeText && start.find('\0') == std::string::npos)
        return true;
    // The whole file is at hand here. The word "solid" alone doesn't prove text, as a binary
    // header may hold it too, so the count is asked as well.
    if (start.size() < wantedSize)
        return start.find("solid") != std::string::npos && !HasSmallCount(start);
    // The start has its full 160 bytes here, so the step over the header stays inside the string.
    return ContainsSTLKeyword(start.c_str() + STLHeaderSize); // up to a zero byte
}

template <class Write>
void WriteFile(const misc::vxFileName& fileName, Write write)
{
    const misc::vxstring path = fileName.GetFullPath();
    const auto open = [&path]
    {
        // Only the opening is inside the try, so errors from the callback or from Commit reach the
        // caller with their own text.
        try
        {
            return misc::vxReplacingOutputStream(path);
        }
        catch (const misc::vxException& error)
        {
            throw misc::vxException(0, u"Can not use " + misc::GetShownPath(path) + u" to write an STL file.", &error);
        }
    };
    misc::vxReplacingOutputStream stream = open();
    write(stream);
    stream.Commit();
}

} // namespace

template <class T, class Point, class Normal>
void vxTSTLTranslator<T, Point, Normal>::ReadSTLFile(const misc::vxFileName& fileName, Mesh& mesh,
                                                     vxSTLColorInfo& colors, bool useFileNormals, bool mergeVertices)
{
    const STLReadOptions options{.useFileNormals = useFileNormals, .mergeVertices = mergeVertices};
    const std::int64_t size = misc::GetFileSize(fileName.GetFullPath());
    if (size < 0)
        throw vxSTLParserException(codes::FileNotFound);
    if (size == 0)
        return;
    if (IsBinarySTLFile(fileName, true))
    {
        misc::vxStdInputStream stream(fileName.GetFullPath());
        colors = cadcam::ReadBinarySTL(stream, mesh, options);
        return;
    }
    ReadASCIISTL(ReadStart(fileName, static_cast<std::size_t>(size)), mesh, options);
    // Set only after the parser has succeeded; the other members of colors keep their values.
    colors.hasColor = false;
}

template <class T, class Point, class Normal>
void vxTSTLTranslator<T, Point, Normal>::ReadBinarySTL(misc::vxBinInputStream& stream, Mesh& mesh,
                                                       vxSTLColorInfo& colors)
{
    colors = cadcam::ReadBinarySTL(stream, mesh, {.useFileNormals = true, .mergeVertices = true});
}

template <class T, class Point, class Normal>
bool vxTSTLTranslator<T, Point, Normal>::IsBinarySTLFile(const misc::vxFileName& fileName, bool checkSize)
{
    constexpr std::size_t StartSize = 160;
    const std::int64_t size = misc::GetFileSize(fileName.GetFullPath());
    if (size <= 0)
        return false;
    const std::string start = ReadStart(fileName, StartSize);
    // The size is asked first, so a file that passes counts as binary even if its header begins
    // with "solid".
    if (IsBinarySTLSize(start, static_cast<std::uint64_t>(size)))
        return true;
    if (IsText(start, StartSize))
        return false;
    // Neither the size nor the text fits. Without the check such a file counts as binary.
    if (checkSize)
        throw vxSTLParserException(codes::InvalidSTLFormat);
    return true;
}

template <class T, class Point, class Normal>
void vxTSTLTranslator<T, Point, Normal>::WriteSTLFile(const misc::vxFileName& fileName, const Mesh& mesh,
                                                      const vxSTLColorInfo& colors)
{
    WriteFile(fileName, [&](auto& stream) { WriteBinarySTL(stream, mesh, MakeSTLHeader(colors)); });
}

template <class T, class Point, class Normal>
void vxTSTLTranslator<T, Point, Normal>::WriteSTLFile(const misc::vxFileName& fileName, const Mesh& mesh, bool binary,
                                                      bool keepHeader)
{
    if (!binary)
    {
        WriteFile(fileName, [&](auto& stream) { WriteASCIISTL(stream, mesh); });
        return;
    }
    const bool hasHeader = keepHeader && misc::FileExists(fileName.GetFullPath());
    // Has to be read before WriteFile replaces the file it comes from. Without an old file the
    // header is the one for no colours.
    const std::string header = hasHeader ? ReadStart(fileName, STLHeaderSize) : MakeSTLHeader({});
    WriteFile(fileName, [&](auto& stream) { WriteBinarySTL(stream, mesh, header); });
}

// The definitions above are visible only here, so another T needs such a line too, or it won't
// link.
template class vxTSTLTranslator<float>;

} // namespace cadcam
