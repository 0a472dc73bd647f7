/*
 * Builds groove inserts and refuses those whose values can't form one. The constructor that takes
 * only units and a type looks up a usual insert and passes it on to the other one, so both go
 * through the same checks. These run from single values to the way the values fit together, and a
 * failure of any of them reaches the caller as CantMakeGrooveTurningTool.
 */
#include <cadcam/tools/turning/vxGrooveTurningTool.h>
#include <cadcam/errors/raiseas.h>
#include <cadcam/tools/base/checkpositive.h>
#include <cadcam/tools/turning/cornerradii.h>
#include <cadcam/tools/turning/defaultinserts.h>
#include <cadcam/tools/turning/groovefaults.h>
#include <cadcam/tools/turning/insertchecks.h>
#include <cadcam/values/tolerances.h>

#include <array>

namespace cadcam
{

namespace
{

// Both the number of rows in the table of usual inserts and the bound for valid types, so a new
// type needs a row as well.
constexpr std::uint32_t NumberOfTypes = 5;

/// Unknown types get the values of the first one, which the checks then refuse.
GrooveInsert GetUsualInsert(std::uint32_t type, measures::vxMeasurable::Units units)
{
    using defaultinserts::Length;
    struct Sizes
    {
        Length A, B, C, D;
        double E;
    };
    // One row per type, in the order A, B, C, D, E. Each length is given in mm and in inches, and
    // E in degrees for both.
    static constexpr std::array<Sizes, NumberOfTypes> usual = {{{{8, 0.32}, {4, 0.16}, {5, 0.2}, {6, 0.24}, 0},
                                                                {{8, 0.32}, {1, 0.04}, {3, 0.12}, {6, 0.24}, 10},
                                                                {{7, 0.28}, {2, 0.08}, {5, 0.2}, {6, 0.24}, 50},
                                                                {{10, 0.39}, {4, 0.16}, {5, 0.2}, {2, 0.08}, 0},
                                                                {{10, 0.39}, {4, 0.16}, {5, 0.2}, {2, 0.08}, 20}}};
    // The fallback only keeps the index inside the table. The type itself is passed on unchanged,
    // so that type 7 takes the lengths of row 0 but is still refused as 7.
    const Sizes& sizes = usual[type < NumberOfTypes ? type : 0];
    return {.grooveType = type,
            .cornerRadius = Length{0.5, 0.02}.In(units),
            .A = sizes.A.In(units),
            .B = sizes.B.In(units),
            .C = sizes.C.In(units),
            .D = sizes.D.In(units),
            .E = sizes.E};
}

} // namespace

vxGrooveTurningTool::vxGrooveTurningTool(Units units, std::uint32_t grooveType)
    : vxGrooveTurningTool(defaultinserts::MakeBody(HolderInsertType::Groove, units), GetUsualInsert(grooveType, units))
{
}

vxGrooveTurningTool::vxGrooveTurningTool(const InsertBody& body, const GrooveInsert& insert)
    : ToolOf(body), m_insert(insert)
{
    RaiseAs(codes::CantMakeGrooveTurningTool,
            [&]
            {
                insertchecks::CheckHolder(body.holder, HolderInsertType::Groove);
                if (insert.grooveType >= NumberOfTypes)
                    throw vxcadcamException(codes::UnknownGrooveType);
                CheckPositive(insert.cornerRadius, codes::CornerRadiusNotPositive);
                for (const double length : {insert.A, insert.B, insert.C, insert.D})
                    CheckPositive(length, codes::GrooveLengthNotPositive);
                // Written as a negated condition so that an E that is not a number is refused too.
                // The tolerance lets an E of -Rounding pass as 0, while 90 - Rounding already
                // counts as 90.
                if (!(insert.E + Rounding >= 0 && insert.E < 90 - Rounding))
                    throw vxcadcamException(codes::GrooveEOutOfRange);
                // Looks at how the values fit each other, once each has passed on its own.
                if (const std::optional<GrooveFault> fault = FindFault(insert))
                    throw vxcadcamException(fault->errorCode);
                if (!IsCornerRadiusValid(insert))
                    throw vxcadcamException(codes::InvalidInsertCorner);
            });
}

} // namespace cadcam
