#pragma once

#include <platform/export.h>

/// How near other objects may come to the parts of a tool. The cutting part has no such distance: it is there to touch.
struct ROVAN_API ToolPartSafetyDistances
{
    double holder = 0; ///< 0 for none, as below
    double arbor = 0;
    double shaft = 0; ///< the part that doesn't cut
};
