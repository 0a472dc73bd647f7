#pragma once

#include <misc/core/vxstring.h>

/// A file that a presentation carries along.
struct ROVAN_API vxRovanDependence
{
    bool isTemporary = false; ///< it is deleted when the presentation has it
    misc::vxstring path;
    misc::vxstring name; ///< in the presentation
};
