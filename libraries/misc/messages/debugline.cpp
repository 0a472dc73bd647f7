#include <misc/messages/debugline.h>

#include <platform/text.h>

#include <cstdio>

namespace misc
{

void WriteDebugLine(std::u16string_view line)
{
    std::fputs((platform::EncodeUtf8(line) + '\n').c_str(), stderr);
}

} // namespace misc
