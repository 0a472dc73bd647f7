#pragma once

#include <rovan/machine/posting/PostingAxes.h>

/// Tells which of three linear axes is X, which Y and which Z: by their directions, where these are clear, else by
/// their names. The last letter goes to the axis that is left.
/// @throws post::vxPostException DuplicateAxis for a name that the direction of another axis contradicts,
/// MissingTranslationAxis when more than one letter is left
[[nodiscard]] std::array<PostingAxes::Linear, 3> OrderByLetters(const std::array<PostingAxes::Linear, 3>& axes);
