#pragma once

#include <cstdint>

/// The numbers of what vxmiscException and its like report, by name. The texts stand in the tables of these exceptions.
namespace misc::codes
{

inline constexpr std::uint32_t UnexpectedEndOfLog = 2018;
inline constexpr std::uint32_t UnknownUnits = 2141;
inline constexpr std::uint32_t UndefinedScaleFactor = 2146;
inline constexpr std::uint32_t CantWrite = 2149;
inline constexpr std::uint32_t CantMakeText = 2576;
inline constexpr std::uint32_t TextTooLong = 2578;
inline constexpr std::uint32_t NoNumberInText = 2579;
inline constexpr std::uint32_t CantLoadFile = 3601;
inline constexpr std::uint32_t CantLoadResource = 3604;
inline constexpr std::uint32_t ResourceNotFound = 3605;
inline constexpr std::uint32_t InvalidMessageMap = 3606;
inline constexpr std::uint32_t NoResourceLibrary = 3607;
inline constexpr std::uint32_t UnknownMathError = 7100;
inline constexpr std::uint32_t DivisionByZero = 7101;
inline constexpr std::uint32_t IncompatibleVectors = 7103;
inline constexpr std::uint32_t IncompatibleMatrices = 7104;
inline constexpr std::uint32_t IncompatibleMatrixAndVector = 7105;
inline constexpr std::uint32_t IncompatibleOperands = 7109;
inline constexpr std::uint32_t MatrixNotSquare = 7110;
inline constexpr std::uint32_t InvalidMatrixParameters = 7111;
inline constexpr std::uint32_t InvalidVectorParameters = 7112;
inline constexpr std::uint32_t SingularMatrix = 7113;
inline constexpr std::uint32_t UnknownAction = 8000;
inline constexpr std::uint32_t ActionHasCommand = 8001;
inline constexpr std::uint32_t ActionNotInSheet = 8002;
inline constexpr std::uint32_t UnknownFileKeyword = 8003;
inline constexpr std::uint32_t ActionWithoutKeyword = 8004;
inline constexpr std::uint32_t ActionHasKeyword = 8005;
inline constexpr std::uint32_t Utf8NotSupported = 8007;
inline constexpr std::uint32_t IndexOutOfBounds = 10011;
inline constexpr std::uint32_t UnexpectedEndOfInput = 10012;

} // namespace misc::codes
