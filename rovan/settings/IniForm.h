#pragma once

#include <misc/core/vxstring.h>

#include <mmedia/values/vxScreenPosition.h>

#include <cstdint>

namespace iniforms
{

/// How a value stands in an ini file. Parsing gets the default, too, for text that says nothing.
template <class T>
struct Form
{
    using Value = T;

    T (*parse)(const misc::vxstring& text, const T& defaultValue);
    misc::vxstring (*print)(const T& value);
};

/// True for all but 0.
extern const Form<bool> NonZero;

/// The same; text that is no number raises misc::codes::NoNumberInText.
extern const Form<bool> StrictNonZero;

/// A whole number; other text is 0.
extern const Form<int> Number;

/// A whole number; other text raises misc::codes::NoNumberInText.
extern const Form<int> StrictNumber;
extern const Form<std::uint32_t> StrictCount;

/// Corners are written by name.
/// @throws misc::vxException "Unknown position type." on writing one of those that only images can have
extern const Form<mmedia::vxScreenPosition::position> Corner;

/// Layouts have the numbers 0 to 4; any other is none.
extern const Form<int> ViewsLayout;

/// Streams count from 0; any number below stands for all.
extern const Form<int> Stream;

} // namespace iniforms
