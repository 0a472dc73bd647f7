#include <cadcam/offset/offsetprofile.h>

#include <cadcam/errors/raising.h>

#include <cmath>

namespace cadcam
{

vx2dContour<double> OffsetProfileContour(const vx2dContour<double>& profile, const ProfileInset& inset)
{
    if (profile.GetElements().empty() || std::abs(inset.distance) <= 1e-12)
        return profile;
    ThrowNotImplemented();
}

} // namespace cadcam
