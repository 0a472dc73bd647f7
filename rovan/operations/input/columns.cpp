#include <rovan/operations/input/columns.h>

#include <misc/core/vxTokenizer.h>

using misc::vxstring;

namespace
{

const vxstring& GetSeparator()
{
    static const vxstring separator = u"<EOC>";
    return separator;
}

} // namespace

std::vector<vxstring> SplitColumns(const vxstring& text, const vxstring& quotes)
{
    misc::vxTokenizer tokenizer(GetSeparator(), quotes, false);
    tokenizer.Tokenize(text);
    return tokenizer.GetTokens();
}

std::vector<vxstring> SplitAxisTitles(const vxstring& titles)
{
    if (titles.find(GetSeparator()) != vxstring::npos)
        return SplitColumns(titles, u"\"");
    misc::vxTokenizer tokenizer(u" ", u"\"", true);
    tokenizer.Tokenize(titles);
    return tokenizer.GetTokens();
}

vxstring JoinColumns(const std::vector<vxstring>& columns)
{
    vxstring joined;
    for (const vxstring& column : columns)
        joined += column + GetSeparator();
    return joined;
}
