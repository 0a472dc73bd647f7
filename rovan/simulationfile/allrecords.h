/*
 * Lets a single record be listed with the same call whether the archive reads or writes. Point
 * lists and named meshes have more constrained overloads, which win over the general one and lead
 * to their own list functions.
 */
#pragma once

#include <rovan/simulationfile/commandrecords.h>
#include <rovan/simulationfile/graphicrecords.h>
#include <rovan/simulationfile/meshlist.h>
#include <rovan/simulationfile/operationparts.h>
#include <rovan/simulationfile/operationrecords.h>
#include <rovan/simulationfile/simulationrecords.h>
#include <rovan/simulationfile/synchronizationrecords.h>

/// One of the records that hosts can read and write alone.
void ListRecord(auto& archive, auto& record)
{
    archive(record);
}

void ListRecord(auto& archive, cadcam::Record<std::vector<cadcam::vxTPoint3d<float>>> auto& points)
{
    rovan::ListPoints(archive, points);
}

void ListRecord(auto& archive, cadcam::Record<NamedMesh> auto& mesh)
{
    ListMesh(archive, mesh);
}
