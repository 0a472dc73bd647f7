#pragma once

#include <rovan/operations/input/vxRovanCADCAMInputOperation.h>

#include <cstdint>

/// Adds a warning in the user's language, unless it is there.
/// @param number of the text in the section "vxRovan", which has a place for the insert
void AddWarningOnce(const misc::vxstring& insert, std::uint32_t number, vxRovanCADCAMInputOperation::Texts& warnings);
