#pragma once

#include <rovan/control/SteppedSimulation.h>
#include <rovan/toolpath/HostToolpath.h>
#include <rovan/toolpath/JobToolpath.h>
#include <rovan/toolpath/ShownToolpaths.h>
#include <rovan/toolpath/ToolpathScene.h>
#include <rovan/toolpath/drawing/DrawnSituation.h>

#include <cadcam/curves/vx3dPolyLine.h>
#include <cadcam/values/BoundingBox.h>

namespace tpgraphic
{

/// Has the toolpaths of the simulation: works them out, colours them and draws them.
class vxToolpathCoreManager final : public vxToolpathBaseManager, public ShownToolpaths
{
public:
    using Box = cadcam::vx3dBoundingBox<float>;
    using PickedLines = std::vector<misc::vxAutoPointer<cadcam::vx3dPolyLine<float>>>;

    /// Both live until Disconnect.
    /// @param iniFileName beside the host's program when it isn't a whole path. Without the file there are the built-in
    /// settings.
    vxToolpathCoreManager(SteppedSimulation& simulation, ToolpathScene& scene, const misc::vxstring& iniFileName);
    ~vxToolpathCoreManager() override;

    /// The simulation ends. Hosts may keep the manager, which has nothing to do any more.
    void Disconnect();

    // For the simulation: see ShownToolpaths

    void TakeProgramme() override;
    void Forget() override;
    void SetHostGraphic(const HostGraphic& graphic) override;
    [[nodiscard]] HostGraphic GetHostGraphic() const override;
    void OnPartsChanged() override;
    void OnPartsMoved() override { m_recorded = std::nullopt; }
    void Renew() override;

    [[nodiscard]] Follower GetFollower() const override { return m_follower; }

    // For whoever draws, picks and marks toolpaths

    /// One for each tool and what it works on, in the order in which the programme first uses them.
    [[nodiscard]] const std::vector<JobToolpath>& GetToolpaths() const noexcept { return m_toolpaths; }
    [[nodiscard]] std::vector<JobToolpath>& GetToolpaths() noexcept { return m_toolpaths; }
    /// The toolpath geometry of the machine on which it is drawn; empty for none.
    [[nodiscard]] misc::vxstring GetTargetName(const JobToolpath& toolpath) const;
    /// Of the first toolpath, else "toolpath".
    [[nodiscard]] misc::vxstring GetDefaultTargetName() const;
    [[nodiscard]] DrawnSituation GetDrawnSituation() const;
    /// What users can point at of all that is drawn on this toolpath geometry, in its own coordinates.
    [[nodiscard]] PickedLines GetPickedLines(const rovan::mkdKinematicObject& object) const;
    /// Of all that is drawn on this toolpath geometry, in its own coordinates.
    [[nodiscard]] Box GetDisplayedBoundingBox(const rovan::mkdKinematicObject& object) const;

    /// In the place of the one with the same mode, also in what is drawn.
    void SetColorScheme(const vxToolpathColorScheme& scheme);

    /// Whether anybody has asked for them, also for an earlier programme.
    [[nodiscard]] bool AreWanted() const noexcept { return m_areWanted; }

    /// Highlights it in the colouring that shows it among the others.
    void HighlightCurrentOperation();

    /// Shows what hosts have drawn, if that is to be seen. To be called when there is another picture, too.
    void ShowHostToolpaths();

    /// Null after Disconnect.
    [[nodiscard]] SteppedSimulation* GetSimulation() const noexcept { return m_simulation; }
    [[nodiscard]] ToolpathScene* GetScene() const noexcept { return m_scene; }

    // For hosts: see vxToolpathBaseManager

