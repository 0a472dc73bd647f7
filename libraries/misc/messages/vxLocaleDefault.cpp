#include <misc/messages/vxLocaleDefault.h>

#include <misc/core/vxException.h>
#include <misc/messages/BuiltInTexts.h>
#include <misc/messages/vxResource.h>

#include <platform/lasting.h>
#include <platform/messagebox.h>

namespace interact
{
namespace
{

constinit vxLocaleDefault::ResourceKind kindInUse = vxLocaleDefault::TextFile;

/// By kind: whether its last file could not be read. Such a file is none to keep.
constinit bool hasFailed[2] = {};

misc::vxstring GetTextFromFile(const misc::vxstring& section, unsigned int number)
{
    return kindInUse == vxLocaleDefault::ResourceLibrary
               ? vxLocaleDefault::GetResourceDll()->GetMessage(number, section)
               : misc::vxResource::GetMsg(number, section);
}

} // namespace

void vxLocaleDefault::InitResource(const unsigned int& kind, const misc::vxstring& file, const bool& reload)
{
    if (kind != TextFile && kind != ResourceLibrary)
        throw misc::vxException(0, u"Enum value undefined. Please revisit code.");
    const bool isText = kind == TextFile;
    const misc::vxstring there = isText ? misc::vxResource::GetResourceFileName() : GetResourceDll()->GetFileName();
    if (!there.empty() && !hasFailed[kind] && !reload)
        return;

    hasFailed[kind] = true;
    if (isText)
    {
        misc::vxResource::SetVersion(1);
        misc::vxResource::SetResourceFile(file);
    }
    else
        GetResourceDll()->LoadResourceFile(file);
    hasFailed[kind] = false;
    kindInUse = static_cast<ResourceKind>(kind);
}

const misc::vxAutoPointer<misc::vxResourceDll>& vxLocaleDefault::GetResourceDll()
{
    struct Library
    {
        misc::vxAutoPointer<misc::vxResourceDll> pointer = misc::MakeAutoPointer<misc::vxResourceDll>();
    };
    return platform::GetLasting<Library>().pointer;
}

misc::vxstring vxLocaleDefault::GetMsg(const misc::vxstring& section, unsigned int number)
{
    const misc::vxstring* const builtIn = misc::FindBuiltInText(section, number);
    try
    {
        const misc::vxstring text = GetTextFromFile(section, number);
        if (!text.empty() || builtIn == nullptr) // string tables have an empty text where they have none
            return text;
    }
    catch (const misc::vxException&)
    {
        if (builtIn == nullptr)
            throw;
    }
    return *builtIn;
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
