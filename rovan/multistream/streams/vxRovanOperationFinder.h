#pragma once

#include <rovan/multistream/streams/StreamOperation.h>

#include <map>
#include <unordered_map>

/// Finds the operations of a programme by the numbers that streams use for them.
class vxRovanOperationFinder
{
public:
    using Operations = vxRovanOperationsProgramme::Operations;

    /// The operations must outlive the finder. Of several with one number the first one counts.
    explicit vxRovanOperationFinder(const Operations& operations);

    /// @throws exceptions::vxRovanException 5206 when there is none
    /// @throws misc::vxException "Accessing VX_NULL pointer" when it has no toolpath
    [[nodiscard]] StreamOperation& FindOperation(std::int32_t number);

    /// Those that somebody has looked for, by their numbers.
    [[nodiscard]] std::map<std::int32_t, StreamOperation>& GetFound() noexcept { return m_found; }

private:
    struct Place
    {
        Operations::const_iterator operation;
        std::uint64_t movesBefore; ///< in the programme
    };

    std::unordered_map<std::int32_t, Place> m_operations;
    std::map<std::int32_t, StreamOperation> m_found;
};
