#pragma once

#include <rovan/engine/vxDemsaPlugin.h>
#include <rovan/notify/vxRovanNotificationDispatcher.h>
#include <rovan/view/MachineView.h>
#include <rovan/view/vxRovanGraphRepresentation.h>

#include <memory>
#include <set>

class vxRovanStartUpParams;

/// The objects of the machine in one or several scenes, which whoever derives from it makes and draws.
class MachinePicture : public vxRovanGraphRepresentation, public std::enable_shared_from_this<MachinePicture>
{
public:
    using Point = cadcam::vxTPoint3d<float>;

    ~MachinePicture() override;

    void CreateObjectGraphics(const Object& object) override { UpdateObject(object); }
    void UpdateObject(const Object& object) override;
    /// Colours are read with each frame.
    void SynchronizeViewsObject(const Object&) override {}
    void RemoveObjectGraphics(const Object& object) override;
    void SetVisualState(const Object& object, ObjectGroupVisualState state, std::uint32_t view) override;

    void AddGraphicObject(const misc::vxstring& key, const GraphicObject& graphic) override;
    void RemoveGraphicObject(const mmedia::vx3dGraphicObject& graphic) override;

    void ShowWorkCoordinatePoints(const WorkCoordinatePoints& points) override { m_workCoordinatePoints = points; }
    void SetShowSceneFlag(bool shows) override;
    void ShowSimulationStatus(bool shows) override;
    [[nodiscard]] bool IsSimulationStatusShown() const override { return m_showsSimulationStatus; }
    void AddInformationProvider(const SheetFeeder& provider) override;
    void RemoveInformationProvider(const mmedia::vxOpenGLSceneSheetFeeder& provider) override;
    void SetAxisArrows(AxisArrows arrows) override { m_axisArrows = std::move(arrows); }
    /// Arrows at the spindles that turn workpieces, where there is a camera.
    void SetDisplayWorkpieceSpindleDirection(bool isShown) noexcept { m_showsWorkpieceSpindles = isShown; }
    [[nodiscard]] bool GetDisplayWorkpieceSpindleDirection() const noexcept { return m_showsWorkpieceSpindles; }
    /// Kept for whoever asks: tools have no arrows.
    void SetDisplayToolSpindleDirection(bool isShown) noexcept { m_showsToolSpindles = isShown; }
    [[nodiscard]] bool GetDisplayToolSpindleDirection() const noexcept { return m_showsToolSpindles; }
    void ShowTurningSpindles(const std::vector<rovan::TurningSpindle>& spindles) override;
    void SetUnits(measures::vxMeasurable::Units units) override;
    void SetSceneTransform(const Matrix& transform) override;
    void FollowObject(const Object* object, std::uint32_t view) override;

    bool SetImmediateUpdate(bool isOn) override { return std::exchange(m_isImmediate, isOn); }
    [[nodiscard]] bool IsImmediateUpdate() const override { return m_isImmediate; }
    void FlushPendingObjectUpdates(bool isForced) override;
    void SetViewChangeListener(std::function<void()> listener) override { m_onViewChange = std::move(listener); }

    /// The user picks what he sees along a line between two places of the machine.
    /// @returns where it first meets a stock that is being cut, in the scene
    std::optional<Point> PickStockPoint(const Point& from, const Point& to);

    using Engine = misc::vxAutoPointer<rovan::vxDemsaPlugin>;
    /// Objects that come from now on are drawn where the simulation engine has them; null for where they stand.
    void DrawFromEngine(const Engine& engine) { DrawFromEngine(engine, 0); }

    /// Takes the place of another picture, and draws in the same way.
    void TakeSettings(const MachinePicture& former);

    /// Draws all views, whatever waits.
    virtual void Render() = 0;

    /// Calls for each, also for those that aren't seen at the moment.
    template <class Function>
    void ForEachScene(const Function& function) const
    {
        for (mmedia::vxOpenGLScene* const scene : m_scenes)
            function(*scene);
    }
    /// The one that the user works with.
    [[nodiscard]] mmedia::vxOpenGLScene& GetFocusedScene() const { return *m_scenes[GetFocusedPlace()]; }

