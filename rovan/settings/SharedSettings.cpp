/*
 * Holds the setters and the getter that do more than pass a value on: they change one switch
 * inside a larger record, or test a value before it is used.
 */
#include <rovan/settings/SharedSettings.h>

#include <misc/core/vxAutoPointer.h>
#include <misc/core/vxException.h>

namespace rovan
{

void SharedSettings::SetCollControlEnabled(bool isEnabled)
{
    // Has to be a copy: the getter may refer to the default in the list, which all records share.
    vxRovanCollisionDetectionParameters parameters = GetCollisionDetectionParameters();
    parameters.EnableCollisionControlEngine(isEnabled);
    SetCollisionDetectionParameters(parameters);
}

void SharedSettings::SetEnableCollisionColor(bool isEnabled)
{
    vxRovanCollisionDetectionParameters parameters = GetCollisionDetectionParameters();
    parameters.EnableCollisionColoring(isEnabled);
    SetCollisionDetectionParameters(parameters);
}

const measures::vxUnitsFactory::Units& SharedSettings::GetDisplayUnitSystem() const
{
    const auto& units = Get(List().displayUnits);
    // An unset value and one that was set to empty both end here.
    if (!units)
        misc::ThrowNullAccess();
    return *units;
}

void SharedSettings::SetCoordinateSystemColor(const std::vector<misc::vxColor>& colors)
{
    // Tested before anything is stored, so two or four colours leave the record as it was.
    if (colors.size() != 3)
        throw misc::vxException(0, u"Invalid coordinate cross color array!");
    Set(List().crossColors, colors);
}

} // namespace rovan
