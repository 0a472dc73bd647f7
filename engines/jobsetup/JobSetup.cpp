/*
 * Adds docking frames to the job set-up and gives a nameless one its name first.
 */
#include <engines/jobsetup/JobSetup.h>

#include <misc/core/numbertext.h>

#include <algorithm>

namespace vxJobSetup
{

void JobSetup::AddDockingFrame(const misc::vxAutoPointer<DockingFrame>& each)
{
    constexpr std::ptrdiff_t FirstNumber = 3;
    const auto isPlug = [](const misc::vxAutoPointer<DockingFrame>& frame)
    { return dynamic_cast<const DockingFramePlug*>(frame.Get()) != nullptr; };
    // The frame isn't in the list yet, so with two plugs there a nameless third becomes
    // "JSDockingFramePlug5".
    if (each->name.empty())
        each->name = (isPlug(each) ? u"JSDockingFramePlug" : u"JSDockingFrameSocket") +
                     misc::ToString(FirstNumber + std::ranges::count(m_dockingFrames, isPlug(each), isPlug));
    m_dockingFrames.push_back(each);
}

} // namespace vxJobSetup
