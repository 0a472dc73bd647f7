/*
 * Makes a new move out of two of one kind and leaves both as they were. Blend compares the kinds
 * first, because the casts to five-axis moves rely on it, and then has BlendBasics build the
 * values that all kinds share. Five-axis moves also get an extension from BlendExtensions.
 */
#include <cadcam/toolpath/blending.h>

#include <cadcam/toolpath/vx3axMove.h>
#include <cadcam/toolpath/vx5axMove.h>
#include <cadcam/values/vectors.h>

#include <misc/core/vxException.h>

#include <bit>

namespace cadcam
{
namespace
{

// Nothing here makes the two add up to 1. With 0.75 and 0.25, as BlendAt gives for a quarter of
// the way, x = 0 and x = 8 become 2.
struct Weights
{
    double first;
    double second;

    template <class T>
    [[nodiscard]] T Sum(const T& one, const T& other) const
    {
        return first * one + second * other;
    }
};

/// What moves of all kinds have.
template <class Kind>
Kind BlendBasics(const vxCNCMove& first, const vxCNCMove& second, const Weights& weights)
{
    // The sum of two unit vectors is shorter than 1 unless they agree, so the orientation gets its
    // length back. Opposite ones with equal weights leave nothing to normalise, and that throws.
    return Kind(weights.Sum(first.GetPosition(), second.GetPosition()),
                GetNormalized(weights.Sum(first.GetOrientation(), second.GetOrientation())),
                second.GetFeedRate(),
                second.GetFlag(),
                second.GetMoveType(),
                weights.Sum(first.GetParameter(), second.GetParameter()));
}

vx5axMove::Extension BlendExtensions(const vx5axMove::Extension& first, const vx5axMove::Extension& second,
                                     const Weights& weights)
{
    // Points on one side only can't be blended, so the result counts as having none and its value
    // is 0.
    if (!first.hasPoints || !second.hasPoints)
        return {.firstPoint = {}, .secondPoint = {0, 0, 1}};
    // The value may hold bits that are no number, and such a double is not even equal to itself.
    // Comparing the bits keeps a value that both share; two different ones are never mixed but
    // give 0.
    const bool hasSameBits = std::bit_cast<std::uint64_t>(first.value) == std::bit_cast<std::uint64_t>(second.value);
    return {.firstPoint = weights.Sum(first.firstPoint, second.firstPoint),
            .secondPoint = weights.Sum(first.secondPoint, second.secondPoint),
            .value = hasSameBits ? first.value : 0,
            .hasPoints = true};
}

} // namespace

misc::vxAutoPointer<vxCNCMove> Blend(const vxCNCMove& first, double firstWeight, const vxCNCMove& second,
                                     double secondWeight)
{
    if (first.GetKind() != second.GetKind())
        throw misc::vxException(0, u"Mixed move type defined");

    const Weights weights{firstWeight, secondWeight};
    switch (first.GetKind())
    {
    case vxCNCMove::Kind::Plain:
        return misc::MakeAutoPointer<vxCNCMove>(BlendBasics<vxCNCMove>(first, second, weights));
    case vxCNCMove::Kind::ThreeAxis:
        return misc::MakeAutoPointer<vx3axMove>(BlendBasics<vx3axMove>(first, second, weights));
    case vxCNCMove::Kind::FiveAxis:
        // The shared values pass through a plain move, since a five-axis move is built from one
        // and its extension.
        return misc::MakeAutoPointer<vx5axMove>(BlendBasics<vxCNCMove>(first, second, weights),
                                                BlendExtensions(static_cast<const vx5axMove&>(first).GetExtension(),
                                                                static_cast<const vx5axMove&>(second).GetExtension(),
                                                                weights));
    // Six-axis moves end up here, too.
    default:
        throw misc::vxException(0, u"Undefined move type");
    }
}

} // namespace cadcam
