#pragma once

#include <cadcam/values/BoundingBox.h>

#include <algorithm>

namespace tpgraphic
{

/// How far a toolpath reaches, and how fast it is.
struct ToolpathExtents
{
    using Box = cadcam::vx3dBoundingBox<float>;

    struct FeedRates
    {
        float min = 0;
        float max = 0;

        friend bool operator==(const FeedRates&, const FeedRates&) = default;
    };

    Box box;             ///< empty for a toolpath without points
    FeedRates feedRates; ///< both 0 when no move has a feed rate

    [[nodiscard]] bool AreSet() const noexcept { return box.IsInitialized(); }

    /// A feed rate of 0 says nothing.
    void Extend(float feedRate) noexcept
    {
        if (feedRate == 0)
            return;
        const bool isFirst = feedRates == FeedRates();
        feedRates = {isFirst ? feedRate : std::min(feedRates.min, feedRate),
                     isFirst ? feedRate : std::max(feedRates.max, feedRate)};
    }
    void Extend(const ToolpathExtents& other) noexcept
    {
        box.Extend(other.box);
        Extend(other.feedRates.min);
        Extend(other.feedRates.max);
    }

    friend bool operator==(const ToolpathExtents&, const ToolpathExtents&) = default;
};

} // namespace tpgraphic
