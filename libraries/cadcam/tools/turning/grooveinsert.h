#pragma once

#include <cadcam/curves/vx2dContour.h>
#include <cadcam/solids/vxTurningSolidDefinition.h>

namespace cadcam
{

/// An insert for grooves: a body with a tooth on top that cuts. Lengths are in the unit of the tool.
struct GrooveInsert
{
    std::uint32_t grooveType; ///< the shape of the tooth, 0 to 4
    double cornerRadius;
    double A; ///< how high body and tooth reach
    double B; ///< the width of the tooth, for type 1 only that of its flat top
    double C; ///< the height of the tooth for types 0 and 2, of the body for the others
    double D; ///< the width of the body
    double E; ///< an angle in degrees: how far the flanks lean outwards for type 1, the slope of the top for 2 and 4

    bool operator==(const GrooveInsert&) const = default;
    friend GrooveInsert operator*(const GrooveInsert& insert, double factor)
    {
        GrooveInsert scaled = insert;
        for (double GrooveInsert::* const length :
             {&GrooveInsert::cornerRadius, &GrooveInsert::A, &GrooveInsert::B, &GrooveInsert::C, &GrooveInsert::D})
            scaled.*length *= factor;
        return scaled;
    }
};

/// The outlines lie as they do in the machine, with the centre of the arc at the tooth's left end at the origin; for
/// type 1, one corner radius to the left of it.
/// @throws misc::vxException "...: Unexpected groove tool insert type."
[[nodiscard]] vx2dContour<double> GetInsertOutline(const GrooveInsert& insert, const vxTurningSolidDefinition& holder);

/// Begins where the tooth does, so that the insert's body lies over the holder.
/// @throws misc::vxException "...: Unexpected groove insert solid definition type." for a holder made for other inserts
[[nodiscard]] vx2dContour<double> GetHolderOutline(const GrooveInsert& insert, const vxTurningSolidDefinition& holder);

} // namespace cadcam
