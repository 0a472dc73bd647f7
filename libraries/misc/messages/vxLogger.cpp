#include <misc/messages/vxLogger.h>

namespace misc
{

vxLogger& vxLogger::operator<<(const vxstring& text)
{
    m_sink->Write(text);
    return *this;
}

const vxstring& vxLogger::GetLineEnd()
{
    static const vxstring lineEnd = u"\n";
    return lineEnd;
}

} // namespace misc
