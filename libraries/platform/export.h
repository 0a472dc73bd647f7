#pragma once

/// Marks what a host may use of the shared library: exported classes, every class in their signatures and every
/// exception that can reach the host. All else stays hidden, functions too, unless a header of such a class calls them.
#define ROVAN_API __attribute__((visibility("default")))
