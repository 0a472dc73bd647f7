#pragma once

#include <mmedia/drawing/ProjectionState.h>

#include <vector>

namespace VerifierUtil
{

namespace vxRefineHelpers
{

/// Draws exactly that whose visible surface is wanted, with the matrices that OpenGL has.
class DrawCallback
{
public:
    virtual ~DrawCallback() = default;
    virtual void Draw() = 0;
};

}

/// How far away what one sees is.
struct DepthCapture
{
    std::vector<float> depths; ///< from 0 (near) to 1 (far, or nothing), the lowest row first; of the whole viewport
    mmedia::ProjectionState view;
    int depthBits = 24; ///< as finely as depths are told apart

    /// Draws off screen: the frame that is being made, and the settings of OpenGL, stay as they are.
    /// @returns without depths where there is no context or the viewport has no size
    [[nodiscard]] static DepthCapture Make(vxRefineHelpers::DrawCallback& callback);
};

}
