#pragma once

#include <array>
#include <cstdint>
#include <istream>
#include <string>
#include <vector>

namespace misc
{

/// A deterministic automaton over bytes that emits output symbols, as a stored description tells it.
struct vxOutputFSMSpecification
{
    /// Where a byte leads. The row stands beside the state so that a step has to look up only one thing.
    struct Transition
    {
        std::uint32_t row = 0; ///< that of the state
        std::uint16_t state = 0;
        std::uint16_t output = 0; ///< index into the outputs
    };
    using Row = std::array<Transition, 256>; ///< by the byte

    Transition start;             ///< into the initial state
    std::uint16_t errorState = 0; ///< where each byte leads for which the description has no other state

    std::vector<Row> rows;            ///< all states from which no byte leads anywhere share the first
    std::vector<std::string> outputs; ///< strings of output symbols, the empty one first

    std::vector<std::string> outputNames; ///< by the output symbol

    /// The names serve messages; a sparse description has none.
    std::vector<std::string> stateNames;
    std::vector<std::string> symbolNames;
};

/// Reads a description and no byte behind it. The sparse form lists transitions by classes of bytes; the dense form
/// lists them one by one, with names for states and bytes.
/// @throws vxmiscException UnexpectedEndOfInput when the stream ends too early, IndexOutOfBounds when a state or a
/// class is named that isn't there or when there are more states or different outputs than 16 bits can number
[[nodiscard]] vxOutputFSMSpecification ReadFSMSpecification(std::istream& stream, bool isSparse);

/// Reads names that each end with a zero byte: fewer than that many where the stream ends before.
[[nodiscard]] std::vector<std::string> ReadFSMNames(std::istream& stream, std::size_t count);

/// The number itself where there is no name for it.
[[nodiscard]] std::string GetFSMName(const std::vector<std::string>& names, std::size_t number);

} // namespace misc
