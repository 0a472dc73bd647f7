#include <misc/messages/MessageTexts.h>

#include <misc/core/numbertext.h>
#include <misc/core/vxException.h>
#include <misc/core/vxTokenizer.h>

namespace misc
{
namespace
{

std::vector<vxstring> Split(const vxstring& line, const char16_t* delimiters, const char16_t* quotes = u"")
{
    vxTokenizer tokenizer(delimiters, quotes, true);
    tokenizer.Tokenize(line);
    return tokenizer.GetTokens();
}

} // namespace

const vxstring* FindText(const MessageTexts& texts, const vxstring& section, std::uint32_t number)
{
    const auto numbers = texts.find(section);
    if (numbers == texts.end())
        return nullptr;
    const auto text = numbers->second.find(number);
    return text != numbers->second.end() ? &text->second : nullptr;
}

MessageTextReader::MessageTextReader(MessageTexts& texts, vxstring fileName, Menus menus)
    : m_texts(texts), m_fileName(std::move(fileName)), m_menus(menus)
{
}

void MessageTextReader::ReadLine(vxstring line)
{
    ++m_lineNumber;
    line.resize(line.View().find_last_not_of(u" \t\r") + 1);
    if (line.empty() || line[0] == u'(')
        return;
    try
    {
        Read(line);
    }
    catch (const vxException&)
    {
        throw vxException(
            0, u"Parse exception in file: " + m_fileName + u" at line " + ToString(m_lineNumber) + u" (" + line + u")");
    }
}

void MessageTextReader::Read(const vxstring& line)
{
    if (m_menus == Menus::Skipped && SkipMenu(line))
        return;
    if (line[0] == u'[' && line.find(u"]") != vxstring::npos)
    {
        const std::vector<vxstring> names = Split(line, u" \t[]");
        if (names.empty())
            throw vxException(0, u"A section needs a name.");
        m_section = names[0];
        return;
    }
    const std::vector<vxstring> parts = Split(line, u" \t.", u"\"");
    const std::uint32_t number = FromString<std::uint32_t>(parts.empty() ? vxstring() : parts[0]);
    m_texts[m_section][number] = parts.size() > 1 ? parts[1] : vxstring();
}

bool MessageTextReader::SkipMenu(const vxstring& line)
{
    if (m_openMenu != 0)
    {
        if (line.View().back() == u'}')
            m_openMenu = 0;
        return true;
    }
    if (line.find(u"{") == vxstring::npos)
        return false;
    const std::vector<vxstring> words = Split(line, u" \t{");
    if (words.size() != 2 || words[0] != u"menu")
        return false;
    m_openMenu = FromString<std::uint32_t>(words[1]);
    return true;
}

} // namespace misc
