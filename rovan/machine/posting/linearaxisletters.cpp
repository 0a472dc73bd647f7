/*
 * Gives each of three linear axes one of the letters X, Y and Z and returns them in that order.
 * Each axis is tried by direction, then by its whole name, then by the first character of its
 * name. The owners array, indexed by letter, holds what has been decided for the axes before.
 */
#include <rovan/machine/posting/linearaxisletters.h>

#include <post/vxPostException.h>

#include <algorithm>
#include <optional>

namespace
{

using Linear = PostingAxes::Linear;
using Axes = std::array<Linear, 3>;
using post::vxPostException;

constexpr std::size_t Count = 3;
using Owner = std::optional<std::size_t>; ///< the index of the axis that has a letter

bool HasDirection(const Linear& axis, std::size_t letter)
{
    constexpr PostingAxes::Point Directions[Count] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
    return axis.direction == Directions[letter] || -axis.direction == Directions[letter];
}

bool HasName(const Linear& axis, std::size_t letter)
{
    constexpr const char16_t* Names[Count] = {u"X", u"Y", u"Z"};
    return axis.name == Names[letter];
}

bool BeginsWith(const Linear& axis, std::size_t letter)
{
    constexpr std::u16string_view Letters[Count] = {u"Xx", u"Yy", u"Zz"};
    return !axis.name.empty() && Letters[letter].find(axis.name.View().front()) != std::u16string_view::npos;
}

/// The letter for which only this axis passes the test. Letters that are taken may be left out.
std::optional<std::size_t> FindLetter(const Axes& axes, std::size_t index, bool (&test)(const Linear&, std::size_t),
                                      const std::array<Owner, Count>& taken = {})
{
    for (std::size_t letter = 0; letter < Count; ++letter)
    {
        const auto passes = [&](const Linear& axis) { return test(axis, letter); };
        // The axis must be the only one of the three to pass. With names X1 and X2, both begin
        // with X, so neither gets the letter this way.
        if (!taken[letter] && passes(axes[index]) && std::ranges::count_if(axes, passes) == 1)
            return letter;
    }
    return std::nullopt;
}

} // namespace

Axes OrderByLetters(const Axes& axes)
{
    std::array<Owner, Count> owners;
    for (std::size_t index = 0; index < Count; ++index)
    {
        auto letter = FindLetter(axes, index, HasDirection, owners);
        if (!letter)
        {
            // Taken letters aren't left out here, so that a contradiction shows. If one axis has Y
            // by its direction and a slanted one is named Y, this throws.
            letter = FindLetter(axes, index, HasName);
            if (letter && owners[*letter])
                throw vxPostException(post::codes::DuplicateAxis);
        }
        if (!letter)
            letter = FindLetter(axes, index, BeginsWith);
        if (letter)
            owners[*letter] = index;
    }

    // An axis gets at most one letter in the loop above, so with a single gap, exactly one axis
    // has none. Owners 0, none and 2 give Y to axis 1.
    const auto missing = std::ranges::find(owners, Owner());
    if (std::ranges::count(owners, Owner()) > 1)
        throw vxPostException(post::codes::MissingTranslationAxis);
    if (missing != owners.end())
        for (std::size_t index = 0; index < Count; ++index)
            if (std::ranges::find(owners, Owner(index)) == owners.end())
                *missing = index;
    return {axes[*owners[0]], axes[*owners[1]], axes[*owners[2]]};
}
