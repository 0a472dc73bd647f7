#pragma once

#include <optional>
#include <utility>

/// Numbers that a toolpath's creator has noted at a move. Only he knows what they mean, so they have none but the
/// numbers of their places in a file.
struct vxMoveReport
{
    std::optional<std::pair<double, double>> field1 = {};
    std::optional<double> field2 = {};
    std::optional<double> field3 = {};
    bool field4 = false;
    std::optional<double> field5 = {};
    std::optional<double> field6 = {};

    bool operator==(const vxMoveReport&) const = default;
};
