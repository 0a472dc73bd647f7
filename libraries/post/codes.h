/*
 * Numbers the failures that posting can end in, so that a throw names its reason, as CheckNumbers,
 * CheckKind and CheckLimits do when they hand one of these to vxPostException. The values are
 * compile-time constants and can serve as case labels; being inline, each is one object for all
 * sources that include the header. They rise down the list with gaps and without a repeat. Keep it
 * so when adding one, because two names with one number could no longer be told apart by that
 * number.
 */
#pragma once

#include <cstdint>

/// The numbers of what vxPostException reports, by name. The texts stand in its table.
namespace post::codes
{

inline constexpr std::uint32_t UnsupportedMovement = 5000;
inline constexpr std::uint32_t EqualRotationDirections = 5002;
inline constexpr std::uint32_t WrongAxisNames = 5003;
// PostSingleMove gets here only when no way is left: one of two ways outside the limits is dropped
// in silence while the other one holds.
inline constexpr std::uint32_t LimitsExceeded = 5008;
inline constexpr std::uint32_t PoleAngleToleranceOutOfLimits = 5009;
inline constexpr std::uint32_t NoRewinding = 5021;
inline constexpr std::uint32_t NullSpindleDirection = 5024;
inline constexpr std::uint32_t NullRotationDirection = 5025;
inline constexpr std::uint32_t NullFirstRotationDirection = 5026;
inline constexpr std::uint32_t NullSecondRotationDirection = 5027;
inline constexpr std::uint32_t NullThirdRotationDirection = 5028;
inline constexpr std::uint32_t ToolTilts = 5029;
inline constexpr std::uint32_t Not4axToolpath = 5030;
inline constexpr std::uint32_t UnknownMachineType = 5031;
inline constexpr std::uint32_t MetricToolpath = 5032;
inline constexpr std::uint32_t InchToolpath = 5033;
inline constexpr std::uint32_t DuplicateAxis = 5036;
inline constexpr std::uint32_t MissingTranslationAxis = 5037;
inline constexpr std::uint32_t TooManyTranslationAxes = 5038;
// Thrown by CheckNumbers for a component that is infinite or not a number. A vector of length 0
// passes that check, since its components are finite.
inline constexpr std::uint32_t InvalidVector = 5039;
inline constexpr std::uint32_t TooManyRotationAxes = 5040;
// CheckKind throws this when a machine for the six-axis creator has fewer than three rotary axes;
// more than two is all that it asks for.
inline constexpr std::uint32_t WrongKind = 5043;
inline constexpr std::uint32_t NoAlignment = 5044;
inline constexpr std::uint32_t SecondRotationAlongSpindle = 5045;
// Depends on the move as well as on the setting: CheckLimits throws it only for a move with rotary
// angles, and checks the linear limits for one without.
inline constexpr std::uint32_t UnknownMachineLimits = 5046;
inline constexpr std::uint32_t NoExtendedData = 5048;
inline constexpr std::uint32_t UnknownMoveType = 5055;
inline constexpr std::uint32_t NegativeOffset = 5056;
inline constexpr std::uint32_t VersionTooOld = 5059;
inline constexpr std::uint32_t NoUnits = 5060;
inline constexpr std::uint32_t UnknownUnits = 5061;
inline constexpr std::uint32_t UnknownDetectionMode = 5062;
inline constexpr std::uint32_t UnknownAxisOrder = 5063;
inline constexpr std::uint32_t UnknownAxisPosition = 5064;
inline constexpr std::uint32_t InvalidAxisCount = 5065;
inline constexpr std::uint32_t MissingRotationAxis = 5066;
inline constexpr std::uint32_t InvalidAxisNames = 5070;
inline constexpr std::uint32_t UnknownPostSettings = 5071;
inline constexpr std::uint32_t UnknownTool = 5074;
inline constexpr std::uint32_t SingularTranslations = 5080;
inline constexpr std::uint32_t TooFewAxisNames = 5081;
inline constexpr std::uint32_t MissingLimitedAxis = 5082;
inline constexpr std::uint32_t NoTransformAbove = 5086;
inline constexpr std::uint32_t OppositeOrientations = 5087;
inline constexpr std::uint32_t NoNewLink = 5090;
inline constexpr std::uint32_t TooFewArcPoints = 5098;
inline constexpr std::uint32_t NoSolutionForAngles = 5099;
inline constexpr std::uint32_t InvalidSawOrientation = 5100;
inline constexpr std::uint32_t SixAxisToolpath = 5103;
inline constexpr std::uint32_t NotInTurningPlane = 5104;
inline constexpr std::uint32_t UnfitToolpath = 5105;
inline constexpr std::uint32_t NullXDirection = 5106;
inline constexpr std::uint32_t NullYDirection = 5107;
inline constexpr std::uint32_t NullZDirection = 5108;
inline constexpr std::uint32_t UnknownTurningMachine = 5109;
inline constexpr std::uint32_t DuplicatePostSettings = 5112;
inline constexpr std::uint32_t NoMilling = 5113;
inline constexpr std::uint32_t NoTurning = 5114;
inline constexpr std::uint32_t NoContour = 5115;
inline constexpr std::uint32_t UnknownMachineMode = 5116;
inline constexpr std::uint32_t NoLatheTool = 5118;
inline constexpr std::uint32_t AbstractMove = 5119;
inline constexpr std::uint32_t TooManyAxesToDetect = 5120;
inline constexpr std::uint32_t InvalidArc = 5121;
inline constexpr std::uint32_t DuplicateAxisName = 5122;
inline constexpr std::uint32_t InvalidParameters = 5123;
inline constexpr std::uint32_t ThirdRotationAxisNotFixed = 5125;
inline constexpr std::uint32_t UnsupportedTransform = 5126;

} // namespace post::codes
