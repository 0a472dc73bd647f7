#pragma once

#include <mmedia/text/MatrixScope.h>

namespace tpgraphic
{

/// Lines that lie on a surface are seen while it lives: what is drawn wins against what lies a little nearer to the
/// viewer.
class ForegroundScope
{
public:
    /// @param distance in the coordinates of the viewer; a few pixels are always added
    explicit ForegroundScope(float distance);

private:
    mmedia::MatrixScope m_projection{mmedia::MatrixScope::Stack::Projection};
};

} // namespace tpgraphic
