#pragma once

#include <engines/collision/core/Triangle.h>

#include <cstdint>
#include <span>

namespace collision
{

/// A triangle while its place among the others is looked for.
struct Item
{
    cadcam::vxTPoint3d<float> middle;
    std::uint32_t triangle;
};

/// Brings the lesser items along an axis before the cut, in any order. Triangles at the same height come by number, so
/// that it is always the same ones.
/// @param cut how many they are: at least one, and not all
void Split(std::span<Item> items, std::size_t cut, std::size_t axis);

}
