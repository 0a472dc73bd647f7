/*
 * Sets up the key mapping from the list of view actions: a sheet with their names and keywords,
 * and a service with their default bindings. Create does this in order, with the sheet filled
 * before the service is built on it.
 */
#include <rovan/view/vxRovanGLKeyMappingService.h>

#include <rovan/view/viewactions.h>

void vxRovanGLKeyMappingActionStringSheet::InitActionStrings()
{
    for (const ViewAction& action : GetViewActions())
        AddAction({action.name, action.keyword});
}

misc::vxAutoPointer<misc::vxKeyMappingService> vxRovanGLKeyMappingService::Create()
{
    const auto sheet = misc::MakeAutoPointer<vxRovanGLKeyMappingActionStringSheet>();
    sheet->InitActionStrings();
    const auto service = misc::MakeAutoPointer<vxRovanGLKeyMappingService>(sheet);
    service->InitDefaultBindings();
    return service;
}

void vxRovanGLKeyMappingService::InitDefaultBindings()
{
    // An action whose binding text can't be read gets no default.
    for (const ViewAction& action : GetViewActions())
        if (const auto binding = misc::vxActionKeyBinding::FromString(action.binding))
            AddBinding(GetDefaultBindings(), {action.name, *binding});
    // Users start from the defaults, so this has to follow the loop.
    GetCurrentBindings() = GetDefaultBindings();
}
