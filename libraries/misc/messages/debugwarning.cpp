#include <misc/messages/debugwarning.h>

#include <platform/text.h>

#include <cstdio>
#include <string>

namespace misc
{

void WriteDebugWarning(std::u16string_view operation, std::u16string_view message)
{
    std::u16string line(operation);
    line.append(u":\tWarning: ").append(message).append(u" !!\n");
    std::fputs(platform::EncodeUtf8(line).c_str(), stderr);
}

} // namespace misc
