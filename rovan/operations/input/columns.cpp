/*
 * Takes texts apart at a shared separator and puts them together again. Cells keep their empty
 * fields, since a cell's index tells which column it belongs to. JoinCells works in both
 * directions: it splits two comments, merges them by index and writes the result through
 * JoinColumns.
 */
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

std::vector<vxstring> SplitCells(const vxstring& comment)
{
    misc::vxTokenizer tokenizer(GetSeparator(), u"\"", false);
    tokenizer.KeepEmptyFields();
    tokenizer.Tokenize(comment);
    return tokenizer.GetTokens();
}

vxstring JoinCells(const vxstring& comment, const vxstring& other, std::span<const std::size_t> places)
{
    if (other.empty())
        return comment;
    const auto getPlace = [&](std::size_t cell) { return cell < places.size() ? places[cell] : cell; };
    const std::vector<vxstring> others = SplitCells(other);
    bool isInPlace = true;
    for (std::size_t index = 0; index < others.size(); ++index)
        isInPlace &= getPlace(index) == index;
    // An empty comment alone isn't enough for this shortcut: with places {1}, "c" must still move
    // and become "<EOC>c<EOC>".
    if (comment.empty() && isInPlace)
        return other;

    std::vector<vxstring> cells = SplitCells(comment);
    for (std::size_t index = 0; index < others.size(); ++index)
    {
        const std::size_t place = getPlace(index);
        if (place >= cells.size())
            cells.resize(place + 1);
        // The "+" comes only between two texts: "a<EOC>b" and "c" with places {1} give
        // "a<EOC>b+c<EOC>".
        if (!cells[place].empty() && !others[index].empty())
            cells[place] += u"+";
        cells[place] += others[index];
    }
    // A lone cell goes back without the "<EOC>" that JoinColumns would put after it.
    if (cells.size() == 1)
        return cells.front();
    // Without quotes, SplitCells would take such a cell for several, and those after it would
    // shift to other columns.
    for (vxstring& cell : cells)
        if (cell.find(GetSeparator()) != vxstring::npos)
            cell = u"\"" + cell + u"\"";
    return JoinColumns(cells);
}

std::vector<vxstring> SplitAxisTitles(const vxstring& titles)
{
    // Blanks then belong to the titles: "X axis<EOC>Y" has two, not three.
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
