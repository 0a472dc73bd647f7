#pragma once

#include <mmedia/drawing/vxOpenGLScene.h>

#include <platform/GlContextScope.h>
#include <platform/GlTarget.h>
#include <platform/GlTargetScope.h>

#include <optional>
#include <string>

namespace tests
{

/// A small picture that scenes draw into. Its context is current while it lives.
///
/// A unit of a scene is a pixel, the origin lies in the lower left corner, and z runs towards the viewer, from where
/// the light comes.
class OffscreenView
{
public:
    static constexpr int Width = 120;
    static constexpr int Height = 80;

    explicit OffscreenView(int samples = 0);

    [[nodiscard]] const platform::GlContext& GetContext() const noexcept { return m_context; }

    /// Lets the scene draw here.
    void Bind(mmedia::vxOpenGLScene& scene) const;

    /// A whole frame.
    void Draw(mmedia::vxOpenGLScene& scene) const;
    static void Clear();

    /// "red", "green", "blue", "grey" or "black", with "dark " before it for what has less than half the light; "white"
    /// where nothing was drawn.
    [[nodiscard]] std::string GetColor(int x, int y) const;

private:
    platform::GlContext m_context = platform::GlContext::Create();
    platform::GlContextScope m_contextScope{m_context};
    platform::GlTarget m_target;
    std::optional<platform::GlTargetScope> m_targetScope;
};

} // namespace tests
