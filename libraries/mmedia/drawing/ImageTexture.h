#pragma once

#include <mmedia/text/Texture.h>

#include <platform/Image.h>

#include <vector>

namespace mmedia
{

/// A picture that OpenGL draws, in whatever context is current.
class ImageTexture
{
public:
    enum class Wrap
    {
        Clamp,
        Repeat
    };

    /// The picture may be empty.
    explicit ImageTexture(platform::Image image) : m_image(std::move(image)) {}

    [[nodiscard]] bool IsEmpty() const noexcept { return m_image.IsEmpty(); }
    [[nodiscard]] const platform::PixelSize& GetSize() const noexcept { return m_image.size; }

    /// Binds its texture, in which the picture's top row comes first.
    /// @returns false for an empty picture; nothing is bound then
    bool Bind(Wrap wrap = Wrap::Clamp);

private:
    platform::Image m_image;
    std::vector<Texture> m_textures; ///< one for each group of contexts that share theirs
};

} // namespace mmedia
