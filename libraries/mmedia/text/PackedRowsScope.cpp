/*
 * Saves the client's pixel storage settings, sets unpacking to rows without padding or skipped
 * pixels, and restores the caller's settings at the end.
 */
#include <mmedia/text/PackedRowsScope.h>

#include <GL/gl.h>

namespace mmedia
{

PackedRowsScope::PackedRowsScope()
{
    glPushClientAttrib(GL_CLIENT_PIXEL_STORE_BIT);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
    glPixelStorei(GL_UNPACK_SKIP_ROWS, 0);
    glPixelStorei(GL_UNPACK_SKIP_PIXELS, 0);
}

PackedRowsScope::~PackedRowsScope()
{
    glPopClientAttrib();
}

} // namespace mmedia
