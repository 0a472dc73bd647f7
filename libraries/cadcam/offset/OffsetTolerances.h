#pragma once

namespace cadcam
{

/// How exactly the curves of an offset can be told apart.
struct OffsetTolerances
{
    double distance; ///< how far the calculated distance of a point from a curve may be off
    double overlap;  ///< what runs closer together lies on each other
    double vertex; ///< what is closer together is one point, and whether a shorter curve counts is a matter of rounding
    double joint;  ///< how far ends may be apart that belong together
};

} // namespace cadcam
