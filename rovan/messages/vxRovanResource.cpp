/*
 * Keeps the locale in use in one slot for the whole process. A locale comes in through
 * SetInstance, which wraps it in a message box logger, or through PutInstance, which stores it as
 * it is. While the slot is empty, GetInstance fills it with a StartingLocale, so callers needn't
 * check for null.
 */
#include <rovan/messages/vxRovanResource.h>

#include <rovan/messages/SharedSlot.h>
#include <rovan/messages/vxRovanMessageBoxLogger.h>

#include <misc/messages/BuiltInTexts.h>
#include <misc/messages/debugwarning.h>
#include <misc/messages/vxLocaleSilentMsgBox.h>

#include <platform/lasting.h>
#include <platform/messagebox.h>

namespace rovan
{
namespace
{

using interact::vxLocaleIntf;
using interact::vxLocaleSilentMsgBox;

/// For the time before the application has a locale: English texts, and message boxes that nobody sees.
class StartingLocale final : public vxLocaleSilentMsgBox
{
public:
    StartingLocale() : vxLocaleSilentMsgBox(nullptr, nullptr) {}

    misc::vxstring GetMsg(const misc::vxstring& section, unsigned int number) override
    {
        const misc::vxstring* const text = misc::FindBuiltInText(section, number);
        // A number without a built-in text is left to the base class.
        return text != nullptr ? *text : vxLocaleSilentMsgBox::GetMsg(section, number);
    }

    int MsgBox(const misc::vxstring& text, const misc::vxstring&, unsigned int type) override
    {
        misc::WriteWarning(u"Message box", text);
        // Nobody can press a button here, so the caller gets the answer that refuses, chosen by
        // the type of the box.
        return platform::GetRefusingAnswer(type);
    }
};

misc::vxAutoPointer<vxLocaleIntf> LogMessageBoxes(const misc::vxAutoPointer<vxLocaleIntf>& locale)
{
    return misc::MakeAutoPointer<vxRovanMessageBoxLogger>(locale);
}

SharedSlot<vxLocaleIntf>& GetLocaleSlot()
{
    return platform::GetLasting<SharedSlot<vxLocaleIntf>>();
}

} // namespace

void vxRovanResource::SetInstance(const misc::vxAutoPointer<vxLocaleIntf>& locale)
{
    PutInstance(LogMessageBoxes(locale));
}

const misc::vxstring& vxRovanResource::GetWarningMessageForUnitializedLocalizationHandler()
{
    // GetLasting is asked by type alone, so this local type gives the text an object of its own.
    // The returned reference needs one that outlives the call.
    struct Warning
    {
        misc::vxstring text = vxLocaleSilentMsgBox::NoLocaleWarning;
    };
    return platform::GetLasting<Warning>().text;
}

misc::vxAutoPointer<vxLocaleIntf> vxRovanResource::GetInstance()
{
    const misc::vxAutoPointer<vxLocaleIntf> instance = GetLocaleSlot().Get();
    // Two threads may both find the slot empty and each make a locale. GetOrPut keeps the first
    // and gives it to both.
    return instance ? instance : GetLocaleSlot().GetOrPut(LogMessageBoxes(misc::MakeAutoPointer<StartingLocale>()));
}

void vxRovanResource::PutInstance(const misc::vxAutoPointer<vxLocaleIntf>& locale)
{
    GetLocaleSlot().Put(locale);
}

} // namespace rovan
