#pragma once

#include <rovan/toolpath/drawing/DrawnSituation.h>
#include <rovan/toolpath/drawing/GlPoints.h>
#include <rovan/toolpath/drawing/PointColors.h>
#include <rovan/toolpath/drawing/shownvertices.h>

#include <rovan/toolpath/data/vxToolPathGraphic.h>

#include <functional>
#include <memory>
#include <optional>

namespace tpgraphic
{

class SweptVolumes;

/// A toolpath as OpenGL has it: all points once, with one colour each. Whatever is drawn of them is a list of runs.
///
/// It is made in a context that is current, and used in the same or one that shares its objects. It can end anywhere.
class ToolpathPicture
{
public:
    using Graphic = misc::vxAutoPointer<rovan::vxToolPathGraphic<float>>;
    using IsWithinMove = std::function<bool(const ToolpathPlace&)>;

    /// See vxTpDrawChain::SetGraphic. Points and tools stay as they are.
    ToolpathPicture(const Graphic& graphic, IsWithinMove isWithinMove, GlPoints::Store store);

    [[nodiscard]] bool IsCurrent() const noexcept { return m_points.IsCurrent(); }
    [[nodiscard]] GlPoints::Store GetStore() const noexcept { return m_points.GetStore(); }

    /// These points have other colours, contacts or thick lines.
    void UpdateColors(const ToolpathRange& range);

    /// @param volumes drawn by somebody else in place of lines, or null
    void Draw(const DrawnSituation& situation, const ToolpathRange& displayed, const SweptVolumes* volumes);

private:
    struct Operation
    {
        std::size_t firstPoint = 0; ///< among all that are drawn
        std::size_t pointCount = 0;
        std::size_t number = 0; ///< among those in which the tool works, from 0
        VertexRun changed = {}; ///< points whose colours OpenGL doesn't have yet
        bool isSwept = false;
        VertexRuns lines = {};
        VertexRuns points = {};
        ThickRuns thickLines = {};
        ThickRuns thickPoints = {};
    };

    /// What the runs depend on.
    struct Selection
    {
        ShownMoves moves;
        bool showsPoints = false; ///< or the tool there
        bool showsThickRuns = false;
        bool showsPointsWithinMoves = false;

        friend bool operator==(const Selection&, const Selection&) = default;
    };

    [[nodiscard]] const OperationKeeper& GetKeeper(std::size_t operation) const;
    [[nodiscard]] IsPointHidden GetHiddenPoints(std::size_t operation) const;

    void Follow(const DrawnSituation& situation);
    void SelectRuns(std::size_t operation);
    void SelectThickRuns(std::size_t operation);
    void UploadColors(std::size_t operation);
    void MakeToolAxes();

    template <class Function>
    void ForEachOperation(const ToolpathRange& range, const Function& function) const;
    void DrawLines(const ToolpathRange& range, float width) const;
    void DrawThickRuns(const ToolpathRange& range, float normalWidth) const;
    void DrawTools(const ToolpathRange& range, const vxToolpathGraphicIniParams& settings) const;
    void DrawCurrentMove(const DrawnSituation& situation) const;
    void SetColor(const misc::vxColor& color) const;

    Graphic m_graphic;
    IsWithinMove m_isWithinMove;
    std::vector<Operation> m_operations;
    GlPoints m_points;
    std::unique_ptr<GlPoints> m_toolAxes; ///< both ends for each point; null until they are shown
    std::optional<PointColors> m_colors;  ///< those that OpenGL has; empty for none
    std::optional<Selection> m_selection;

    // In the frame that is being drawn.
    bool m_isHighlighted = false;
    float m_scale = 1; ///< see vxTpDrawChain::Draw
};

} // namespace tpgraphic
