/*
 * Indexes the operations of a programme by number and wraps one in a StreamOperation when it is
 * first asked for. Later calls return that same object, so changes to it are seen by all who hold
 * it.
 */
#include <rovan/multistream/streams/vxRovanOperationFinder.h>

#include <rovan/multistream/streams/operationnumbers.h>
#include <rovan/multistream/streams/streamerrors.h>

#include <misc/core/numbertext.h>
#include <misc/messages/codes.h>

vxRovanOperationFinder::vxRovanOperationFinder(const Operations& operations)
{
    std::uint64_t moveCount = 0;
    for (auto operation = operations.begin(); operation != operations.end(); ++operation)
    {
        // An existing entry stays, but the moves of a duplicate still count for those after it.
        m_operations.emplace(GetOperationNumber(*operation), Place{operation, moveCount});
        if (operation->GetEnrichedPostedTP())
            moveCount += operation->GetEnrichedPostedTP()->size();
    }
}

StreamOperation& vxRovanOperationFinder::FindOperation(std::int32_t number)
{
    if (const auto found = m_found.find(number); found != m_found.end())
        return found->second;
    const auto operation = m_operations.find(number);
    if (operation == m_operations.end())
        ThrowStreamError(codes::CantBuildAtOperation, {misc::ToString(GetDisplayNumber(number))});
    // References stay valid, as a std::map doesn't move its elements.
    return m_found.try_emplace(number, operation->second.operation, operation->second.movesBefore).first->second;
}
