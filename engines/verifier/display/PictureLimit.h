#pragma once

#include <engines/verifier/display/PieceMaker.h>

namespace verifier
{

/// Where a picture ends and another one goes on.
struct PictureLimit
{
    cadcam::BoundingBox<Vector> box;
    bool isInside = false; ///< what lies in the box is left, else what lies around it

    bool operator==(const PictureLimit&) const = default;
};

/// Takes away what lies beyond the limit. Triangles across it are cut.
void Clip(Piece& piece, const PictureLimit& limit);

}
