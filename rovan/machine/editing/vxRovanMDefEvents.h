#pragma once

#include <platform/export.h>

/// What hosts may hand to vxRovanMDef. There is nothing to hear yet.
class ROVAN_API vxRovanMDefEvents{};
