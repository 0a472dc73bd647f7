#pragma once

#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/machine/model/mkdPolygonalGeometry.h>
#include <rovan/shell/core/MachineUser.h>

/// Lets a part of the machine show another mesh, as long as the job needs that, and tells the user of the machine. An
/// equal mesh changes nothing.
void ReplaceGeometryMesh(rovan::mkdPolygonalGeometry& part, const rovan::mkdPolygonalGeometry::Mesh& mesh,
                         const rovan::vxMachineKinematicsProcessor& processor, MachineUser& user);
