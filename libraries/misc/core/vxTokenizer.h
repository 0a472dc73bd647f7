#pragma once

#include <misc/core/vxstring.h>

#include <cstddef>
#include <vector>

namespace misc
{

/// Splits a text into tokens, in one of two modes.
///
/// Delimiter mode: every character of a set separates, empty tokens are dropped, and each character of the quotes
/// switches to and from a stretch in which nothing separates. An open quote reaches to the end of the text.
///
/// Separator mode: one whole text such as "<EOC>" separates, and the quotes are one text, too. Each field that is not
/// empty gives one token; a stretch between two quotes may hold separators. A quote without a partner is an ordinary
/// character, and so are all quotes from the start of the last field on when no separator follows: inches stay inches.
///
/// Quotes that enclose a stretch are no part of the token.
class ROVAN_API vxTokenizer
{
public:
    vxTokenizer(const vxstring& separators, const vxstring& quotes, bool delimiterMode);

    /// Replaces the tokens in delimiter mode. In separator mode it adds to them: Clear comes first where that matters.
    void Tokenize(const vxstring& text);

    [[nodiscard]] std::size_t GetTokenCount() const noexcept { return m_tokens.size(); }
    [[nodiscard]] const vxstring& GetToken(std::size_t index) const { return m_tokens[index]; }
    [[nodiscard]] const std::vector<vxstring>& GetTokens() const noexcept { return m_tokens; }
    [[nodiscard]] auto begin() const noexcept { return m_tokens.begin(); }
    [[nodiscard]] auto end() const noexcept { return m_tokens.end(); }
    void Clear() noexcept { m_tokens.clear(); }

    /// Also switches to delimiter mode.
    void SetDelimiters(const vxstring& characters);

    /// Also switches to separator mode.
    void SetSeparator(const vxstring& separator);

    void SetQuotes(const vxstring& quotes) { m_quotes = quotes; }

    /// In separator mode, fields that are empty then give empty tokens, but for what follows a separator at the end.
    void KeepEmptyFields() noexcept { m_keepsEmptyFields = true; }

private:
    [[nodiscard]] std::vector<vxstring> SplitAtDelimiters(std::u16string_view text) const;
    [[nodiscard]] std::vector<vxstring> SplitAtSeparator(std::u16string_view text) const;

    vxstring m_separators; ///< the set of delimiters, or the one separator
    vxstring m_quotes;
    bool m_delimiterMode;
    bool m_keepsEmptyFields = false;
    std::vector<vxstring> m_tokens;
};

} // namespace misc
