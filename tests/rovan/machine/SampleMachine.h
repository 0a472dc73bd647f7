/*
 * Reads a sample machine from the XML file that bears the name of its folder, so that "mill3"
 * stands for mill3/mill3.xml, and hands the result to the caller.
 */
#pragma once

#include <rovan/machine/v2xml/vxV2XMLReader.h>

#include <misc/files/vxFileName.h>

#include <tests/rovan/machine/v2xml/ApplicationLog.h>
#include <tests/support/Files.h>

#include <string>

namespace tests
{

/// One of those in samples/machines.
inline misc::vxAutoPointer<rovan::vxRovanMachDef> ReadSampleMachine(const std::string& name)
{
    const ApplicationLog log;
    const auto file = DataFile("../samples/machines/" + name + "/" + name + ".xml");
    vxIMachineStream stream(misc::vxFileName(file.string(), false).GetFullPath());
    return rovan::vxV2XMLReader(stream).Read();
}

} // namespace tests
