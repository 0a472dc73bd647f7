#pragma once

#include <rovan/messages/warningkinds.h>
#include <rovan/notify/vxRovanSimulationStatus.h>

#include <rovan/operations/moves/vxRovanComplexMoveIterator.h>
#include <rovan/operations/store/vxRovanOperationIterator.h>

#include <engines/collision/vxRovObjectInterferenceEvent.h>

#include <cadcam/values/vxTPoint2d.h>
#include <cadcam/values/vxTPoint3d.h>

#include <misc/core/vxException.h>
#include <misc/messages/vxWarningMessage.h>

#include <cstdint>
#include <vector>

class vxIProgressHandlerBase;
class vxRovanVerifier;
struct vxRovanDependence;
struct vxRovanDeviationReport;

/// Hears what happens in the simulation. Hosts derive from it and override what they want to know.
///
/// All notifications come on the thread that runs the simulation, from within the work that they tell of. A handler may
/// use the simulation meanwhile: step it, ask it, register and remove handlers. An exception that it raises ends that
/// work, and keeps the notification from the handlers after it.
class ROVAN_API vxRovanPluginNotificationHandler
{
public:
    /// What is wrong with an axis value.
    enum oorType : std::int32_t
    {
        oorUnderflow = 0, ///< below the minimum
        oorOverflow = 1,  ///< above the maximum
        oorMismatch = 2
    };

    using OperationIterator = opCollection::vxRovanOperationIterator;
    using MoveIterator = opCollection::vxRovanComplexMoveIterator;

    vxRovanPluginNotificationHandler() = default;
    vxRovanPluginNotificationHandler(const vxRovanPluginNotificationHandler&) = default;
    vxRovanPluginNotificationHandler& operator=(const vxRovanPluginNotificationHandler&) = default;
    virtual ~vxRovanPluginNotificationHandler();

    // Collisions and near misses. All handlers hear the long form before any hears the short one, which doesn't come
    // for what cutting has found. The fraction is the share of the move that is done. Without a job no move is valid.

    virtual void OnCollisionEvent(const vxRovCollisionEvent& /*event*/, OperationIterator /*operation*/,
                                  MoveIterator /*move*/, const double& /*fraction*/)
    {
    }
    virtual void OnCollisionEvent(const vxRovCollisionEvent& /*event*/) {}
    virtual void OnProximityEvent(const vxRovProximityEvent& /*event*/, OperationIterator /*operation*/,
                                  MoveIterator /*move*/, const double& /*fraction*/)
    {
    }
    virtual void OnProximityEvent(const vxRovProximityEvent& /*event*/) {}

    /// The axis stands there all the same.
    virtual void OnOutOfRangeEvent(const misc::vxstring& /*axis*/, const oorType& /*kind*/) {}

    /// A step has failed. The simulation goes on unless somebody stops it.
    virtual void OnSimulationError(misc::vxException /*error*/) {}

    virtual void OnChangedSimulationState(vxRovanSimulationStatus& /*status*/) {}
    virtual void OnChangedSimulationSpeed(short /*speed*/) {}
    virtual void OnLastSimulationStepCompleted() {}
    virtual void OnChangedToolPathPosition() {}
    virtual void OnChangedOperation() {}
    virtual void OnChangedTools() {}
    virtual void OnChangedHeads() {}

    /// The operations are about to go: no move or operation may be kept.
    virtual void OnToolPathInvalidated() {}
    virtual void OnNewToolPathLoaded() {}
    virtual void OnChangedMachineDefinitionAxes() {}
    virtual void OnMachineDefinitionInvalidated() {}
    virtual void OnNewMachineDefinitionLoaded() {}

    /// Each handler adds the files that it needs in a presentation.
    virtual void OnCreatePresentation(std::vector<vxRovanDependence>& /*files*/) {}

    virtual void OnVerificationFailed(OperationIterator /*operation*/, MoveIterator /*move*/,
                                      const misc::vxstring& /*problem*/, const misc::vxstring& /*details*/,
                                      const double& /*fraction*/, unsigned int /*flags*/)
    {
    }

    // Each handler adds what it knows of places where too much or too little was cut.

    virtual void OnGougeReport(vxRovanDeviationReport& /*report*/) {}
    virtual void OnExcessReport(vxRovanDeviationReport& /*report*/) {}

    /// The reports that were made so far no longer hold.
    virtual void OnGougeExcessReportInvalidate() {}

    virtual void OnToolColorSchemeChanged() {}
    virtual void OnOperationColorSchemeChanged() {}
    virtual void OnChangedToolpathGraphic() {}

    /// The first and the last of what a restart tells.
    virtual void OnBeginRestart() {}
    virtual void OnRestart() {}

    virtual void OnPickStockPoint(const cadcam::vxTPoint3d<float>& /*point*/) {}
    virtual void OnGraphicSceneContextMenu(const cadcam::vxTPoint2d<double>& /*position*/) {}
    virtual void OnHighlightObject() {}
    virtual void OnPickToolpathPoint(const cadcam::vxTPoint3d<float>& /*first*/,
                                     const cadcam::vxTPoint3d<float>& /*second*/)
    {
    }
    virtual void OnVisibilityChanged() {}

    virtual void OnVerificationStarted(vxRovanVerifier* /*verifier*/, unsigned long long /*count*/) {}
    virtual void OnChangedVerifierSettings() {}
    virtual void OnRender() {}
    virtual void OnObjectRender(const misc::vxstring& /*text*/) {}
    virtual void OnShutdown() {}
    virtual void OnSimulationMetricsChanged() {}

    /// Follows each warning, to the same handler, with its text.
    virtual void OnLog(const misc::vxstring& /*text*/) {}

    /// Lines of the log come here, too, with kind 0. rovan::WarningKind tells of the others.
    virtual void OnWarningMessage(const misc::vxWarningMessage& /*warning*/) {}

    // Long processes, such as loading. They may be nested.

    virtual void OnInternalProcessStarted() {}
    /// @param progress the host's own, through which a handler may abort the process
    virtual void OnInternalProcessProgressUpdate(vxIProgressHandlerBase* /*progress*/) {}
    virtual void OnInternalProcessEnded() {}

    virtual void OnReportCreated() {}

    /// A move asks for a stop of the programme.
    virtual void OnProgramStop() {}

    virtual void OnBeforeSelectedViewChange() {}
    virtual void OnSelectedViewChanged() {}

    /// Nothing calls it; hosts may.
    void OnInvalidPostingRotation() {}
};
