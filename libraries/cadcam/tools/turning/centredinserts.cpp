/*
 * Works out corners and leaves it to MakeRoundedPolygon to join them into outlines; a round insert
 * is a single arc instead. An insert's outline has to exist before its holder's, which takes the
 * upper right end of the insert's box. Only holder type 8 uses that end, the others being placed
 * by their own dimensions.
 */
#include <cadcam/tools/turning/centredinserts.h>

#include <cadcam/curves/vx2dArc.h>
#include <cadcam/errors/raising.h>
#include <cadcam/tools/turning/roundedpolygon.h>

#include <misc/numbers/fasttrigonometry.h>

namespace cadcam
{

namespace
{

using misc::TanDeg;
using Point = vxTPoint2d<double>;
using Corners = std::vector<Point>;

/// @param insertEnd how far the insert reaches to the right and up
Corners GetHolderCorners(const Point& insertEnd, const vxTurningSolidDefinition& holder)
{
    const auto& [A, B, C, D, E, F, G, H, I] = holder.GetDimensions();
    const double left = -D / 2;
    switch (holder.GetHolderType())
    {
    case 0:
    {
        // The neck of width D widens to the shank of width C, with E measured from the axis. With
        // B 10, C 20, D 10 and E 45, the slope runs 5 sideways and 5 down, so the shoulder is at
        // -15.
        const double shoulder = -B - (C - D) / 2 / TanDeg(E);
        return {{left, 0},
                {left, -B},
                {-C / 2, shoulder},
                {-C / 2, -A},
                {C / 2, -A},
                {C / 2, shoulder},
                {-left, -B},
                {-left, 0}};
    }
    case 1:
        // The shank of width F ends on the right at left + C, and both slopes follow E. With B 10,
        // C 25, D 10, F 20 and E 45, the left one runs from (-5, -20) to (0, -25), the right one
        // from (20, -25) to (5, -10).
        return {{left, 0},
                {left, -B - (F - D) / TanDeg(E)},
                {left + C - F, -B - (C - D) / TanDeg(E)},
                {left + C - F, -A},
                {left + C, -A},
                {left + C, -B - (C - D) / TanDeg(E)},
                {-left, -B},
                {-left, 0}};
    case 8:
    {
        // The head hangs on the insert's ends: for ends at 5 and 5, with G 3 and H 2, its upper
        // left corner is at (-3, 2).
        const double x = H - insertEnd.x;
        const double y = insertEnd.y - G;
        return {{x, y},
                {x, y + (D - C) / TanDeg(I) + B - A},
                {x + D - C, y + B - A},
                {x + D - C, y - A},
                {x + D, y - A},
                {x + D, y - E},
                {x + D - F, y}};
    }
    default:
        ThrowAt(u"TypedExtrudedToolHolderSolidDefinitionConverter::RoundHolderProfile",
                u"Unexpected round insert solid definition type.");
    }
}

} // namespace

vx2dContour<double> GetPolygonInsertOutline(std::size_t corners, double inscribedCircleDiameter, double cornerRadius)
{
    const double step = 360.0 / static_cast<double>(corners);
    // From the centre to a corner, which is further than to an edge: six corners around a circle
    // of 10 give 5 / cos 30, about 5.77.
    const double distance = inscribedCircleDiameter / 2 / misc::CosDeg(step / 2);
    Corners polygon;
    for (std::size_t i = 0; i < corners; ++i)
    {
        const double direction = 90 + step * static_cast<double>(i);
        polygon.push_back({distance * misc::CosDeg(direction), distance * misc::SinDeg(direction)});
    }
    return MakeRoundedPolygon(polygon, cornerRadius);
}

vx2dContour<double> GetRoundInsertOutline(double diameter)
{
    vx2dContour<double> outline;
    outline.PushBack(vx2dArc<double>({}, diameter / 2, 0, 360));
    return outline;
}

vx2dContour<double> GetCentredInsertHolderOutline(const vx2dContour<double>& insert,
                                                  const vxTurningSolidDefinition& holder)
{
    // A radius of 0 keeps the holder's corners sharp.
    return MakeRoundedPolygon(GetHolderCorners(insert.GetBoundingBox().max, holder), 0);
}

} // namespace cadcam
