#pragma once

#include <rovan/notify/vxRovanPluginNotificationHandler.h>

#include <misc/core/Attempts.h>
#include <misc/core/vxAutoPointer.h>

#include <functional>
#include <utility>
#include <vector>

/// Takes notifications to the handlers.
///
/// The handlers stand on levels, and only those on the top one hear anything. Work that runs the simulation for its own
/// ends puts a level with its chosen audience on top, and takes it off afterwards: NotificationLevel does both.
///
/// A list of handlers never changes; a change puts another list in its place. So a handler may change handlers and
/// levels within a notification. Who is added then doesn't hear that notification, and who is removed hears no more.
class vxRovanNotificationDispatcher
{
public:
    using Observer = vxRovanPluginNotificationHandler;
    using OperationIterator = Observer::OperationIterator;
    using MoveIterator = Observer::MoveIterator;
    using Handler = misc::vxAutoPointer<Observer>;
    using Level = misc::vxAutoPointer<const std::vector<Handler>>;

    /// There is one empty level, which always stays.
    vxRovanNotificationDispatcher();
    vxRovanNotificationDispatcher(const vxRovanNotificationDispatcher&) = delete;
    vxRovanNotificationDispatcher& operator=(const vxRovanNotificationDispatcher&) = delete;
    ~vxRovanNotificationDispatcher();

    /// On top, after the others there; where only the verification is left out for a while, also below, to stay. Who
    /// is added twice hears everything twice.
    void AddHandler(const Handler& handler);

    /// Once from each level. When it was the verification's handler, there is none any more.
    void RemoveHandler(const Handler& handler);

    /// From all levels, but for the two below: the host has no simulation any more.
    void RemoveAllHandlers();

    // Each takes the place of the one before, and stays when the level goes. Null leaves none.

    void SetVerificationHandler(const Handler& handler);
    void SetControllerHandler(const Handler& handler);

    /// @throws misc::vxException "Accessing VX_NULL pointer" when there is none
    [[nodiscard]] Observer& GetControllerHandler() const;

    [[nodiscard]] Level GetActiveLevel() const { return m_levels.back(); }

    /// Whether only the verification would hear anything, so that work for listeners can be left out: there is a single
    /// handler on top, whoever it is, and a verification.
    [[nodiscard]] bool IsVerificationOnlyLevel() const;
    [[nodiscard]] bool HasActiveHandlers() const;
    /// On any level.
    [[nodiscard]] bool IsRegistered(const Observer* handler) const;

    void PushSilentLevel();
    void PushVerificationOnlyLevel();
    void PushLevelWithoutVerification();

    /// The handlers that were added on it go with it. The first level stays.
    void PopLevel();
    [[nodiscard]] std::size_t GetLevelCount() const noexcept { return m_levels.size(); }

    /// Calls each handler on top: `Broadcast(&vxRovanPluginNotificationHandler::OnRestart)`. Those after one that
    /// throws hear nothing.
    /// @param notification a member of the handler, or a function that takes one; the arguments go to it
    template <class Notification, class... Arguments>
    void Broadcast(const Notification& notification, Arguments&... arguments) const
    {
        const Telling telling(*this);
        for (const Handler& handler : telling.handlers)
            if (&telling.handlers == m_levels.back().Get() || IsRegistered(handler.Get()))
                std::invoke(notification, *handler, arguments...);
    }

    /// The same, but all hear it, whoever throws: the next one may be the one that writes the report, or stops a run.
    /// @throws the first error, in the end
    template <class Notification>
    void BroadcastToAll(const Notification& notification) const
    {
        misc::Attempts attempts;
        Broadcast([&](Observer& observer) { attempts.Try([&] { notification(observer); }); });
        attempts.Finish();
    }

    // One for each notification, with its arguments. Contacts and near misses go to all.

