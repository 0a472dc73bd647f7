#pragma once

#include <rovan/operations/input/vxRovanOperationDefines.h>
#include <rovan/toolpath/data/vxToolPathGraphic.h>
#include <rovan/toolpath/settings/vxToolpathGraphicIniParams.h>

#include <list>
#include <map>
#include <utility>

namespace opCollection
{
class vxRovanOperationIterator;
}
namespace rovan
{
class mkdKinematicObject;
}

namespace tpgraphic
{

/// The ways of the tools over the parts: how they are coloured, and how much of them is drawn. The facade has it.
///
///     tpgraphic::vxToolpathBaseManager& toolpaths = *facade.GetToolpathManager();
///     toolpaths.GetIniParams().SetDrawMode(tpgraphic::vxToolpathColorScheme::Feed);
///     toolpaths.RefreshColoring();
///
/// There is a toolpath for each tool and what it works on. They are worked out when somebody first needs them, and then
/// kept until the programme or the machine changes; another colouring takes next to no time.
class ROVAN_API vxToolpathBaseManager
{
public:
    using ToolpathDrawModes = vxToolpathColorScheme::ToolpathDrawModes;
    using ToolpathPosition = ToolpathSettings::ToolpathPosition;
    using Graphic = misc::vxAutoPointer<rovan::vxToolPathGraphic<float>>;
    using Point = cadcam::vxTPoint3d<float>;
    using ToolJob = vxRovanOperationDefines::ToolJob;
    using OperationIterator = opCollection::vxRovanOperationIterator;

    /// By the tool, and then by what it works on.
    struct ToolJobOrder
    {
        bool operator()(const ToolJob& left, const ToolJob& right) const
        {
            return std::pair(left.toolName.View(), left.objectName.View()) <
                   std::pair(right.toolName.View(), right.objectName.View());
        }
    };

    vxToolpathBaseManager() = default;
    vxToolpathBaseManager(const vxToolpathBaseManager&) = delete;
    vxToolpathBaseManager& operator=(const vxToolpathBaseManager&) = delete;
    virtual ~vxToolpathBaseManager() = default;

    /// Shows what has been changed in the settings. To be called after a change of the colouring or its colours; for
    /// all else RefreshDrawing is enough.
    /// @returns true
    virtual bool RefreshColoring() = 0;
    virtual bool RefreshDrawing() = 0;

    /// The caption is in the user's language. Empty for what the machine doesn't have, such as a second rotary axis.
    /// @throws vxRovanToolpathExceptionHandler "Draw mode not defined" for other numbers
    [[nodiscard]] virtual misc::vxstring GetDrawModeCaption(ToolpathDrawModes mode) const = 0;
    /// Whether the mode says anything about what is loaded.
    [[nodiscard]] virtual bool IsDrawModeAvailable(ToolpathDrawModes mode) const = 0;
    /// @throws vxRovanToolpathExceptionHandler "Unknown toolpath position.\nPlease review the code."
    [[nodiscard]] virtual misc::vxstring GetToolpathPositionCaption(ToolpathPosition position) const = 0;

    /// Those that are drawn on this toolpath geometry of the machine.
    [[nodiscard]] virtual std::list<Graphic> GetActiveToolpathGraphics(const misc::vxstring& target) const = 0;
    /// What the host has drawn stands for those that haven't been worked out, and in the draw mode None for all.
    [[nodiscard]] virtual std::map<ToolJob, Graphic, ToolJobOrder> GetGraphicsByAssociation() const = 0;

    [[nodiscard]] virtual ToolpathPosition GetToolpathPosition() const = 0;
    /// Takes effect with RefreshColoring.
    /// @throws vxRovanToolpathExceptionHandler for other values
    virtual void SetToolpathPosition(ToolpathPosition position) = 0;

    /// Takes the simulation to the move that the user has picked.
    /// @param first of both ends of a piece of what is drawn, in the scene, the one that he means
    /// @returns false where there is no such move
    virtual bool PickToolpathPoint(const Point& first, const Point& second) = 0;

    // How far the toolpaths reach, and how fast they go: in all, or in one operation. Rapid moves have no feed.

    [[nodiscard]] virtual bool AreMinMaxCoordinatesSet() const = 0;
    /// @throws misc::vxException "Min Max Coordinates have not been set yet", as do the next three
    virtual void GetMinMaxCoordinates(Point& min, Point& max) const = 0;
    virtual void GetFeedRateRange(float& min, float& max) const = 0;
    /// Leaves them alone for an operation without a toolpath, as does the next one.
    virtual void GetOperationMinMaxCoordinates(const OperationIterator& operation, Point& min, Point& max) const = 0;
    virtual void GetOperationFeedRateRange(const OperationIterator& operation, float& min, float& max) const = 0;

