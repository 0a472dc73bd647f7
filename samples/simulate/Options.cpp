/*
 * Reads the command line into Options. Pairs of an option and its value are taken from the front
 * until something else comes, and the two arguments that are left must be the machine and the
 * programme. Whatever doesn't fit is thrown with the help behind it. The texts aren't copied, so
 * the arguments have to live as long as the options do.
 */
#include "Options.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

// The extern declaration in the header makes this constant visible to other files. A new option
// needs a line here, one in the table below, and a field.
const std::string_view Help = R"(usage: simulate [OPTION VALUE]... MACHINE.xml PROGRAMME.txt (or JOB.sim)

Runs a programme on a machine and tells what goes wrong. The exit code is 0 when
there were neither faults nor warnings; near misses are no faults.

  --picture FILE.png    where the first collision begins, or else the part
  --toolpath COLOURS    the picture shows the way of the tool, too, coloured by
                        feed, height, collisions, sequence, operation or tool
  --film FILE.mp4       the work from near by, in half a minute
  --part FILE.stl       what is left of the stock
  --report FILE.xml     all that has happened, instead of a line for each
  --setup FILE.zip      what the machinist has to mount, and where
  --save JOB.sim        the programme with its tools, to be simulated again
  --presentation FILE   a program that shows all of it to somebody who has
                        nothing of this software
  --clearance DISTANCE  how near a tool may come to the machine, in the unit of
                        the machine's file; 5 mm unless you say otherwise. What
                        is nearer is a near miss; 0 looks for none
)";

// The name of the program must not be among the arguments, or it would count as the machine.
Options ReadOptions(std::span<char*> arguments)
{
    constexpr std::pair<std::string_view, const char * Options::*> Names[] = {
        {"--picture", &Options::picture},
        {"--toolpath", &Options::toolpath},
        {"--film", &Options::film},
        {"--part", &Options::part},
        {"--report", &Options::report},
        {"--setup", &Options::setup},
        {"--save", &Options::save},
        {"--presentation", &Options::presentation},
        {"--clearance", &Options::clearance},
    };
    Options options;
    // An option needs a value behind it, hence more than one argument. In "--part a.stl m.xml
    // p.txt" one round leaves the last two; a lone "--part" at the end stays and fails the count
    // below.
    for (; arguments.size() > 1 && std::string_view(arguments[0]).starts_with("--"); arguments = arguments.subspan(2))
    {
        const auto* const chosen = std::ranges::find(Names, arguments[0], [](const auto& name) { return name.first; });
        if (chosen == std::end(Names))
            throw std::invalid_argument(std::string("there is no option ") + arguments[0] + "\n\n" + std::string(Help));
        // An option given twice keeps its last value. The values remain text and aren't checked
        // here.
        options.*chosen->second = arguments[1];
    }
    if (arguments.size() != 2)
        throw std::invalid_argument("a machine and a programme are needed\n\n" + std::string(Help));
    options.machine = arguments[0];
    options.programme = arguments[1];
    return options;
}
