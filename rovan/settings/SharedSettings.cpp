#include <rovan/settings/SharedSettings.h>

#include <misc/core/vxAutoPointer.h>
#include <misc/core/vxException.h>

namespace rovan
{

const measures::vxUnitsFactory::Units& SharedSettings::GetDisplayUnitSystem() const
{
    if (!m_displayUnits)
        misc::ThrowNullAccess();
    return *m_displayUnits;
}

void SharedSettings::SetCoordinateSystemColor(const std::vector<misc::vxColor>& colors)
{
    if (colors.size() != 3)
        throw misc::vxException(0, u"Invalid coordinate cross color array!");
    m_crossColors = colors;
}

} // namespace rovan
