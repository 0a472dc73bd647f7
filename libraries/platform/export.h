#pragma once

#include <string>
#include <vector>

/// Marks what a host may use of the shared library: exported classes, every class in their signatures and every
/// exception that can reach the host. All else stays hidden, functions too, unless a header of such a class calls them.
#define ROVAN_API __attribute__((visibility("default")))

// These classes hold texts and lists of the standard library. A host for which those have another form, because of
// _GLIBCXX_DEBUG or the old string, would still link with the library and then read its objects wrong.
static_assert(sizeof(std::string) == 32 && sizeof(std::vector<double>) == 24 &&
                  sizeof(std::vector<double>::iterator) == 8,
              "compile with the form of the standard library that rovan was compiled with");