    /// Serves the scene. OpenGL must be ready to draw.
    /// @param object a toolpath geometry of the machine
    virtual void Draw(const rovan::mkdKinematicObject& object) = 0;

    /// Whether the values of the colours follow what the programme has. Only for colourings that measure something.
    virtual void EnableAutoAdjust(bool isOn) = 0;
    [[nodiscard]] virtual bool IsAutoAdjustEnabled() const = 0;

    /// What is drawn when it isn't all.
    /// @param isSingle whether only a part is drawn; else the numbers stay as they are
    /// @param isNoneMode whether that is what the host has drawn itself; then the numbers are those of its first and
    /// last point, counted from 1. Else the first one is the operation's number.
    virtual void GetSingleOperationInfo(bool& isSingle, bool& isNoneMode, std::uint32_t& first,
                                        std::uint32_t& second) const = 0;

    /// The colour in which the way to the end of a move is drawn. Black where several tools give it different ones, and
    /// where there is none.
    /// @param association null for all tools
    /// @param move its number in the programme, from 1
    /// @throws misc::vxException for a number that no move has
    [[nodiscard]] virtual misc::vxColor GetMoveColor(const ToolJob* association, std::uint32_t move) = 0;

    /// @param axis 1 or 2
    /// @returns an empty name where the machine has no such axis
    [[nodiscard]] virtual misc::vxstring GetRotaryAxisName(std::uint32_t axis) const = 0;
    /// (-1, 1) where it has none.
    [[nodiscard]] virtual std::pair<double, double> GetRotaryAxisLimits(std::uint32_t axis) const = 0;

    /// They are worked out anew when they are needed next.
    virtual void InvalidateToolpathGraphics() = 0;

    // What hosts have drawn themselves: handed in with the operations, or in files that the machine names.

    virtual void ReleaseLoadedToolpathGraphics() = 0;
    /// @returns whether there is any file
    virtual bool LoadToolpathFiles() = 0;
    [[nodiscard]] virtual bool HasToolpathFiles() const = 0;
    [[nodiscard]] virtual bool HasLoadedToolpathGraphic() const = 0;

    /// Changes are seen after RefreshColoring.
    [[nodiscard]] virtual vxToolpathGraphicIniParams& GetIniParams() = 0;
    virtual void SetIniParams(const vxToolpathGraphicIniParams& settings) = 0;
    /// All colours as built in.
    virtual void ResetColorSchemeList() = 0;

    /// There is nothing to be drawn any more, until operations are loaded.
    virtual void ClearToolpathGraphics() = 0;
    /// Does nothing for a graphic that is null or empty.
    virtual void AddLoadedToolpathGraphic(Graphic graphic) = 0;

    /// Whether the simulation stands at a move that leads somewhere.
    [[nodiscard]] virtual bool IsCurrentMoveAnalysable() const = 0;
    /// Metric without a machine.
    [[nodiscard]] virtual measures::vxUnitsFactory::Units GetMachineUnits() const = 0;

    [[nodiscard]] virtual bool IsToolpathGraphicAvailable() const = 0;
    /// Works the toolpaths out unless they are there. Takes its time in large programmes.
    /// @returns whether there is anything to be drawn
    virtual bool EnsureToolpathGraphic() = 0;

    // These change what is drawn, and show it: see vxRovanToolpathGraphicIf.

    virtual void RenderOnToolCenter() = 0;
    virtual void RenderOnToolTip() = 0;
    virtual void RenderAllOperations() = 0;
    virtual void RenderSingleOperation() = 0;
    virtual void RenderFollow() = 0;
    virtual void RenderTrace() = 0;
    virtual void RenderSegment() = 0;
    virtual void RenderToolVector(bool isOn) = 0;
    virtual void RenderToolpathPoints(bool isOn) = 0;
    virtual void RenderLeads(bool isOn) = 0;
    virtual void RenderLinks(bool isOn) = 0;
    virtual void RenderThickenOperation(bool isOn) = 0;

    /// The scheme as it is built in.
    [[nodiscard]] virtual misc::vxAutoPointer<vxToolpathColorScheme>
    GetDefaultColorScheme(ToolpathDrawModes mode) const = 0;
    /// Gives each tool or operation of the programme a colour, and no others. Does nothing for other modes.
    virtual void BuildNumberColorScheme(ToolpathDrawModes mode) = 0;
};

} // namespace tpgraphic
