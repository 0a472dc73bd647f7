/*
 * Splits text in one of two ways and keeps the tokens. m_separators is a set of characters in one
 * mode and one whole text in the other, so the setters change it together with the mode flag. Both
 * splitters only read the object and return a new list, which Tokenize then stores.
 */
#include <misc/core/vxTokenizer.h>

#include <iterator>
#include <utility>

namespace misc
{

vxTokenizer::vxTokenizer(const vxstring& separators, const vxstring& quotes, bool delimiterMode)
    : m_separators(separators), m_quotes(quotes), m_delimiterMode(delimiterMode)
{
}

void vxTokenizer::Tokenize(const vxstring& text)
{
    // The text may be one of the tokens, so they stay until all of it is split.
    if (m_delimiterMode)
    {
        m_tokens = SplitAtDelimiters(text);
        return;
    }
    std::vector<vxstring> found = SplitAtSeparator(text);
    m_tokens.insert(m_tokens.end(), std::move_iterator(found.begin()), std::move_iterator(found.end()));
}

void vxTokenizer::SetDelimiters(const vxstring& characters)
{
    m_separators = characters;
    m_delimiterMode = true;
}

void vxTokenizer::SetSeparator(const vxstring& separator)
{
    m_separators = separator;
    m_delimiterMode = false;
}

std::vector<vxstring> vxTokenizer::SplitAtDelimiters(std::u16string_view text) const
{
    std::vector<vxstring> tokens;
    vxstring token;
    const auto finishToken = [&]
    {
        if (!token.empty())
            tokens.push_back(std::exchange(token, {}));
    };

    bool quoted = false;
    for (const char16_t character : text)
    {
        // Quotes don't end a token: with a space as separator, a"b c"d gives the one token ab cd.
        // A character in both sets separates outside quotes, so it can't open a stretch.
        if (!quoted && m_separators.View().find(character) != std::u16string_view::npos)
            finishToken();
        else if (m_quotes.View().find(character) != std::u16string_view::npos)
            quoted = !quoted;
        else
            token += character;
    }
    finishToken();
    return tokens;
}

std::vector<vxstring> vxTokenizer::SplitAtSeparator(std::u16string_view text) const
{
    constexpr std::size_t None = std::u16string_view::npos;
    const std::u16string_view separator = m_separators;
    const std::u16string_view quote = m_quotes;
    if (text.empty())
        return {};
    // An empty separator would match everywhere without moving on, and the loop would never end.
    if (separator.empty())
        return {vxstring(text)};

    std::vector<vxstring> tokens;
    vxstring token;
    std::size_t fieldStart = 0;
    const auto finishField = [&](std::size_t fieldEnd)
    {
        // The field's length counts, not the token's, so two quotes with nothing between them give
        // an empty token. With commas and KeepEmptyFields, a,,b, gives a, an empty token and b.
        if (fieldEnd > fieldStart || (m_keepsEmptyFields && fieldEnd < text.size()))
            tokens.push_back(std::exchange(token, {}));
    };

    std::size_t position = 0;
    while (position < text.size())
    {
        const std::u16string_view rest = text.substr(position);
        // Takes the last field as it stands: with commas, "a,b",6" gives a,b and 6".
        if (position == fieldStart && rest.find(separator) == None)
        {
            token = rest;
            break;
        }
        const bool opens = !quote.empty() && rest.starts_with(quote);
        const std::size_t closing = opens ? rest.find(quote, quote.size()) : None;
        if (rest.starts_with(separator))
        {
            finishField(position);
            position += separator.size();
            fieldStart = position;
        }
        else if (closing != None)
        {
            token += rest.substr(quote.size(), closing - quote.size());
            // closing counts from the start of rest, so this steps over both quotes and any
            // separator between them.
            position += closing + quote.size();
        }
        else
            token += text[position++];
    }
    finishField(text.size());
    return tokens;
}

} // namespace misc
