#pragma once

#include <rovan/simulationfile/commandrecords.h>
#include <rovan/simulationfile/graphicrecords.h>
#include <rovan/simulationfile/operationparts.h>
#include <rovan/simulationfile/operationrecords.h>
#include <rovan/simulationfile/simulationrecords.h>
#include <rovan/simulationfile/synchronizationrecords.h>
