#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>

/// Takes objects that stand on both sides of a collision pair out of it, since nothing collides with itself, and then
/// the pairs that have an empty side. The user is warned of both.
void CheckCollisionPairs(rovan::vxRovanMachDef& definition);
