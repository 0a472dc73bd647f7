#pragma once

#include <misc/core/vxAutoPointer.h>
#include <misc/messages/vxLocaleIntf.h>

namespace interact
{

/// Passes everything on to another locale; whoever derives from it changes a part of that.
///
/// Without that other locale both operations raise "Accessing VX_NULL pointer".
class ROVAN_API vxLocaleDecorator : public vxLocaleIntf
{
public:
    explicit vxLocaleDecorator(const misc::vxAutoPointer<vxLocaleIntf>& decorated) : m_decorated(decorated) {}

    misc::vxstring GetMsg(const misc::vxstring& section, unsigned int number) override;
    int MsgBox(const misc::vxstring& text, const misc::vxstring& caption, unsigned int type) override;

protected:
    [[nodiscard]] const misc::vxAutoPointer<vxLocaleIntf>& GetDecorated() const noexcept { return m_decorated; }

private:
    misc::vxAutoPointer<vxLocaleIntf> m_decorated;
};

} // namespace interact
