#pragma once

#include <misc/messages/vxLocaleDecorator.h>

namespace rovan
{

/// Writes the texts of another locale's message boxes to the application's log as well.
class ROVAN_API vxRovanMessageBoxLogger final : public interact::vxLocaleDecorator
{
public:
    /// Stands before each text in the log.
    static constexpr char16_t LogPrefix[] = u"vxRovanUtils::vxMessageBox ";

    using vxLocaleDecorator::vxLocaleDecorator;

    /// In automation mode nothing is shown, and the answer is 0, which is no button.
    int MsgBox(const misc::vxstring& text, const misc::vxstring& caption, unsigned int type) override;
};

} // namespace rovan
