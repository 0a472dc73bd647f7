#pragma once

#include <rovan/kinematics/vxMachineKinematicsProcessor.h>

/// Lets a copy of a machine stand as the machine itself does. What only one of them has is left out.
void PoseLike(const rovan::vxMachineKinematicsProcessor& machine, rovan::vxMachineKinematicsProcessor& copy);
