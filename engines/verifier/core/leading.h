#pragma once

#include <engines/verifier/core/Bodies.h>

#include <cadcam/values/vxTPoint2d.h>

namespace verifier
{

/// How far one of two flat shapes is ahead of the other one, which comes to the same places later on its way; at most,
/// and 0 when it is never the first.
/// @param way in the plane of the shapes
[[nodiscard]] double GetLead(const Bodies& one, const Bodies& other, const cadcam::vxTPoint2d<double>& way);

}
