#include <misc/messages/messagemap.h>

#include <misc/core/numbertext.h>
#include <misc/core/vxTokenizer.h>
#include <misc/core/vxmiscException.h>

#include <platform/text.h>

#include <algorithm>

namespace misc
{
namespace
{

MessageMapEntry ReadEntry(const vxstring& line)
{
    vxTokenizer fields(u"#", u"\"", true);
    fields.Tokenize(line);
    if (fields.GetTokenCount() != 3)
        throw vxmiscException(codes::InvalidMessageMap);
    return {FromString<std::uint32_t>(fields.GetToken(0)),
            fields.GetToken(1),
            FromString<std::uint32_t>(fields.GetToken(2))};
}

} // namespace

std::vector<MessageMapEntry> ReadMessageMap(std::string_view bytes)
{
    std::vector<MessageMapEntry> entries;
    bytes = bytes.substr(0, bytes.find('\0'));
    while (!bytes.empty())
    {
        std::string_view line = platform::TakeLine(bytes);
        line = line.substr(0, line.find('\r'));
        if (std::ranges::count(line, '#') == 4)
            entries.push_back(ReadEntry(platform::DecodeText(line)));
    }
    return entries;
}

} // namespace misc
