// Moves the axes of a machine and tells where its tool then stands on the workpiece.

#include <rovan/host/vxRovanKinematicProcessor.h>

#include <misc/core/vxException.h>

#include <cstdio>
#include <stdexcept>
#include <string>

int main(int argc, char** argv)
try
{
    if (argc < 2)
        throw std::invalid_argument("no machine");
    vxRovanKinematicProcessor machine(argv[1]);
    for (int i = 2; i < argc; ++i)
    {
        const std::string argument = argv[i];
        const std::size_t equals = argument.find('=');
        machine.ApplyAxisValues({{argument.substr(0, equals), std::stod(argument.substr(equals + 1))}});
    }

    // The machine's file gives its objects these names. The columns of the matrix are the directions of the tool's x, y
    // and z axis, and the place of its tip.
    const auto place = machine.GetRelativeObjectTransform("tool", "workpiece");
    std::printf(
        "tip of the tool on the workpiece:  x %9.3f  y %9.3f  z %9.3f\n", place(0, 3), place(1, 3), place(2, 3));
    std::printf(
        "direction of its axis:             i %9.6f  j %9.6f  k %9.6f\n", place(0, 2), place(1, 2), place(2, 2));
    return 0;
}
catch (const misc::vxException& error) // what the component raises; it is no std::exception
{
    std::fprintf(stderr, "pose: %s\n", error.GetMessageWithHistory().ToAscii().c_str());
    return 1;
}
catch (const std::exception& error)
{
    std::fprintf(
        stderr, "pose: %s\nusage: pose machine.xml [axis=value ...]     for example X=12.5 A=-90\n", error.what());
    return 1;
}
