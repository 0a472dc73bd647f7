// Something of each type that scripts/gdb.py prints, for gdb to stop at.

#include <cadcam/curves/vx2dArc.h>
#include <cadcam/curves/vx2dContour.h>
#include <cadcam/curves/vx2dLine.h>
#include <cadcam/mesh/vxTMesh.h>

#include <misc/core/vxstring.h>

namespace
{

struct Things
{
    misc::vxstring text = u"5 \u00B5m";
    misc::vxstring noText;
    misc::vxAutoPointer<misc::vxstring> pointer = misc::MakeAutoPointer<misc::vxstring>(text);
    misc::vxAutoPointer<misc::vxstring> copy = pointer;
    misc::vxAutoPointer<misc::vxstring> empty;
    cadcam::vx2dContour<double> contour;
    cadcam::vxTMesh<float> mesh{measures::vxMeasurable::Units::Metric};
};

// Must not be inlined, or a breakpoint on it would have no call to stop at.
[[gnu::noinline]] void Stop(const Things& things)
{
    // Emits no instruction, but counts as using the object and all memory, so the compiler must
    // have stored every member by now.
    asm volatile("" : : "r"(&things) : "memory");
}

} // namespace

int main()
{
    Things things;
    things.contour.PushBack(cadcam::vx2dLine<double>({0, 0}, {2.5, 0}));
    // Starts at (2.5, 0), where the line ends. Both of its ends lie 1 away from (2.5, 1).
    things.contour.PushBack(cadcam::vx2dArc<double>({2.5, 1}, {2.5, 0}, {2.5, 2}, false));
    things.mesh.AddTriangle({0, 0, 0}, {1, 0, 0}, {0, 1, 0});
    Stop(things);
    return things.mesh.GetPoints().size() == 3 && things.mesh.GetTriangles().size() == 1 ? 0 : 1;
}
