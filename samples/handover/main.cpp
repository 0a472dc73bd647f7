// Merges the two channels of a job into one sequence, and shows where the machine goes and which part is where.

#include "HandOver.h"

#include <rovan/machine/v2xml/vxV2XMLReader.h>
#include <rovan/multistream/merge/vxRovanMultiStreamOperationBuilder.h>

#include <misc/core/vxException.h>

#include <cstdio>

namespace
{

// The table relies on each move keeping its axis values in the order of the operation's axis
// names, since nothing else ties a value to its heading.
void Show(const vxRovanCADCAMInputOperation& operation)
{
    std::printf("\n%s\n", operation.GetComment().ToAscii().c_str());
    for (const vxRovanOperationDefines::Mounting& mounting : operation.GetMountings())
        std::printf("%s on %s\n", mounting.object.ToAscii().c_str(), mounting.mountPoint.ToAscii().c_str());

    // This word has seven letters, as wide as the %7.2f of the times, and each name takes eight
    // characters like the values under it, so that the columns line up.
    std::printf("seconds");
    for (const misc::vxstring& axis : operation.GetAxisNames())
        std::printf("%8s", axis.ToAscii().c_str());
    std::printf("\n");
    for (const vxEnrichedPostedMove& move : *operation.GetEnrichedPostedTP())
    {
        std::printf("%7.2f", move.GetTime());
        for (const float value : move.GetAxisValues())
            std::printf("%8.1f", value);
        std::printf("\n");
    }
}

} // namespace

int main(int argc, char** argv)
try
{
    if (argc != 2)
    {
        std::fprintf(stderr, "usage: handover samples/machines/millturn/millturn.xml\n");
        return 1;
    }
    // The reader works on this stream, so it has to be open before the machine can be read.
    vxIMachineStream files(argv[1]);
    const auto machine = rovan::vxV2XMLReader(files).Read();
    const vxRovanOperationsProgramme programme = handover::MakeProgramme();
    vxRovanMultiStreamOperationBuilder builder(programme, machine, nullptr);
    // What comes out here are the merged operations, no longer those of the programme that went
    // in.
    for (const vxRovanCADCAMInputOperation& operation : builder.BuildMultiStreamOperations())
        Show(operation);
    return 0;
}
catch (const misc::vxException& error)
{
    std::fprintf(stderr, "handover: %s\n", error.GetMessageWithHistory().ToAscii().c_str());
    return 1;
}
