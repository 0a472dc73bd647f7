// Moves the axes of a machine, shows which of them leave their limits, and tells where the tool then stands on the
// workpiece.

#include <rovan/host/vxRovanKinematicProcessor.h>
#include <rovan/machine/model/mkdAxis.h>
#include <rovan/machine/query/names.h>
#include <rovan/machine/v2xml/vxV2XMLReader.h>

#include <charconv>
#include <cstdio>
#include <stdexcept>
#include <string>

using rovan::mkdAxis;
using rovan::vxRovanMachDef;

/// What an argument such as X=12.5 says.
std::pair<misc::vxstring, double> ReadAxisValue(const std::string& argument)
{
    // X=12.5 has its sign at index 1, which leaves "12.5" as the text and X as the name. Without a
    // sign the text stays empty, and the check below refuses it.
    const std::size_t equals = argument.find('=');
    const std::string text = equals == std::string::npos ? "" : argument.substr(equals + 1);
    double value = 0;
    // This takes a point whatever the locale is, and stops at the first character that doesn't
    // belong to the number. With X=12.5mm it ends before "mm", which is why the end has to be
    // compared, too.
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (text.empty() || error != std::errc() || end != text.data() + text.size())
        throw std::invalid_argument(argument + " should be an axis and a number with a point, such as X=12.5");
    return {argument.substr(0, equals), value};
}

// Values come from the machine that has been moved, limits from its definition, so both must
// belong to the same machine.
void ShowAxes(const vxRovanMachDef& definition, const vxRovanKinematicProcessor& machine)
{
    std::printf("%-8s %10s %12s %10s\n", "axis", "value", "limits from", "to");
    // The map holds objects of other kinds, too. The cast gives null for these, and they get no
    // line.
    for (const auto& [name, entry] : definition.GetNameMap())
        if (const auto axis = misc::DynamicPointerCast<const mkdAxis>(entry.position->GetValue()))
        {
            const double value = machine.GetAxisValue(name);
            const bool isAllowed = axis->CheckValue(value) == rovan::vxAxisLimitViolation::None;
            std::printf("%-8s %10.3f %12.3f %10.3f%s\n",
                        name.ToAscii().c_str(),
                        value,
                        axis->GetMinValue(),
                        axis->GetMaxValue(),
                        isAllowed ? "" : "   the machine can't go there");
        }
}

int main(int argc, char** argv)
try
{
    if (argc < 2)
        throw std::invalid_argument("no machine");
    vxIMachineStream files(argv[1]);
    const auto definition = rovan::vxV2XMLReader(files).Read();
    vxRovanKinematicProcessor machine(definition);
    // The arguments take effect in their order. One that can't be read ends the program before the
    // table is printed.
    for (int i = 2; i < argc; ++i)
        machine.ApplyAxisValues({ReadAxisValue(argv[i])});
    ShowAxes(*definition, machine);

    using namespace rovan::vxRovanMachDefHelper;
    const auto& names = definition->GetNameMap();
    const misc::vxstring tool = FindTool(names);
    const misc::vxstring work = FindWork(names);
    // An empty name means that nothing was found. The check comes after the table, so a machine
    // without a tool still shows its axes.
    if (tool.empty() || work.empty())
        throw std::invalid_argument("the machine needs a tool and a workpiece to tell where one stands on the other");
    // The columns of the matrix are the directions of the tool's x, y and z axis, and the place of its tip.
    const auto place = machine.GetRelativeObjectTransform(tool, work);
    std::printf(
        "tip of the tool on the workpiece:  x %9.3f  y %9.3f  z %9.3f\n", place(0, 3), place(1, 3), place(2, 3));
    // Column 2 is the z axis of the tool. It is a direction, so it gets more decimals than the
    // place, and no unit.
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
    // Wrong arguments end up here, as std::invalid_argument, and therefore the usage is shown here
    // and not above.
    std::fprintf(
        stderr, "pose: %s\nusage: pose machine.xml [axis=value ...]     for example X=12.5 A=-90\n", error.what());
    return 1;
}
