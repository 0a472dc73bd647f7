#include <misc/core/fraction.h>

#include <misc/core/vxRangeException.h>

namespace misc
{

float CheckFraction(float value)
{
    if (!(value >= 0 && value <= 1))
        throw vxRangeException<float>(0, 1, value, 0);
    return value;
}

} // namespace misc
