#include <post/toolpaths/poles.h>

namespace post
{

void SmoothPoles(PostedSteps& /*steps*/, const PoseSolver& /*solver*/) {}

} // namespace post
