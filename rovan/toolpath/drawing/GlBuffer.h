#pragma once

#include <mmedia/drawing/GlOwner.h>

#include <cstddef>
#include <cstdint>

namespace tpgraphic
{

/// Memory of OpenGL. It is made in a context that is current, and can end anywhere.
class GlBuffer
{
public:
    /// @param data null to write it later
    /// @throws misc::vxException "Failed to create OpenGL buffer objects." when there is no memory for it
    explicit GlBuffer(std::size_t byteCount, const void* data = nullptr);
    ~GlBuffer() { m_owner.Delete(mmedia::GlOwner::Kind::Buffers, {&m_name, 1}); }
    GlBuffer(const GlBuffer&) = delete;
    GlBuffer& operator=(const GlBuffer&) = delete;

    [[nodiscard]] std::uint32_t GetName() const noexcept { return m_name; }

private:
    mmedia::GlOwner m_owner;
    std::uint32_t m_name = 0;
};

} // namespace tpgraphic
