/*
 * Reads colours out of the header of an STL file and makes such a header. Both directions share
 * the two words and the order, first colour, then material; the bytes are copied raw, not as
 * digits.
 */
#include <cadcam/stl/vxSTLColorInfo.h>

#include <algorithm>

namespace cadcam
{
namespace
{

constexpr std::string_view ColorWord = "COLOR=";
constexpr std::string_view MaterialWord = ",MATERIAL=";

/// Takes the word and the bytes behind it from the text, if it goes on with them.
template <std::size_t Size>
bool Take(std::string_view& text, std::string_view word, std::array<std::uint8_t, Size>& bytes) noexcept
{
    if (!text.starts_with(word) || text.size() < word.size() + Size)
        return false;
    text.remove_prefix(word.size());
    std::copy_n(text.begin(), Size, bytes.begin());
    text.remove_prefix(Size);
    return true;
}

} // namespace

vxSTLColorInfo ParseSTLHeader(std::string_view header) noexcept
{
    vxSTLColorInfo colors;
    // Without the word, find gives npos; cut to the size, it empties the header, and Take then
    // fails.
    header.remove_prefix(std::min(header.find(ColorWord), header.size()));
    colors.hasColor = Take(header, ColorWord, colors.color);
    colors.hasMaterial = colors.hasColor && Take(header, MaterialWord, colors.material);
    return colors;
}

std::string MakeSTLHeader(const vxSTLColorInfo& colors)
{
    if (!colors.hasColor)
        return "STL File";
    std::string header(ColorWord);
    header.append(colors.color.begin(), colors.color.end());
    if (colors.hasMaterial)
        header.append(MaterialWord).append(colors.material.begin(), colors.material.end());
    // At most 6 + 4 + 10 + 12 = 32 bytes, well within STLHeaderSize.
    return header;
}

} // namespace cadcam