    bool RefreshColoring() override;
    bool RefreshDrawing() override;
    [[nodiscard]] misc::vxstring GetDrawModeCaption(ToolpathDrawModes mode) const override;
    [[nodiscard]] bool IsDrawModeAvailable(ToolpathDrawModes mode) const override;
    [[nodiscard]] misc::vxstring GetToolpathPositionCaption(ToolpathPosition position) const override;
    [[nodiscard]] std::list<Graphic> GetActiveToolpathGraphics(const misc::vxstring& target) const override;
    [[nodiscard]] std::map<ToolJob, Graphic, ToolJobOrder> GetGraphicsByAssociation() const override;
    [[nodiscard]] ToolpathPosition GetToolpathPosition() const override { return m_settings.GetToolpathPosition(); }
    void SetToolpathPosition(ToolpathPosition position) override;
    bool PickToolpathPoint(const Point& first, const Point& second) override;
    [[nodiscard]] bool AreMinMaxCoordinatesSet() const override;
    void GetMinMaxCoordinates(Point& min, Point& max) const override;
    void GetFeedRateRange(float& min, float& max) const override;
    void GetOperationMinMaxCoordinates(const OperationIterator& operation, Point& min, Point& max) const override;
    void GetOperationFeedRateRange(const OperationIterator& operation, float& min, float& max) const override;
    void Draw(const rovan::mkdKinematicObject& object) override;
    void EnableAutoAdjust(bool isOn) override;
    [[nodiscard]] bool IsAutoAdjustEnabled() const override { return m_settings.IsAutoAdjustEnabled(); }
    void GetSingleOperationInfo(bool& isSingle, bool& isNoneMode, std::uint32_t& first,
                                std::uint32_t& second) const override;
    [[nodiscard]] misc::vxColor GetMoveColor(const ToolJob* association, std::uint32_t move) override;
    [[nodiscard]] misc::vxstring GetRotaryAxisName(std::uint32_t axis) const override;
    [[nodiscard]] std::pair<double, double> GetRotaryAxisLimits(std::uint32_t axis) const override;
    void InvalidateToolpathGraphics() override;
    void ReleaseLoadedToolpathGraphics() override;
    bool LoadToolpathFiles() override;
    [[nodiscard]] bool HasToolpathFiles() const override;
    [[nodiscard]] bool HasLoadedToolpathGraphic() const override;
    [[nodiscard]] vxToolpathGraphicIniParams& GetIniParams() override { return m_settings; }
    void SetIniParams(const vxToolpathGraphicIniParams& settings) override;
    void ResetColorSchemeList() override { m_settings.ResetColorSchemeList(); }
    void ClearToolpathGraphics() override;
    void AddLoadedToolpathGraphic(Graphic graphic) override;
    [[nodiscard]] bool IsCurrentMoveAnalysable() const override;
    [[nodiscard]] measures::vxUnitsFactory::Units GetMachineUnits() const override;
    [[nodiscard]] bool IsToolpathGraphicAvailable() const override;
    bool EnsureToolpathGraphic() override;
    void RenderOnToolCenter() override;
    void RenderOnToolTip() override;
    void RenderAllOperations() override;
    void RenderSingleOperation() override;
    void RenderFollow() override;
    void RenderTrace() override;
    void RenderSegment() override;
    void RenderToolVector(bool isOn) override;
    void RenderToolpathPoints(bool isOn) override;
    void RenderLeads(bool isOn) override;
    void RenderLinks(bool isOn) override;
    void RenderThickenOperation(bool isOn) override;
    [[nodiscard]] misc::vxAutoPointer<vxToolpathColorScheme>
    GetDefaultColorScheme(ToolpathDrawModes mode) const override;
    void BuildNumberColorScheme(ToolpathDrawModes mode) override;

private:
    using Programme = opCollection::vxRovanOperationListImpl;

    /// What recordings depend on beside the programme.
    struct RecordedSettings
    {
        ToolpathPosition position = ToolpathPosition::ToolTip;
        bool isToolAxisByRadius = false;
        float toolAxisLength = 0;

        friend bool operator==(const RecordedSettings&, const RecordedSettings&) = default;
    };
    [[nodiscard]] RecordedSettings GetRecordedSettings() const;

    /// Null without one.
    [[nodiscard]] const rovan::vxRovanMachDef* GetMachine() const;
    [[nodiscard]] bool IsInNoneMode() const { return m_settings.GetDrawMode() == vxToolpathColorScheme::None; }

    /// What is drawn now, on a toolpath geometry of the machine.
    struct Shown
    {
        misc::vxstring target;
        const Graphic& graphic;
        vxTpDrawChain& drawChain;
        DrawnSituation situation;
        const HostToolpath* hostToolpath = nullptr; ///< if it is one
    };
    [[nodiscard]] std::vector<Shown> GetShown() const;

    void AddToolpath(const ToolJob& job, std::size_t operation);
    [[nodiscard]] std::function<bool(const ToolpathPlace&)> FindPointsWithinMoves() const;
    void RecordAll();
    void ColourAll();
    void AttachToObjects();
    [[nodiscard]] ToolpathExtents GetExtents(const OperationIterator* operation) const;

    [[nodiscard]] std::uint32_t FindPickedMove(const Point& first, const Point& second);

    // See vxToolpathCoreManagerHostGraphics.cpp

    [[nodiscard]] std::map<misc::vxstring, misc::vxstring> FindToolpathFiles() const;
    [[nodiscard]] const JobToolpath* FindFollowedTool() const;
    void MatchHostToolpath();
    [[nodiscard]] DrawnSituation GetHostSituation(const HostToolpath& toolpath, DrawnSituation situation) const;
    [[nodiscard]] misc::vxColor GetHostMoveColor(std::uint32_t move);

    // See vxToolpathCoreManagerSwitches.cpp

    void NeedColouring();
    void ResetSwitches();
    void MoveToPosition(ToolpathPosition position);
    void Toggle(ToolpathSettings::ComplMode mode);
    template <class Value>
    void Switch(Value (vxToolpathGraphicIniParams::*get)() const noexcept,
                void (vxToolpathGraphicIniParams::*set)(Value) noexcept, Value value);

    SteppedSimulation* m_simulation; ///< null after Disconnect, as is the scene
    ToolpathScene* m_scene;
    Follower m_follower; ///< hears the simulation until Disconnect
    vxToolpathGraphicIniParams m_settings;
    std::shared_ptr<const Programme> m_programme; ///< of the toolpaths; null without one
    std::vector<std::size_t> m_moveCounts;        ///< of its operations
    std::vector<JobToolpath> m_toolpaths;
    std::optional<RecordedSettings> m_recorded; ///< empty when toolpaths have to be worked out
    bool m_areWanted = false;
    std::size_t m_highlightedOperation = 0;
    bool m_isShown = false;     ///< else nobody has seen these toolpaths yet
    bool m_isRecording = false; ///< the simulation goes through its programme for that, and tells of much
    std::map<misc::vxstring, HostToolpath> m_hostToolpaths; ///< by the toolpath geometries on which they are drawn
    const JobToolpath* m_followedTool = nullptr; ///< whose way the host has drawn; null where that isn't clear
    std::optional<RecordedSettings> m_matchedAt; ///< with which the one was matched that follows a tool
};

} // namespace tpgraphic
