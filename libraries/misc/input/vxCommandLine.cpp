/*
 * Splits a command line into arguments and options and puts it together again. The constructor
 * hands each token to AddArgument, which passes options on to SetOption. Values lie in a map,
 * while a list keeps the order of the names; both outputs walk that list, after the arguments.
 */
#include <misc/input/vxCommandLine.h>

#include <misc/core/vxException.h>
#include <misc/core/vxTokenizer.h>

#include <algorithm>

namespace misc
{
namespace
{

vxstring QuoteBlanks(const vxstring& text)
{
    return text.find(u" ") == vxstring::npos ? text : u"\"" + text + u"\"";
}

} // namespace

vxCommandLine::vxCommandLine(const vxstring& text)
{
    vxTokenizer tokens(u" ", u"\"", true);
    tokens.Tokenize(text);
    for (const vxstring& token : tokens)
        AddArgument(token);
}

void vxCommandLine::AddArgument(const vxstring& token)
{
    if (!token.View().starts_with(u'-'))
    {
        m_arguments.push_back(token);
        return;
    }
    const vxstring option = token.Mid(1);
    // An "=" wins even behind a blank: "-a b=c" is the option "a b" with the value "c".
    const char16_t* const separator = option.find(u"=") == vxstring::npos ? u" " : u"=";
    // Without a separator, as in "-v", the whole rest is the name and the value is empty.
    const std::size_t nameEnd = std::min(option.find(separator), option.size());
    SetOption(option.Mid(0, nameEnd), option.Mid(std::min(nameEnd + 1, option.size())));
}

void vxCommandLine::SetOption(const vxstring& name, const vxstring& value)
{
    // A repeated name is listed twice but has one value: after -a=1 and -a=2 both places give 2.
    m_optionNames.push_back(name);
    m_options[name] = value;
}

const vxstring& vxCommandLine::GetOption(const vxstring& name) const
{
    const auto option = m_options.find(name);
    if (option == m_options.end())
        throw vxException(0, u"Option not present!");
    return option->second;
}

vxstring vxCommandLine::ToString() const
{
    vxstring text;
    for (const vxstring& argument : m_arguments)
        text += (argument.View().starts_with(u'"') ? argument : QuoteBlanks(argument)) + u" ";
    for (const vxstring& name : m_optionNames)
        text += u"-" + name + u" " + QuoteBlanks(GetOption(name)) + u" ";
    // Cuts the last blank; the test for an empty text keeps size() - 1 from wrapping around.
    return text.Mid(0, text.empty() ? 0 : text.size() - 1);
}

std::vector<std::string> vxCommandLine::GetProgramArguments() const
{
    std::vector<std::string> arguments;
    for (const vxstring& argument : m_arguments)
        arguments.push_back(argument.ToAscii());
    for (const vxstring& name : m_optionNames)
    {
        arguments.push_back((u"-" + name).ToAscii());
        // An empty value adds no piece, since it would be an argument of its own.
        if (const vxstring& value = GetOption(name); !value.empty())
            arguments.push_back(value.ToAscii());
    }
    return arguments;
}

} // namespace misc
