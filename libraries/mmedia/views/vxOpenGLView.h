#pragma once

#include <mmedia/views/vxOpenGLViewGraphNode.h>

namespace mmedia
{

/// A leaf of the view graph: something that is seen.
class vxOpenGLView : public vxOpenGLViewGraphNode
{
public:
    void Accept(vxOpenGLViewGraphNodeVisitor& visitor) final { visitor.VisitView(*this); }
    void Draw(const BarPainter&) final { DrawContent(); }

    virtual void DrawContent() = 0;
};

} // namespace mmedia
