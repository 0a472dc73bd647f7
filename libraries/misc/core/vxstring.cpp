/*
 * Builds the text from wide or narrow sources and joins texts; a null pointer or a count that
 * isn't positive leaves it empty.
 */
#include <misc/core/vxstring.h>

#include <platform/text.h>

namespace misc
{

vxstring::vxstring(const char16_t* text)
{
    if (text != nullptr)
        m_text = text;
}

vxstring::vxstring(const char16_t* text, int count)
{
    // In the cast a negative count would become a huge size, so it is sorted out before.
    if (text != nullptr && count > 0)
        m_text.assign(text, static_cast<std::size_t>(count));
}

vxstring::vxstring(const char* narrow)
{
    if (narrow != nullptr)
        m_text = platform::DecodeText(narrow);
}

vxstring::vxstring(const std::string& narrow) : vxstring(narrow.c_str()) {}

std::string vxstring::ToAscii() const
{
    return platform::EncodeUtf8(m_text);
}

vxstring vxstring::Mid(std::size_t position, std::size_t count) const
{
    return m_text.substr(position, count);
}

vxstring& vxstring::operator+=(std::u16string_view text)
{
    m_text += text;
    return *this;
}

vxstring vxstring::Join(std::u16string_view left, std::u16string_view right)
{
    std::u16string joined;
    // One allocation then holds both parts.
    joined.reserve(left.size() + right.size());
    joined += left;
    joined += right;
    return joined;
}

} // namespace misc
