#pragma once

#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/posted/codes.h>
#include <cadcam/posted/vxRovanComplexMoveData.h>

#include <misc/memory/vxMemoryPoolList.h>

template <>
struct vxMemoryPoolElement<opCollection::vxRovanComplexMoveData>
{
    static vxMemoryPoolRegistry& GetRegistry() noexcept { return vxMemoryPoolRegistry::ForGeometry(); }
    static std::uint16_t GetAxisCount(const opCollection::vxRovanComplexMoveData& move) { return move.GetAxisCount(); }
    [[noreturn]] static void ThrowInvalidAxisCount() { throw vxcadcamException(cadcam::codes::InvalidAxisCount); }
};

namespace cadcam
{

/// The moves of an operation in the order of the machine's steps, as the host has posted them.
///
/// All have as many axis values as the first: push_back refuses others with vxcadcamException 2156. Who consumes a
/// toolpath erases its moves from the front; their memory goes back on the way.
class ROVAN_API vxEnrichedPostedTP : public vxMemoryPoolList<opCollection::vxRovanComplexMoveData>
{
};

} // namespace cadcam
