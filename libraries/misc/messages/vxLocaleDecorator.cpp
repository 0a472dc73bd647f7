#include <misc/messages/vxLocaleDecorator.h>

namespace interact
{

misc::vxstring vxLocaleDecorator::GetMsg(const misc::vxstring& section, unsigned int number)
{
    return m_decorated->GetMsg(section, number);
}

int vxLocaleDecorator::MsgBox(const misc::vxstring& text, const misc::vxstring& caption, unsigned int type)
{
    return m_decorated->MsgBox(text, caption, type);
}

} // namespace interact
