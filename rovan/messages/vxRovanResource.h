#pragma once

#include <rovan/messages/vxLocaleSingletonInterface.h>

namespace rovan
{

/// Holds the locale of the application. Any thread may use it.
class ROVAN_API vxRovanResource
{
public:
    /// From now on all texts and message boxes come from this locale, or in English where it lacks them. Boxes are
    /// logged.
    static void SetInstance(const misc::vxAutoPointer<interact::vxLocaleIntf>& locale);

    /// Stands before the number and the section of a message that nobody knows, while the application has no locale.
    [[nodiscard]] static const misc::vxstring& GetWarningMessageForUnitializedLocalizationHandler();

private:
    friend class interact::vxLocaleSingletonInterface<vxRovanResource>;

    static misc::vxAutoPointer<interact::vxLocaleIntf> GetInstance();
    static void PutInstance(const misc::vxAutoPointer<interact::vxLocaleIntf>& locale);
};

/// `Messages::GetMsg(u"vxRovan", 37)` is a text in the user's language.
using Messages = interact::vxLocaleSingletonInterface<vxRovanResource>;

} // namespace rovan
