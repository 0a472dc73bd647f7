#pragma once

#include <span>
#include <string_view>

/// What the user wants. Null for what he hasn't asked for.
struct Options
{
    const char* machine = nullptr;
    const char* programme = nullptr;

    // Files to be written

    const char* picture = nullptr;
    const char* film = nullptr;
    const char* part = nullptr;
    const char* report = nullptr;
    const char* setup = nullptr;
    const char* save = nullptr;
    const char* presentation = nullptr;

    const char* toolpath = nullptr; ///< what its colours tell in the picture
    const char* clearance = "5";    ///< what comes nearer is a near miss
};

/// @throws std::invalid_argument with the help when they can't be understood
Options ReadOptions(std::span<char*> arguments);

extern const std::string_view Help;