    void NotifyCollisionEvent(const vxRovCollisionEvent& event, const OperationIterator& operation,
                              const MoveIterator& move, const double& fraction) const
    {
        BroadcastToAll([&](Observer& observer) { observer.OnCollisionEvent(event, operation, move, fraction); });
    }
    void NotifyProximityEvent(const vxRovProximityEvent& event, const OperationIterator& operation,
                              const MoveIterator& move, const double& fraction) const
    {
        BroadcastToAll([&](Observer& observer) { observer.OnProximityEvent(event, operation, move, fraction); });
    }
    void NotifyOutOfRangeEvent(const misc::vxstring& axis, const Observer::oorType& kind) const
    {
        Broadcast(&Observer::OnOutOfRangeEvent, axis, kind);
    }
    void NotifySimulationError(const misc::vxException& error) const { Broadcast(&Observer::OnSimulationError, error); }
    void NotifyChangedSimulationState(vxRovanSimulationStatus& status) const
    {
        Broadcast(&Observer::OnChangedSimulationState, status);
    }
    void NotifyChangedSimulationSpeed(short speed) const { Broadcast(&Observer::OnChangedSimulationSpeed, speed); }
    void NotifyLastSimulationStepCompleted() const { Broadcast(&Observer::OnLastSimulationStepCompleted); }
    void NotifyChangedToolPathPosition() const { Broadcast(&Observer::OnChangedToolPathPosition); }
    void NotifyChangedOperation() const { Broadcast(&Observer::OnChangedOperation); }
    void NotifyChangedTools() const { Broadcast(&Observer::OnChangedTools); }
    void NotifyChangedHeads() const { Broadcast(&Observer::OnChangedHeads); }
    void NotifyToolPathInvalidated() const { Broadcast(&Observer::OnToolPathInvalidated); }
    void NotifyNewToolPathLoaded() const { Broadcast(&Observer::OnNewToolPathLoaded); }
    void NotifyChangedMachineDefinitionAxes() const { Broadcast(&Observer::OnChangedMachineDefinitionAxes); }
    void NotifyMachineDefinitionInvalidated() const { Broadcast(&Observer::OnMachineDefinitionInvalidated); }
    void NotifyNewMachineDefinitionLoaded() const { Broadcast(&Observer::OnNewMachineDefinitionLoaded); }
    void NotifyCreatePresentation(std::vector<vxRovanDependence>& files) const
    {
        Broadcast(&Observer::OnCreatePresentation, files);
    }
    void NotifyGougeReport(vxRovanDeviationReport& report) const { Broadcast(&Observer::OnGougeReport, report); }
    void NotifyExcessReport(vxRovanDeviationReport& report) const { Broadcast(&Observer::OnExcessReport, report); }
    void NotifyGougeExcessReportInvalidate() const { Broadcast(&Observer::OnGougeExcessReportInvalidate); }
    void NotifyToolColorSchemeChanged() const { Broadcast(&Observer::OnToolColorSchemeChanged); }
    void NotifyOperationColorSchemeChanged() const { Broadcast(&Observer::OnOperationColorSchemeChanged); }
    void NotifyChangedToolpathGraphic() const { Broadcast(&Observer::OnChangedToolpathGraphic); }
    void NotifyBeginRestart() const { Broadcast(&Observer::OnBeginRestart); }
    void NotifyRestart() const { Broadcast(&Observer::OnRestart); }
    void NotifyPickStockPoint(const cadcam::vxTPoint3d<float>& point) const
    {
        Broadcast(&Observer::OnPickStockPoint, point);
    }
    void NotifyGraphicSceneContextMenu(const cadcam::vxTPoint2d<double>& position) const
    {
        Broadcast(&Observer::OnGraphicSceneContextMenu, position);
    }
    void NotifyHighlightObject() const { Broadcast(&Observer::OnHighlightObject); }
    void NotifyPickToolpathPoint(const cadcam::vxTPoint3d<float>& first, const cadcam::vxTPoint3d<float>& second) const
    {
        Broadcast(&Observer::OnPickToolpathPoint, first, second);
    }
    void NotifyVisibilityChanged() const { Broadcast(&Observer::OnVisibilityChanged); }
    void NotifyVerificationStarted(vxRovanVerifier* verifier, unsigned long long count) const
    {
        Broadcast(&Observer::OnVerificationStarted, verifier, count);
    }
    void NotifyChangedVerifierSettings() const { Broadcast(&Observer::OnChangedVerifierSettings); }
    void NotifyRender() const { Broadcast(&Observer::OnRender); }
    void NotifyObjectRender(const misc::vxstring& text) const { Broadcast(&Observer::OnObjectRender, text); }
    void NotifyShutdown() const { Broadcast(&Observer::OnShutdown); }
    void NotifySimulationMetricsChanged() const { Broadcast(&Observer::OnSimulationMetricsChanged); }
    void NotifyReportCreated() const { Broadcast(&Observer::OnReportCreated); }
    void NotifyProgramStop() const { Broadcast(&Observer::OnProgramStop); }
    void NotifyBeforeSelectedViewChange() const { Broadcast(&Observer::OnBeforeSelectedViewChange); }
    void NotifySelectedViewChanged() const { Broadcast(&Observer::OnSelectedViewChanged); }

    /// Each handler hears the warning and then its text, before the next one hears either.
    void NotifyWarningMessage(const misc::vxWarningMessage& warning) const;

    /// A warning of kind 0.
    void NotifyLog(const misc::vxstring& text) const { NotifyWarningMessage({0, text}); }

private:
    /// One notification on its way. It takes a share in its list only when another one takes the place of that: in
    /// each, it would cost more than most handlers, of which millions are called in a run.
    class Telling
    {
    public:
        explicit Telling(const vxRovanNotificationDispatcher& dispatcher) noexcept
            : handlers(*dispatcher.m_levels.back().Get()),
              m_dispatcher(dispatcher),
              m_outer(std::exchange(dispatcher.m_telling, this))
        {
        }
        Telling(const Telling&) = delete;
        Telling& operator=(const Telling&) = delete;
        ~Telling() { m_dispatcher.m_telling = m_outer; }

        const std::vector<Handler>& handlers;

    private:
        friend class vxRovanNotificationDispatcher;

        const vxRovanNotificationDispatcher& m_dispatcher;
        Telling* const m_outer;
        Level m_kept; ///< goes last, since handlers may come back here when they go
    };

    void KeepToldLevels();
    void Replace(Handler& current, const Handler& next);

    const Level m_emptyLevel;
    std::vector<Level> m_levels;          ///< the last one is on top
    mutable Telling* m_telling = nullptr; ///< the innermost
    Handler m_verificationHandler;
    Handler m_controllerHandler;
};
