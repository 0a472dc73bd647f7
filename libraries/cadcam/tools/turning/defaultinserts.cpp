/*
 * Combines the default holder for an insert's shape with the default thickness, both in the unit
 * asked for.
 */
#include <cadcam/tools/turning/defaultinserts.h>
#include <cadcam/solids/vxTurningSolidDefinition.h>

namespace cadcam::defaultinserts
{

InsertBody MakeBody(HolderInsertType insertType, Units units)
{
    return {.holder = vxHolderDefinition(vxTurningSolidDefinition(units, insertType)),
            .thickness = Thickness.In(units)};
}

} // namespace cadcam::defaultinserts
