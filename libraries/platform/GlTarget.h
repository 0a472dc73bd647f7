#pragma once

#include <platform/GlContext.h>
#include <platform/Image.h>
#include <platform/PixelSize.h>

#include <cstdint>
#include <span>
#include <vector>

namespace platform
{

/// Colour and depth (with stencil) to draw into, off screen and of any size.
///
/// It belongs to the context that was current when it was made, which has to be so for all calls. At the end of the
/// target only a host's context has to; else the target takes room until that context goes.
class GlTarget
{
public:
    /// Empty.
    GlTarget();
    ~GlTarget();
    GlTarget(const GlTarget&) = delete;
    GlTarget& operator=(const GlTarget&) = delete;

    /// Nothing happens when it is so already; else what it showed is lost, the new one is black, and has to be bound.
    /// @param samples for each pixel, for smooth edges: it gets as many as the system has and has room for, or a plain
    /// target
    /// @throws std::system_error when there is no room for it, or it is larger than the system can draw; it is empty
    /// then
    void Resize(const PixelSize& size, int samples = 0);

    [[nodiscard]] const PixelSize& GetSize() const noexcept { return m_size; }
    /// 0 for a plain one.
    [[nodiscard]] int GetSamples() const noexcept { return m_samples; }

    /// OpenGL draws into it from now on, and reads from it. With samples, it refuses to read: call Resolve before.
    void Bind() const;

    /// Makes one plain picture, and one plain depth, of all samples. OpenGL reads from these until the next Bind, and
    /// still draws into the target. Cheap for a plain one.
    void Resolve() const;

    /// What it shows, in 24 bits, top row first. Changes no binding.
    [[nodiscard]] Image ReadPixels() const;

    /// From 0 (near) to 1 (far), the lowest row first; 1 for what lies outside. Changes no binding.
    /// @param corner the lower left one, counted from that of the target
    [[nodiscard]] std::vector<float> ReadDepth(const PixelPoint& corner, const PixelSize& size) const;

private:
    friend class GlCanvas;

    struct Buffers
    {
        std::uint32_t framebuffer = 0;
        std::uint32_t color = 0;
        std::uint32_t depth = 0;
    };

    [[nodiscard]] static bool MakeBuffers(Buffers& buffers, const PixelSize& size, int samples);
    static void Delete(Buffers& buffers) noexcept;
    static void Empty(Buffers& buffers) noexcept;
    [[nodiscard]] bool TryResize(const PixelSize& size, int samples);
    void Clear();
    void CopyToPlain(std::uint32_t parts) const;

    /// 0xAARRGGBB, the lowest row first.
    void ReadInto(std::vector<std::uint32_t>& pixels) const;
    void ReadRows(int lowest, std::span<std::uint32_t> pixels) const;

    GlContext m_context;
    PixelSize m_size;
    int m_wantedSamples = 0;
    int m_samples = 0;
    Buffers m_drawn;
    Buffers m_plain; ///< of a target with samples: what Resolve makes
};

} // namespace platform
