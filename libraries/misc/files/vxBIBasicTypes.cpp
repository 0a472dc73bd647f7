#include <misc/files/vxBIBasicTypes.h>

#include <misc/core/vxmiscException.h>

#include <algorithm>
#include <bit>
#include <cmath>
#include <iterator>

namespace misc
{

static_assert(std::endian::native == std::endian::little, "values are copied as they lie in memory");

vxBIBasicTypes& vxBIBasicTypes::operator>>(vxstring& text)
{
    return ReadText(text, m_format.wideStrings);
}

vxBIBasicTypes& vxBIBasicTypes::operator>>(std::u16string& text)
{
    return ReadText(text, true);
}

template <class Text>
vxBIBasicTypes& vxBIBasicTypes::ReadText(Text& text, bool isWide)
{
    const std::size_t width = isWide ? sizeof(char16_t) : 1;
    text.clear();

    // Block by block, so that a damaged length claims no memory for characters that never come.
    char16_t units[256];
    for (std::size_t missing = ReadSize(); missing > 0;)
    {
        const std::size_t wanted = std::min(missing, std::size(units)) * width;
        std::size_t bytes = wanted;
        m_stream->Read(reinterpret_cast<char*>(units), bytes);
        if (bytes > wanted)
            ThrowCutValue(); // a host may tell an error by -1
        const std::size_t count = bytes / width;
        if (!isWide)
        {
            const auto* const narrow = reinterpret_cast<const unsigned char*>(units);
            for (std::size_t index = count; index-- > 0;) // from the end, where nothing unread is overwritten
                units[index] = narrow[index];
        }
        text += std::u16string_view(units, count);
        if (count == 0 || bytes % width != 0)
            ThrowCutValue();
        missing -= count;
    }
    return *this;
}

std::size_t vxBIBasicTypes::ReadSize()
{
    if (m_format.longSizes)
        return ReadValue<std::uint64_t>();
    unsigned int size = 0;
    *this >> size;
    return size;
}

void vxBIBasicTypes::ThrowCutValue()
{
    throw vxmiscException(codes::UnexpectedEndOfLog);
}

/// A float widened to a double shows digits that nobody wrote: 0.1 would come back as 0.100000001490116.
double vxBIBasicTypes::RoundToSixDecimals(double value) noexcept
{
    const double scaled = 1e7 * value;
    return std::trunc((scaled + (value < 0 ? -5 : 5)) / 10) / 1e6;
}

} // namespace misc
