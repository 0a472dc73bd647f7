// Describes an operation of three moves as a CAM program hands it in, and takes a machine through them.

#include <rovan/host/vxRovanKinematicProcessor.h>
#include <rovan/operations/input/vxRovanCADCAMInputOperation.h>

#include <cadcam/tools/revolved/vxEndMill.h>

#include <misc/core/vxException.h>

#include <cstdio>

namespace
{

// Builds the toolpath first, because the operation takes it, the axis names and the tool together
// when it is made.
vxRovanCADCAMInputOperation MakeOperation()
{
    // The order of these names counts: the values of each step below follow it, and so do the
    // indices under which a move keeps them.
    const std::vector<misc::vxstring> axes = {"X", "Y", "Z", "A", "C"};
    const struct
    {
        float values[5]; // one for each axis, in the machine's unit and in degrees
        bool isRapid;
    } steps[] = {
        {{0, 0, -100, -30, 45}, true},
        {{0, 0, -200, -30, 45}, false},
        {{50, 0, -200, -30, 45}, false},
    };

    const auto toolpath = misc::MakeAutoPointer<cadcam::vxEnrichedPostedTP>();
    for (const auto& [values, isRapid] : steps)
    {
        vxEnrichedPostedMove move(axes.size());
        for (std::size_t axis = 0; axis < axes.size(); ++axis)
            move.SetAxisValue(axis, values[axis]);
        move.SetRapid(isRapid);
        // The rapid move gets a feed rate as well, so its flag alone tells it from the others.
        move.SetFeedRate(800);
        toolpath->push_back(move);
    }

    const cadcam::vxEnrichedTool mill(misc::MakeAutoPointer<cadcam::vxEndMill>(), "tool", 1);
    vxRovanCADCAMInputOperation operation("X Y Z A C", axes, {mill}, {}, toolpath, "Mill a slot", 10);
    // The first name is the one given to the mill above. The same pair serves in main to ask where
    // the tool stands on the workpiece.
    operation.SetToolJobs({{"tool", "workpiece"}});
    return operation;
}

} // namespace

int main(int argc, char** argv)
try
{
    if (argc != 2)
    {
        std::fprintf(stderr, "usage: operation machine.xml\n");
        return 1;
    }
    vxRovanKinematicProcessor machine(argv[1]);
    const vxRovanCADCAMInputOperation operation = MakeOperation();
    std::printf("%d: %s\n", operation.GetNumber(), operation.GetComment().ToAscii().c_str());
    for (const vxEnrichedPostedMove& move : *operation.GetEnrichedPostedTP())
    {
        // The axes are set one after the other, and the place is asked for when the last of them
        // is set. From the second move to the third just X changes, from 0 to 50; the other four
        // get their old values again.
        for (const misc::vxstring& axis : operation.GetAxisNames())
            machine.ApplyAxisValues({{axis, move.GetAxisValue(operation.GetIndexForAxis(axis))}});
        const auto place = machine.GetRelativeObjectTransform("tool", "workpiece");
        // The fourth column of the matrix, index 3, holds the position. The blank after "feed"
        // makes it as long as "rapid".
        std::printf("%s to  x %9.3f  y %9.3f  z %9.3f\n",
                    move.IsRapid() ? "rapid" : "feed ",
                    place(0, 3),
                    place(1, 3),
                    place(2, 3));
    }
    return 0;
}
catch (const misc::vxException& error) // what the component raises; it is no std::exception
{
    std::fprintf(stderr, "operation: %s\n", error.GetMessageWithHistory().ToAscii().c_str());
    return 1;
}
