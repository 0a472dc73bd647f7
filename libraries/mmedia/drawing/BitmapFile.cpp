/*
 * Loads a bitmap file whole and notes where its pixels start, their size and kind, but only once
 * all rows are known to lie within the content.
 */
#include <mmedia/drawing/BitmapFile.h>

#include <platform/file.h>

#include <system_error>

using namespace mmedia;

namespace
{

constexpr std::size_t HeaderSize = 54;

// Copies the bytes, as fields needn't be aligned, and widens them for the sums below.
template <class Number>
std::uint64_t ReadNumber(const std::string& content, std::size_t position)
{
    Number number = 0;
    content.copy(reinterpret_cast<char*>(&number), sizeof number, position);
    return number;
}

// A file that can't be read gives an empty string, which the constructor rejects as too short.
std::string ReadFile(const misc::vxstring& path)
{
    try
    {
        platform::File file(path, platform::File::Access::Read);
        return platform::ReadRest(file, file.GetSize());
    }
    catch (const std::system_error&)
    {
        return {};
    }
}

} // namespace

BitmapFile::BitmapFile(const misc::vxstring& path) : m_content(ReadFile(path))
{
    constexpr std::uint64_t largestSide = 65536;
    const std::string& content = m_content;
    if (content.size() < HeaderSize)
        return;
    const std::uint64_t start = ReadNumber<std::uint32_t>(content, 10);
    const std::uint64_t width = ReadNumber<std::uint32_t>(content, 18);
    const std::uint64_t height = ReadNumber<std::uint32_t>(content, 22);
    const std::uint64_t bits = ReadNumber<std::uint16_t>(content, 28);
    const bool isPacked = ReadNumber<std::uint32_t>(content, 30) != 0;
    std::uint64_t colors = ReadNumber<std::uint32_t>(content, 46);
    // A negative height, read as unsigned, is far above the limit and refused too.
    if (width > largestSide || height > largestSide || (bits != 8 && bits != 24) || isPacked)
        return;
    if (bits == 8 && colors == 0)
        colors = 256;

    // A useless start is replaced by the end of the palette: 54 + 4 * 256 = 1078 for 256 colours.
    const bool hasStart = start >= HeaderSize && start < content.size();
    const std::uint64_t first = hasStart ? start : HeaderSize + 4 * colors;
    // Rows are padded to multiples of 4 bytes: 5 pixels of 24 bits take 16, not 15.
    const std::uint64_t rowSize = (width * bits / 8 + 3) / 4 * 4;
    if (first + rowSize * height > content.size())
        return;
    m_start = first;
    m_width = static_cast<std::int32_t>(width);
    m_height = static_cast<std::int32_t>(height);
    m_isGrey = bits == 8;
}
