#pragma once

#include <cstdint>

namespace verifier
{

/// What is told of a move that the stock remembers. Stands in files as it is.
struct MoveLabel
{
    double tag;
    std::uint32_t toolNumber;
    std::uint32_t comment; ///< its place in a list
    std::uint32_t operation;
    std::uint32_t contacts; ///< see CutRecord, of parts that touched the stock
};
static_assert(sizeof(MoveLabel) == 24);

}
