// Moves the axes of a machine and tells where its tool then stands on the workpiece.

#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/machine/v2xml/vxV2XMLReader.h>

#include <cstdint>
#include <cstdio>
#include <exception>
#include <string>

int main(int argc, char** argv)
try
{
    if (argc < 2)
    {
        std::fputs("usage: pose machine.xml [axis=value ...]\n", stderr);
        return 2;
    }
    vxIMachineStream files(argv[1]);
    const auto definition = rovan::vxV2XMLReader(files).Read();
    std::printf("%s\n", definition->GetName().ToAscii().c_str());

    misc::vxstring tool;
    definition->ForEachObject([&](const auto& object) { tool = object->GetName(); },
                              static_cast<std::uint32_t>(rovan::mkdObjectType::HeldTool));
    const misc::vxstring workpiece = definition->GetWorkpieceName();

    rovan::vxMachineKinematicsProcessor machine(definition, nullptr);
    for (int i = 2; i < argc; ++i)
    {
        const std::string argument = argv[i];
        const std::size_t equals = argument.find('=');
        machine.ApplyAxisValues({{argument.substr(0, equals), std::stod(argument.substr(equals + 1))}});
    }

    const auto place = machine.GetRelativeObjectTransform(tool, workpiece);
    std::printf("tip of the tool on the workpiece  x %9.3f  y %9.3f  z %9.3f\n", place(0, 3), place(1, 3), place(2, 3));
    std::printf("direction of its axis             i %9.6f  j %9.6f  k %9.6f\n", place(0, 2), place(1, 2), place(2, 2));
    return 0;
}
catch (const misc::vxException& error) // what the component raises; it is no std::exception
{
    std::fprintf(stderr, "pose: %s\n", error.GetMessageWithHistory().ToAscii().c_str());
    return 1;
}
catch (const std::exception& error)
{
    std::fprintf(stderr, "pose: %s\n", error.what());
    return 1;
}
