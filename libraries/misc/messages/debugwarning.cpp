#include <misc/messages/debugwarning.h>

#include <platform/text.h>

#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <string>

namespace misc
{

namespace
{

std::atomic<bool>& AreDebugWarningsShown()
{
    static std::atomic<bool> areShown = std::getenv("ROVAN_DEBUG_WARNINGS") != nullptr;
    return areShown;
}

} // namespace

void WriteWarning(std::u16string_view operation, std::u16string_view message)
{
    std::u16string line(operation);
    line.append(u":\tWarning: ").append(message).append(u" !!\n");
    std::fputs(platform::EncodeUtf8(line).c_str(), stderr);
}

void WriteDebugWarning(std::u16string_view operation, std::u16string_view message)
{
    if (AreDebugWarningsShown())
        WriteWarning(operation, message);
}

void ShowDebugWarnings(bool areShown) noexcept
{
    AreDebugWarningsShown() = areShown;
}

} // namespace misc
