#pragma once

#include <mmedia/text/AttributeScope.h>

namespace mmedia
{

/// For who draws with a scene (see vxOpenGLSceneNotificationHandler): a light from the viewer, colours as materials and
/// all depths, whatever was set before. At its end all is as it was.
class HookDrawingScope
{
public:
    HookDrawingScope();

private:
    AttributeScope m_attributes;
};

} // namespace mmedia
