#pragma once

#include <misc/input/vxKeyMappingService.h>

/// The keywords of what users can do in the picture.
class vxRovanGLKeyMappingActionStringSheet final : public misc::vxKeyMappingActionStringSheet
{
public:
    void InitActionStrings() override;
};

/// Which keys do what in the picture, with the usual ones as defaults.
class vxRovanGLKeyMappingService final : public misc::vxKeyMappingService
{
public:
    /// @param sheet filled
    explicit vxRovanGLKeyMappingService(const misc::vxAutoPointer<misc::vxKeyMappingActionStringSheet>& sheet)
        : vxKeyMappingService(sheet)
    {
    }

    /// With all that it needs, and the defaults in force.
    [[nodiscard]] static misc::vxAutoPointer<misc::vxKeyMappingService> Create();

    void InitDefaultBindings() override;
};
