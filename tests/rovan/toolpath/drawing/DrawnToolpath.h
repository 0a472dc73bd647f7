#pragma once

#include <rovan/toolpath/drawing/vxTpDrawChain.h>

#include <mmedia/drawing/DrawingScope.h>
#include <mmedia/drawing/opengl.h>

#include <platform/GlContextScope.h>
#include <platform/GlTarget.h>
#include <platform/GlTargetScope.h>

#include <optional>

namespace tests
{

using Toolpath = rovan::vxToolPathGraphic<float>;

/// Shows each line of a toolpath alone: operations lie above each other, and each point lies right of the one before.
class ToolpathSheet
{
public:
    static constexpr int Distance = 6; ///< pixels between points, and between operations

    ToolpathSheet(int columns, int rows, const platform::GlContext& context = platform::GlContext::Create())
        : m_contextScope(context), m_size{(columns + 1) * Distance, (rows + 1) * Distance}
    {
        m_target.Resize(m_size);
        m_targetScope.emplace(m_target);
        glViewport(0, 0, m_size.width, m_size.height);
        glMatrixMode(GL_PROJECTION);
        glOrtho(0, m_size.width, 0, m_size.height, -100, 100);
        glMatrixMode(GL_MODELVIEW);
        glEnable(GL_DEPTH_TEST);
        glEnable(GL_LIGHTING);
    }

    /// In the middle of a pixel.
    [[nodiscard]] static Toolpath::OpKeeper::Point GetPlace(std::size_t operation, std::size_t point)
    {
        return {static_cast<float>((point + 1) * Distance) - 0.5F,
                static_cast<float>((operation + 1) * Distance) - 0.5F,
                0};
    }

    /// @param drawBefore whatever else is in the picture
    void Draw(tpgraphic::vxTpDrawChain& chain, const tpgraphic::DrawnSituation& situation, void (*drawBefore)() = [] {})
    {
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        drawBefore();
        const mmedia::DrawingScope scope;
        chain.Draw(situation);
        m_picture = m_target.ReadPixels();
    }

    /// Red, green and blue, a byte each, beside the point: black where nothing is drawn.
    [[nodiscard]] std::uint32_t GetColor(std::size_t operation, std::size_t point, int right, int up = 0) const
    {
        const auto place = GetPlace(operation, point);
        const int column = static_cast<int>(place.x) + right;
        const int row = m_size.height - 1 - static_cast<int>(place.y) - up;
        const auto* const pixel = &m_picture.pixels[static_cast<std::size_t>(3 * (row * m_size.width + column))];
        return static_cast<std::uint32_t>(pixel[0] << 16 | pixel[1] << 8 | pixel[2]);
    }
    /// Of the line from the point to the next one.
    [[nodiscard]] std::uint32_t GetLineColor(std::size_t operation, std::size_t point) const
    {
        return GetColor(operation, point, Distance / 2);
    }

private:
    platform::GlContextScope m_contextScope;
    platform::PixelSize m_size;
    platform::GlTarget m_target;
    std::optional<platform::GlTargetScope> m_targetScope;
    platform::Image m_picture;
};

} // namespace tests
