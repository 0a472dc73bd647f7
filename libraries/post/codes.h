#pragma once

#include <cstdint>

/// The numbers of what vxPostException reports, by name. The texts stand in its table.
namespace post::codes
{

inline constexpr std::uint32_t WrongAxisNames = 5003;
inline constexpr std::uint32_t PoleAngleToleranceOutOfLimits = 5009;
inline constexpr std::uint32_t DuplicateAxis = 5036;
inline constexpr std::uint32_t MissingTranslationAxis = 5037;
inline constexpr std::uint32_t TooManyTranslationAxes = 5038;
inline constexpr std::uint32_t TooManyRotationAxes = 5040;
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
inline constexpr std::uint32_t DuplicateTool = 5072;
inline constexpr std::uint32_t DuplicateWorkpiece = 5073;
inline constexpr std::uint32_t UnknownTool = 5074;
inline constexpr std::uint32_t NoTransformAbove = 5086;
inline constexpr std::uint32_t DuplicatePostSettings = 5112;
inline constexpr std::uint32_t UnknownMachineMode = 5116;
inline constexpr std::uint32_t TooManyAxesToDetect = 5120;
inline constexpr std::uint32_t DuplicateAxisName = 5122;
inline constexpr std::uint32_t InvalidParameters = 5123;
inline constexpr std::uint32_t ThirdRotationAxisNotFixed = 5125;
inline constexpr std::uint32_t UnsupportedTransform = 5126;

} // namespace post::codes
