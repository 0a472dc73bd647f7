#include <misc/messages/vxLogger.h>

#include <platform/lasting.h>

namespace misc
{

vxLogger& vxLogger::operator<<(const vxstring& text)
{
    m_sink->Write(text);
    return *this;
}

const vxstring& vxLogger::GetLineEnd()
{
    struct LineEnd
    {
        vxstring text = u"\n";
    };
    return platform::GetLasting<LineEnd>().text;
}

} // namespace misc
