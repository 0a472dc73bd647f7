/*
 * Builds the colour tables that a view starts with, keyed by draw mode. A table is a list of pairs
 * of a value and a colour, either written out in MakeColorSchemes or made by a helper: MakeCounted
 * for things told apart by number, MakeDeviations for values on both sides of zero. StockView's
 * settings call MakeColorSchemes as a default initialiser, so default-made settings get tables of
 * their own to change.
 */
#include <engines/verifier/display/colorschemes.h>

#include <engines/verifier/vxRovanVerifier.h>

namespace verifier
{
namespace
{

using Entries = std::vector<VerifierUtil::ColorScheme::Entry>;
using DrawMode = vxRovanVerifier::DrawMode;

constexpr misc::vxColor Red = {0.85F, 0.1F, 0.1F};
constexpr misc::vxColor Orange = {0.95F, 0.6F, 0.15F};
constexpr misc::vxColor Yellow = {0.95F, 0.9F, 0.3F};
constexpr misc::vxColor Green = {0.25F, 0.7F, 0.3F};
constexpr misc::vxColor Cyan = {0.2F, 0.7F, 0.8F};
constexpr misc::vxColor Blue = {0.15F, 0.3F, 0.85F};

/// Neighbours differ clearly, and none looks like a collision.
Entries MakeCounted()
{
    Entries entries;
    // The value is the size of the list before the colour goes in, so the twelve colours get 0 to
    // 11. One put in between would renumber all that follow.
    for (const misc::vxColor& color : {misc::vxColor(0.30F, 0.60F, 0.85F),
                                       misc::vxColor(0.95F, 0.75F, 0.30F),
                                       misc::vxColor(0.40F, 0.75F, 0.45F),
                                       misc::vxColor(0.70F, 0.55F, 0.85F),
                                       misc::vxColor(0.95F, 0.60F, 0.45F),
                                       misc::vxColor(0.35F, 0.80F, 0.80F),
                                       misc::vxColor(0.80F, 0.80F, 0.40F),
                                       misc::vxColor(0.90F, 0.60F, 0.75F),
                                       misc::vxColor(0.50F, 0.55F, 0.75F),
                                       misc::vxColor(0.65F, 0.85F, 0.55F),
                                       misc::vxColor(0.75F, 0.60F, 0.45F),
                                       misc::vxColor(0.60F, 0.75F, 0.95F)})
        entries.push_back({static_cast<float>(entries.size()), color});
    return entries;
}

/// What is too deep is red, what is left is blue.
Entries MakeDeviations(float range)
{
    // The range must be positive for the values to rise: 0.1 gives -0.1, -0.05, 0, 0.05 and 0.1.
    return {{-range, Red}, {-range / 2, Orange}, {0, Green}, {range / 2, Cyan}, {range, Blue}};
}

} // namespace

std::map<std::uint32_t, VerifierUtil::ColorScheme> MakeColorSchemes()
{
    std::map<std::uint32_t, VerifierUtil::ColorScheme> schemes;
    // A mode that is added twice keeps its first table, because emplace leaves an existing key
    // alone.
    const auto add = [&](std::uint32_t mode, Entries entries)
    { schemes.emplace(mode, VerifierUtil::ColorScheme(std::move(entries))); };
    add(DrawMode::Deviation, MakeDeviations(0.1F));
    add(DrawMode::Tool, MakeCounted());
    add(DrawMode::Operation, MakeCounted());
    add(DrawMode::PathLength, {{0, Red}, {0.1F, Orange}, {0.5F, Yellow}, {2, Green}, {10, Blue}});
    // Runs the other way than MakeDeviations: here low values are blue and high ones red.
    add(DrawMode::Height, {{-1, Blue}, {-0.1F, Cyan}, {0, Green}, {0.1F, Orange}, {1, Red}});
    add(DrawMode::Orientation, {{0, Green}, {1, Yellow}, {5, Orange}, {20, Red}});
    add(DrawMode::Chunks, MakeCounted());
    add(DrawMode::RemovedMaterial, {{0, Green}, {1, Yellow}, {5, Orange}, {20, Red}});
    add(DrawMode::GougeAndExcess, MakeDeviations(1));
    return schemes;
}

}
