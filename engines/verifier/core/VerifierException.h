#pragma once

#include <misc/core/vxException.h>

#include <cstdint>

namespace verifier
{

/// The numbers of what VerifierException reports, by name. The texts stand beside them in its source.
namespace codes
{

inline constexpr std::uint32_t NotImplemented = 16001;
inline constexpr std::uint32_t NoStock = 16002;
inline constexpr std::uint32_t OpenStock = 16003;
inline constexpr std::uint32_t TooManyCells = 16004;
inline constexpr std::uint32_t TooManyMoves = 16005;
inline constexpr std::uint32_t TornSurface = 16006;
inline constexpr std::uint32_t OpenTarget = 16007;
inline constexpr std::uint32_t NoStockFile = 16008;
inline constexpr std::uint32_t OtherFileVersion = 16009;
inline constexpr std::uint32_t DamagedFile = 16010;
inline constexpr std::uint32_t NoTool = 16011;
inline constexpr std::uint32_t SawWithoutShape = 16012;
inline constexpr std::uint32_t OpenCuttingPart = 16013;
inline constexpr std::uint32_t NoRoomToAdd = 16014;
inline constexpr std::uint32_t NoPlace = 16015;
inline constexpr std::uint32_t NoTurningAxis = 16016;
inline constexpr std::uint32_t NoChunkAtPoints = 16017;
inline constexpr std::uint32_t NoChunksToMove = 16018;
inline constexpr std::uint32_t NoOtherVerifier = 16019;
inline constexpr std::uint32_t ForeignChunks = 16020;
inline constexpr std::uint32_t WayAcrossAxes = 16021;
inline constexpr std::uint32_t NoSectionPlane = 16022;

} // namespace codes

/// A numbered error of a stock, of what is to cut it, or of its file.
class ROVAN_API VerifierException : public misc::vxRaisable<VerifierException>
{
public:
    explicit VerifierException(std::uint32_t errorCode);
};

}