    /// In degrees, and seen with the next frame.
    void SetMeshSmoothAngle(double angle);
    [[nodiscard]] double GetMeshSmoothAngle() const { return GetFocusedScene().GetSmoothingAngle(); }

    // How objects are drawn. Those that there are follow when they are updated.

    [[nodiscard]] const rovan::ObjectGraphics::Edges& GetEdges() const noexcept { return m_edges; }
    void SetEdges(const rovan::ObjectGraphics::Edges& edges);

protected:
    MachinePicture(const vxRovanStartUpParams& params, const vxRovanNotificationDispatcher& dispatcher);

    /// The first is that of view 0, and so on. They belong to the class that derives from this one.
    void AddScene(mmedia::vxOpenGLScene& scene, const vxRovanStartUpParams& params);

    void RemoveLastScene();

    /// As the other one, for scenes from that number on. If it isn't 0, they are no views, but show all as the first
    /// scene does.
    void DrawFromEngine(const Engine& engine, std::size_t firstScene);

    /// To be called before each frame, and before the extent of a scene is asked for.
    /// @throws whatever keeps an object from being drawn, once for each change of it. All others are ready then.
    void PrepareScenes();

    /// The machines of each scene.
    [[nodiscard]] std::vector<rovan::MachineView>& GetMachines() noexcept { return m_machines; }

    // What the handlers hear of a change, and before them whoever listens. Nothing while updates aren't immediate.

    void TellOfNextView() const;
    void TellOfNewView() const;

private:
    class SceneDrawing;

    /// Who draws an object.
    struct Source
    {
        std::uint32_t stockVersion = 0; ///< see mkdStockGeometry::GetStockHandleVersion
        bool isEngine = false;          ///< where all is to be seen as the simulation engine has it

        bool operator==(const Source&) const = default;
    };

    /// What the scenes don't show as it is now.
    struct StaleObject
    {
        const void* object;
        std::function<void()> renew;
        bool hasFailed = false; ///< and somebody knows
    };

    [[nodiscard]] std::size_t GetFocusedPlace() const;
    template <class Function>
    void ForEachMachineOf(std::uint32_t view, const Function& function);
    void SynchronizeEngine() const;
    [[nodiscard]] Source GetSource(const Object& object) const;
    void FollowSources();
    void Renew(const void* object, std::function<void()> renew);
    void Forget(const void* object);
    void RenewGraphics(const Object& object);
    void PlaceGraphicObject(const misc::vxstring& key, const GraphicObject& graphic);
    void PlaceWorkCoordinatePoints();
    void DrawForHost() const;
    void DrawAxisArrows(const mmedia::vxOpenGLScene& scene) const;

    const vxRovanNotificationDispatcher& m_dispatcher;
    mmedia::vxOpenGLScene::SceneHandler m_sceneDrawing;
    Engine m_engine;
    std::size_t m_firstSceneOfEngine = 0;
    std::vector<mmedia::vxOpenGLScene*> m_scenes;
    std::vector<rovan::MachineView> m_machines; ///< one for each scene
    std::vector<const Object*> m_objects; ///< in the order in which they came, or pictures would depend on addresses
    std::map<misc::vxstring, GraphicObject> m_graphicObjects; ///< that aren't ours, by their keys
    std::vector<StaleObject> m_stale; ///< in the order of their changes, whenever a frame is drawn
    std::map<const Object*, Source> m_sources;
    WorkCoordinatePoints m_workCoordinatePoints;
    AxisArrows m_axisArrows;
    std::function<void()> m_onViewChange;
    rovan::ObjectGraphics::Edges m_edges;
    bool m_isImmediate = true;
    bool m_showsSimulationStatus = false;
    bool m_showsWorkpieceSpindles;
    bool m_showsToolSpindles;
};
