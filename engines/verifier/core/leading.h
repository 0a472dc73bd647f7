#pragma once

#include <engines/verifier/core/Bodies.h>

#include <cadcam/values/vxTPoint2d.h>

namespace verifier
{

/// Whether the one of two flat shapes gets somewhere before the other one, which comes there later on the same way.
/// @param way in the plane of the shapes
/// @param least how far it must be ahead
[[nodiscard]] bool GoesAhead(const Bodies& one, const Bodies& other, const cadcam::vxTPoint2d<double>& way,
                             double least);

}
