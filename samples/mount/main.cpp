// Mounts a cutter in a machine so that it hangs below the spindle, and shows from where to where both reach.

#include <rovan/host/vxRovanKinematicProcessor.h>
#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/machine/model/mkdMountAdapter.h>
#include <rovan/machine/v2xml/vxV2XMLReader.h>

#include <cadcam/tools/revolved/vxEndMill.h>

#include <cstdio>

using rovan::vxRovanMachDef;

/// 10 mm wide and 60 mm long, in a holder of 40 mm.
misc::vxAutoPointer<cadcam::vxTool> MakeCutter()
{
    constexpr auto Metric = measures::vxUnitsFactory::Metric;
    return misc::MakeAutoPointer<cadcam::vxEndMill>(
        cadcam::MillBody{.diameter = 10,
                         .fluteLength = 25,
                         .shoulderLength = 40,
                         .holder = cadcam::vxHolderDefinition({{5, 0}, {20, 0}, {25, 40}}, Metric),
                         .arbor = cadcam::vxArborDefinition(10, 20, Metric),
                         .units = Metric});
}

/// A tool's own coordinates begin at its tip, and z leads up its axis. So the place of the tool, which the machine's
/// file knows as "tool_transform", lies the length of the tool below the end of the spindle, "tool_mount".
void Mount(const vxRovanMachDef& machine, const misc::vxAutoPointer<cadcam::vxTool>& tool)
{
    const auto& objects = machine.GetNameMap();
    vxRovanMachDef::GetObject<rovan::mkdHeldTool>("tool", objects)->SetTool(tool, 0.01, {}, false);

    const auto length = static_cast<float>(tool->GetPartsLength(cadcam::ToolParts::All));
    const auto& spindleEnd =
        vxRovanMachDef::GetObject<rovan::mkdMountAdapter>("tool_mount", objects)->GetInitialMatrix();
    vxRovanMachDef::GetObject<rovan::mkdCoordinateTransform>("tool_transform", objects)
        ->SetInitialMatrix(
            vxRovanMachDef::Matrix::Multiply(spindleEnd, vxRovanMachDef::Matrix::CreateTranslation({0, 0, -length})));
}

void ShowHeight(const vxRovanMachDef& definition, const vxRovanKinematicProcessor& machine, const misc::vxstring& name)
{
    auto box = vxRovanMachDef::GetObject<rovan::mkdPolygonalGeometry>(name, definition.GetNameMap())
                   ->GetMesh()
                   ->GetBoundingBox();
    box.Transform(machine.GetObjectTransform(name));
    std::printf("%-8s z from %8.3f to %8.3f\n", name.ToAscii().c_str(), box.min.z, box.max.z);
}

int main(int argc, char** argv)
try
{
    if (argc != 2)
    {
        std::fprintf(stderr, "usage: mount samples/machines/mill3/mill3.xml\n");
        return 1;
    }
    vxIMachineStream files(argv[1]);
    const auto definition = rovan::vxV2XMLReader(files).Read();
    Mount(*definition, MakeCutter());

    const vxRovanKinematicProcessor machine(definition);
    ShowHeight(*definition, machine, "spindle");
    ShowHeight(*definition, machine, "tool");
    return 0;
}
catch (const misc::vxException& error)
{
    std::fprintf(stderr, "mount: %s\n", error.GetMessageWithHistory().ToAscii().c_str());
    return 1;
}
