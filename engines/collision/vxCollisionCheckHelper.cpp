/*
 * Multiplies a tolerance into depth thresholds, and translates between tool parts and their names.
 * GetToolPartSelector compares with the getters themselves, so a name changed there still finds
 * its part.
 */
#include <engines/collision/vxCollisionCheckHelper.h>

using cadcam::ToolParts;

std::set<double> vxCollisionCheckHelper::GetAdditionalDepthThresholds(const double& tolerance,
                                                                      const std::set<double>& factors)
{
    // The set sorts them and drops repeats: 0.5 with factors 1, 2 and 4 gives 0.5, 1 and 2, while
    // a tolerance of 0 leaves at most a single 0.
    std::set<double> thresholds;
    for (const double factor : factors)
        thresholds.insert(tolerance * factor);
    return thresholds;
}

misc::vxstring vxCollisionCheckHelper::GetToolCuttingPartID()
{
    return u"Flute Part";
}

misc::vxstring vxCollisionCheckHelper::GetToolNonCuttingPartID()
{
    return u"Shaft Part";
}

misc::vxstring vxCollisionCheckHelper::GetToolArborPartID()
{
    return u"Arbor Part";
}

misc::vxstring vxCollisionCheckHelper::GetToolHolderPartID()
{
    return u"Holder Part";
}

ToolParts::Mask vxCollisionCheckHelper::GetToolPartSelector(const misc::vxstring& partId)
{
    if (partId == GetToolCuttingPartID())
        return ToolParts::CuttingPart;
    if (partId == GetToolNonCuttingPartID())
        return ToolParts::NonCuttingPart;
    if (partId == GetToolArborPartID())
        return ToolParts::Arbor;
    if (partId == GetToolHolderPartID())
        return ToolParts::Holder;
    return 0;
}
