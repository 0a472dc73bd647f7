#include <misc/messages/vxLocaleSilentMsgBox.h>

#include <misc/core/numbertext.h>

#include <platform/messagebox.h>

namespace interact
{

vxLocaleSilentMsgBox::vxLocaleSilentMsgBox(const misc::vxAutoPointer<vxLocaleIntf>& texts,
                                           const misc::vxAutoPointer<misc::vxLogger>& logger)
    : vxLocaleDecorator(texts), m_logger(logger)
{
}

misc::vxstring vxLocaleSilentMsgBox::GetMsg(const misc::vxstring& section, unsigned int number)
{
    if (GetDecorated())
        return vxLocaleDecorator::GetMsg(section, number);
    return misc::vxstring(NoLocaleWarning) + u" " + misc::ToString(number) + u", " + section;
}

int vxLocaleSilentMsgBox::MsgBox(const misc::vxstring& text, const misc::vxstring&, unsigned int type)
{
    if (m_logger)
        *m_logger << text << misc::vxLogger::GetLineEnd();
    else
        m_collected = misc::MakeAutoPointer<misc::vxException>(0, text, m_collected.Get());
    return platform::GetRefusingAnswer(type);
}

} // namespace interact
