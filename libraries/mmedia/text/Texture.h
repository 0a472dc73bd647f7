#pragma once

#include <cstdint>

namespace mmedia
{

/// A texture of OpenGL. Its owner may go at any time, whatever context is current then: it is deleted when its group of
/// contexts gets another texture.
class Texture
{
public:
    /// Makes one in the current context, and binds it.
    Texture();
    ~Texture();
    Texture(Texture&& other) noexcept;
    Texture& operator=(Texture&& other) noexcept;

    void Bind() const;
    /// The contexts that know it, as platform::GlContext has them.
    [[nodiscard]] std::uint64_t GetShareGroup() const noexcept { return m_shareGroup; }

private:
    std::uint64_t m_shareGroup;
    std::uint32_t m_name = 0;
};

} // namespace mmedia
