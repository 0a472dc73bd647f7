#pragma once

#include <misc/core/vxException.h>
#include <misc/messages/vxLocaleDecorator.h>
#include <misc/messages/vxLogger.h>

namespace interact
{

/// Shows nobody anything: message boxes go to a log, or are kept, and are answered at once by the button that refuses.
class ROVAN_API vxLocaleSilentMsgBox : public vxLocaleDecorator
{
public:
    /// What GetMsg answers, followed by number and section, when there is no locale to ask.
    static constexpr std::u16string_view NoLocaleWarning =
        u"Warning! The message with the specified number and section can not be retrieved because the localization "
        u"handler is not initialized:";

    /// Either may be empty.
    vxLocaleSilentMsgBox(const misc::vxAutoPointer<vxLocaleIntf>& texts,
                         const misc::vxAutoPointer<misc::vxLogger>& logger);

    misc::vxstring GetMsg(const misc::vxstring& section, unsigned int number) override;
    int MsgBox(const misc::vxstring& text, const misc::vxstring& caption, unsigned int type) override;

    /// The texts of the boxes for which there was no logger: the last one, with the earlier ones as its history. Empty
    /// when there were none.
    [[nodiscard]] const misc::vxAutoPointer<misc::vxException>& GetCollectedMessages() const noexcept
    {
        return m_collected;
    }

private:
    misc::vxAutoPointer<misc::vxException> m_collected;
    misc::vxAutoPointer<misc::vxLogger> m_logger;
};

} // namespace interact
