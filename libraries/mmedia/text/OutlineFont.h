#pragma once

#include <misc/core/vxstring.h>

namespace mmedia
{

/// Letters as flat polygons, one unit high, to be placed in space. Any text can be written, not only Latin letters.
///
/// Nothing of OpenGL is made before the first text is drawn.
class OutlineFont
{
public:
    OutlineFont() = default;
    ~OutlineFont();
    OutlineFont(const OutlineFont&) = delete;
    OutlineFont& operator=(const OutlineFont&) = delete;

    /// How far a text reaches along x.
    [[nodiscard]] float GetAdvance(const misc::vxstring& text) const;

    /// Draws along x from where the model-view matrix stands, in the current colour.
    void Draw(const misc::vxstring& text);

    /// Deletes what OpenGL keeps of it; the context must be current. The next text makes it anew.
    void Release();
};

} // namespace mmedia
