/*
 * Gathers the choices for drawing toolpaths in one aggregate with a default for each value, so
 * that a new object is complete and settings can be copied and compared as a whole. The position
 * of the toolpath and the length of the tool axis also shape what is recorded, while colours don't
 * enter the recording.
 */
#pragma once

#include <rovan/settings/SimulationMetrics.h>
#include <rovan/toolpath/settings/vxToolpathColorScheme.h>

#include <cadcam/values/vxTPoint3d.h>

namespace tpgraphic
{

/// All plain values of vxToolpathGraphicIniParams, which tells more of them.
struct ToolpathSettings
{
    /// Which operations are drawn.
    enum class Mode : std::int32_t
    {
        // The numbering starts at 1 here and in the enumerations below, so a zeroed value names no
        // choice.
        AllOperations = 1,
        SingleOperation
    };

    /// How much of them: all, what the tool has done, what it has yet to do, or some segments around it.
    enum class ComplMode : std::int32_t
    {
        Plain = 1,
        Follow,
        Trace,
        Segment
    };

    enum class ToolpathPosition : std::int32_t
    {
        ToolTip = 1,
        // Moves the recorded points up the tool axis by the tool's radius; tools without one can't
        // be drawn this way.
        ToolCenter
    };

    /// 1 to 6.
    enum class SweepMeshQuality : std::int32_t
    {
        // The values between have no names but are valid: a cast from 3 gives the third level.
        Lowest = 1,
        Highest = 6
    };

    vxToolpathColorScheme::ToolpathDrawModes drawMode = vxToolpathColorScheme::None;
    bool operationNumberLegacyMode = true;
    bool autoAdjust = false;
    bool createThickPoints = true;
    bool createThickLines = true;
    bool ignoreLinksOnReversal = true;
    double liniarAxisReversalThresholdAngle = 150; ///< degrees, as is the next one
    double rotaryAxisReversalThresholdAngle = 0.1;

    // Applies when toolAxisByRadius is off, or when the tool has no radius to go by.
    float toolAxisLength = 10;
    float toolTipSize = 4;
    float normalSegmentWidth = 1.5F;

    misc::vxColor toolAxisColor{0.686F, 0.78F, 0.84F};
    misc::vxColor toolTipColor{0.196F, 0.33F, 0.42F};
    // These four defaults are also the colours of ToolpathObjectInterferenceScheme, where they
    // come in another order: free, collision, proximity, unchecked.
    misc::vxColor collisionColor{1, 0, 0};
    misc::vxColor proximityColor{1, 1, 0};
    misc::vxColor objectInterferenceFreeColor{0, 1, 0};
    misc::vxColor uncheckedObjectInterferenceColor{0.5F, 0.5F, 0.5F};
    // This and the next one match the two entries of ToolpathFeedScheme.
    misc::vxColor feedRateColor{0, 0.502F, 1};
    misc::vxColor rapidRateColor{1, 1, 0};
    misc::vxColor undefinedRateColor{0.5F, 0.5F, 0.5F};
    // This and the next one match the entries of OperationHighlightScheme.
    misc::vxColor currentOperationHighlightColor{0.769F, 0.542F, 0};
    misc::vxColor otherOperationsHighlightColor{0.369F, 0.573F, 0.691F};

    Mode renderingMode = Mode::AllOperations;
    ComplMode complRenderingMode = ComplMode::Plain;
    ToolpathPosition toolpathPosition = ToolpathPosition::ToolTip;
    SweepMeshQuality sweepQuality = SweepMeshQuality::Lowest;
    bool sweepForceUseLists = false;

    bool layerIntervalEnabled = false;
    bool layerThicknessManual = false;
    float manualLayerThickness = 1;
    bool sectionBySingleLayerEnabled = false;
    // By default the upper and lower layers, 2 and 0, are the neighbours of this one.
    std::int32_t singleLayerValue = 1;
    bool upperLayerEnabled = true;
    std::int32_t upperLayerValue = 2;
    bool upperLayerShown = true;
    misc::vxColor upperLayerColor{0, 1, 0};
    bool lowerLayerEnabled = true;
    std::int32_t lowerLayerValue = 0;
    bool lowerLayerShown = true;
    misc::vxColor lowerLayerColor{1, 0, 0};
    cadcam::vxTPoint3d<float> sectionNormal{0, 0, 1};
    float sectionMinValue = 0;
    float sectionMaxValue = 100;
    float sectionPlaneTransparency = 0.3F;
    bool currentLayerEnabled = false;

    bool currentMoveEnabled = true;
    bool toolAxisEnabled = false;
    bool toolTipPointsEnabled = false;
    bool leadEnabled = true;
    bool linkEnabled = true;
    bool thickenOperationEnabled = false;
    std::uint32_t segmentsBeforeTool = 20;
    std::uint32_t segmentsAfterTool = 20;
    // Draws a tool of radius 5 with an axis of 5 instead of toolAxisLength.
    bool toolAxisByRadius = true;
    bool toolAxisVectorColorAuto = true;
    bool toolPathPointsColorAuto = true;
    rovan::SimulationMetrics::vxSimulationMetrics simulationMetrics = rovan::SimulationMetrics::MoveBased;
    bool compatibilityRenderMode = false;

    // Compares floating-point values exactly, and takes in new fields by itself.
    friend bool operator==(const ToolpathSettings&, const ToolpathSettings&) = default;
};

} // namespace tpgraphic
