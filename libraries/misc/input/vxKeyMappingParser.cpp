/*
 * Turns a key-map file into bindings and bindings back into a file. Read takes one line after the
 * other; ReadLine splits it at the "=", asks the sheet for the action and parses the rest as a
 * binding. Write builds the same form, with the keyword from the sheet.
 */
#include <misc/input/vxKeyMappingParser.h>

#include <misc/core/numbertext.h>
#include <misc/core/vxException.h>
#include <misc/files/vxIFStream.h>
#include <misc/files/vxReplacingOutputStream.h>

#include <algorithm>

namespace misc
{
namespace
{

constexpr std::size_t LongestLine = 2047;

/// The place of the first "=" that no quotes enclose, or the end.
std::size_t FindKeywordEnd(std::u16string_view line)
{
    bool isQuoted = false;
    std::size_t position = 0;
    // An "=" counts only outside quotes: in "A=B"=F1 the one behind the second quote is found.
    for (; position < line.size() && (isQuoted || line[position] != u'='); ++position)
        isQuoted ^= line[position] == u'"';
    return position;
}

vxstring WithoutQuotes(std::u16string_view text)
{
    std::u16string rest(text);
    std::erase(rest, u'"');
    return rest;
}

} // namespace

vxKeyMappingParser::vxKeyMappingParser(const vxstring& fileName,
                                       const vxAutoPointer<vxKeyMappingActionStringSheet>& sheet)
    : m_fileName(fileName), m_sheet(sheet)
{
}

std::optional<BindingMap> vxKeyMappingParser::Read() const
{
    vxIFStream file;
    try
    {
        file.open(m_fileName, std::ios_base::in);
    }
    catch (const vxException&)
    {
        return std::nullopt;
    }

    BindingMap bindings;
    vxstring line;
    for (int number = 1; file.GetLine(line, LongestLine); ++number)
    {
        try
        {
            ReadLine(line, bindings);
        }
        catch (const vxException& error)
        {
            throw vxException(0,
                              u"Parse exception in file: " + m_fileName + u" at line " + ToString(number) + u" (" +
                                  line + u")",
                              &error);
        }
    }
    return bindings;
}

void vxKeyMappingParser::ReadLine(const vxstring& line, BindingMap& bindings) const
{
    if (line.empty() || line[0] == u'(')
        return;
    const std::size_t keywordEnd = FindKeywordEnd(line);
    const vxstring keyword = WithoutQuotes(line.View().substr(0, keywordEnd));
    // Asking first matters, since GetActionString raises for an unknown keyword and that would end
    // the reading.
    if (!m_sheet->IsValidKeyword(keyword))
        return;
    const vxstring action = m_sheet->GetActionString(keyword);
    if (action == vxKeyMappingActionStringSheet::UnknownAction)
        return;

    // In ZOOMIN=UpArrw,C the value starts at 7. Without an "=" it is empty, which unbinds the
    // action.
    const std::size_t valueStart = std::min(keywordEnd + 1, line.size());
    // The quotes go, but FromString puts them back around a comma in front, so ",",C and ,,C both
    // give the comma key with Control.
    const auto binding = vxActionKeyBinding::FromString(WithoutQuotes(line.View().substr(valueStart)));
    // A key without a known name loses its modifiers too. A later line for the same action
    // replaces the earlier one.
    bindings[action] = binding && binding->GetKey().IsValid() ? *binding : vxActionKeyBinding();
}

void vxKeyMappingParser::Write(const BindingMap& bindings) const
{
    vxstring text;
    // The whole text is built before the file is touched, so an action without a keyword leaves
    // the file as it was.
    for (const auto& [action, binding] : bindings)
        text += m_sheet->GetFileKeyword(action) + u"=" + binding.ToString() + u"\n";
    ReplaceTextFile(m_fileName, text, Utf16Encoding);
}

} // namespace misc
