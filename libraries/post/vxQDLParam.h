#pragma once

#include <cadcam/values/vxTPoint3d.h>

#include <misc/core/vxMeasurable.h>

#include <cstdint>

namespace post
{

/// How a toolpath is posted: which rotary angles are chosen, where moves are divided, what happens at poles and limits.
///
/// Angles are in degrees. Numbers that come from a file are kept as they are, also those without a name here.
class ROVAN_API vxQDLParam final : public measures::vxMeasurable
{
public:
    enum MachineLimits : std::uint32_t
    {
        NoLimits,
        TranslationalLimits,
        RotationalLimits,
        AllLimits
    };
    enum StartAngleType : std::uint32_t
    {
        BetweenTwoSolutions,
        FirstSolution,
        SecondSolution,
        ProvideTranslation,
        ThirdSolution
    };
    enum StartAngleSolution : std::uint32_t
    {
        UseFirstSolution,
        UseSecondSolution
    };
    enum PoleHandling : std::uint32_t
    {
        FreezeAngleAroundPole,
        UseRotationAngleAroundPole,
        LinearInterpolation,
        SmoothInterpolation,
        ForceHeadAndTableRotation
    };
    enum InterpolationType : std::int32_t
    {
        InterpolateVectors, ///< the tool turns on the shortest way, with its tip on the path
        InterpolateAngles,  ///< rotary axes turn evenly, with the tip on the path
        InterpolateAxes     ///< all axes go evenly, wherever that takes the tip
    };
    enum StartTranslation : std::uint32_t
    {
        UseXPlus,
        UseXMinus,
        UseYPlus,
        UseYMinus,
        UseZPlus,
        UseZMinus,
        UseCustom
    };

    /// @throws vxmeasuresException UnknownUnits for an unknown unit system
    explicit vxQDLParam(Units units);

    // Which of the solutions for the rotary axes is taken.
    bool autoAnglePair = true;
    bool angleSelectOtherPair = false;
    StartAngleType startAngleType = BetweenTwoSolutions;
    StartAngleSolution solutionForStartAngleType = UseFirstSolution;
    bool startRotationAngleEnable = false; ///< whether the preferred angle counts for the start
    double preferredStartAngle = 0;
    bool firstSolutionCloseTo0Enable = true;

    // Which way the tool comes from.
    StartTranslation solutionForStartTranslation = UseXPlus;
    cadcam::vxTPoint3d<double> customStartTranslation{1, 0, 0}; ///< a direction, for UseCustom

    // The longest steps of a divided move; each counts only when it is enabled.
    InterpolationType interpolationType = InterpolateVectors;
    double interpolationStep = 3;
    bool interpolationStepEnable = true;
    double interpolationDist;
    bool interpolationDistEnable = true;
    double interpolationRapidRateStep = 10;
    bool interpolationRapidRateStepEnable = false;
    double interpolationRapidRateDist;
    bool interpolationRapidRateDistEnable = true;

    // The tool is retracted where a rotary axis turns by more than the limit.
    double angleChangeLimit = 120;
    double retractDistForLargeAngleChange;
    bool retractToolAtMaxEnable = false; ///< to the end of the machine's travel
    bool retractAndRewindEnable = true;  ///< where a rotary axis is at its end
    bool retractAndRewindAngleEnable = true;
    double retractAndRewindAngleStep = 10;

    MachineLimits machineLimits = NoLimits;
    double angleTolForMachineLimits = 0.0001;
    bool limitLinearAxisTravel = true;

    PoleHandling poleHandling = SmoothInterpolation;
    bool toolpathAlignmentEnable = false;
    double toolpathTolerance = 1e-10; ///< the same in all units
    bool filterDuplicateMoves = true;
    bool transformResetFlag = false; ///< whether tool length, transforms and points of the machine are ignored

    /// Whether posted moves have to stay within the limits of these axes.
    [[nodiscard]] bool KeepsRotaryLimits() const noexcept
    {
        return machineLimits == RotationalLimits || machineLimits == AllLimits;
    }

    [[nodiscard]] bool KeepsLinearLimits() const noexcept
    {
        return machineLimits == TranslationalLimits || machineLimits == AllLimits;
    }

    /// How near to a pole a direction counts as the pole.
    [[nodiscard]] double GetPoleAngleTolDegree() const noexcept { return m_poleAngleTolerance; }

    /// @throws vxPostException PoleAngleToleranceOutOfLimits unless the angle lies in 0.001 to 10; it then stays as it
    /// was
    void SetPoleAngleTolDegree(double angle);

    bool operator==(const vxQDLParam&) const = default;

private:
    void Scale(Units newUnits, const double& factor) override;

    double m_poleAngleTolerance = 0.01;
};

} // namespace post
