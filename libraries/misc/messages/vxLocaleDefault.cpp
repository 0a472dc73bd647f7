#include <misc/messages/vxLocaleDefault.h>

#include <misc/core/vxException.h>
#include <misc/messages/BuiltInTexts.h>
#include <misc/messages/vxResource.h>

#include <platform/messagebox.h>

namespace interact
{
namespace
{

constinit vxLocaleDefault::ResourceKind kindInUse = vxLocaleDefault::TextFile;

misc::vxstring GetTextFromFile(const misc::vxstring& section, unsigned int number)
{
    return kindInUse == vxLocaleDefault::ResourceLibrary
               ? vxLocaleDefault::GetResourceDll()->GetMessage(number, section)
               : misc::vxResource::GetMsg(number, section);
}

} // namespace

void vxLocaleDefault::InitResource(const unsigned int& kind, const misc::vxstring& file, const bool& reload)
{
    switch (kind)
    {
    case TextFile:
        if (!reload && !misc::vxResource::GetResourceFileName().empty())
            return;
        misc::vxResource::SetVersion(1);
        misc::vxResource::SetResourceFile(file);
        break;
    case ResourceLibrary:
        if (!reload && GetResourceDll()->IsLoaded())
            return;
        GetResourceDll()->LoadResourceFile(file);
        break;
    default:
        throw misc::vxException(0, u"Enum value undefined. Please revisit code.");
    }
    kindInUse = static_cast<ResourceKind>(kind);
}

const misc::vxAutoPointer<misc::vxResourceDll>& vxLocaleDefault::GetResourceDll()
{
    static const auto library = misc::MakeAutoPointer<misc::vxResourceDll>();
    return library;
}

misc::vxstring vxLocaleDefault::GetMsg(const misc::vxstring& section, unsigned int number)
{
    try
    {
        return GetTextFromFile(section, number);
    }
    catch (const misc::vxException&)
    {
        if (const misc::vxstring* const text = misc::FindBuiltInText(section, number))
            return *text;
        throw;
    }
}

int vxLocaleDefault::MsgBox(const misc::vxstring& text, const misc::vxstring& caption, unsigned int type)
{
    using namespace platform;

    if (!HasHelpButton(type))
        return MessageBox(text, caption, type);
    const int answer = MessageBox(text, caption, (type & ~(ButtonMask | ButtonHelp)) | ButtonsCancelTryContinue);
    switch (answer)
    {
    case AnswerCancel:
        return AnswerNo;
    case AnswerRetry:
    case AnswerTryAgain:
        return AnswerYes;
    default:
        return answer;
    }
}

int vxLocaleDefault::MessageBox(const misc::vxstring& text, const misc::vxstring& caption, unsigned int type)
{
    return platform::ShowMessageBox(text, caption, type);
}

} // namespace interact
