/*
 * Builds the texts of range and index errors from the limits and the given value. Judge decides
 * which limit was broken; both the message and the stored violation come from it, so they agree.
 */
#include <misc/core/vxRangeException.h>

#include <misc/core/numbertext.h>

namespace misc
{
namespace
{

template <class T>
vxBaseRangeException::Violation Judge(T minimum, T maximum, T value) noexcept
{
    // With limits 0 and 1, -0.5 is below and 1.5 above. NaN fails both comparisons and ends as
    // Neither. If a value breaks both limits because they are swapped, the minimum wins.
    if (minimum > value)
        return vxBaseRangeException::BelowMinimum;
    return value > maximum ? vxBaseRangeException::AboveMaximum : vxBaseRangeException::Neither;
}

template <class T>
vxstring Describe(T minimum, T maximum, T value, unsigned short precision)
{
    const auto number = [precision](T some) { return ToString(some, precision); };
    const vxstring given = u"Given value (" + number(value);
    switch (Judge(minimum, maximum, value))
    {
    case vxBaseRangeException::BelowMinimum:
        return given + u") is less than allowed min value (" + number(minimum) + u")";
    case vxBaseRangeException::AboveMaximum:
        return given + u") is greater than allowed max value (" + number(maximum) + u")";
    default:
        return given + u") is out of range (" + number(minimum) + u" , " + number(maximum) + u")";
    }
}

} // namespace

vxBaseRangeException::vxBaseRangeException(const vxstring& message, Violation violation)
    : vxRaisable(0, message), m_violation(violation)
{
}

template <class T>
vxRangeException<T>::vxRangeException(T minimum, T maximum, T value, unsigned short precision)
    : vxRaisable<vxRangeException<T>, vxBaseRangeException>(Describe(minimum, maximum, value, precision),
                                                            Judge(minimum, maximum, value)),
      m_minimum(minimum),
      m_maximum(maximum),
      m_value(value)
{
}

// Not derived from vxBaseRangeException, so a handler for that class misses index errors.
template <class T>
vxIdxRangeException<T>::vxIdxRangeException(T largestIndex, T index)
    : vxRaisable<vxIdxRangeException<T>>(0, u"Index out of bounds. Max index accepted: " + ToString(largestIndex) +
                                                u", index given: " + ToString(index) + u"."),
      m_largestIndex(largestIndex),
      m_index(index)
{
}

// The constructors are defined in this file, so other files can link only these types. A new one
// needs a line here and an extern line in the header.
template class vxRangeException<float>;
template class vxRangeException<double>;
template class vxIdxRangeException<int>;
template class vxIdxRangeException<std::uint64_t>;

} // namespace misc
