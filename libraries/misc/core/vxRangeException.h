#pragma once

#include <misc/core/vxException.h>

namespace misc
{

/// A value outside its range, whatever its type.
class ROVAN_API vxBaseRangeException : public vxRaisable<vxBaseRangeException>
{
public:
    enum Violation : std::int32_t
    {
        AboveMaximum,
        BelowMinimum,
        Neither ///< the value lies in the range or is not a number
    };

    vxBaseRangeException(const vxstring& message, Violation violation);

    [[nodiscard]] Violation GetViolation() const noexcept { return m_violation; }

private:
    Violation m_violation;
};

/// For float and double.
template <class T>
class ROVAN_API vxRangeException final : public vxRaisable<vxRangeException<T>, vxBaseRangeException>
{
public:
    /// The precision is the number of decimals in the text; 0 gives six.
    vxRangeException(T minimum, T maximum, T value, unsigned short precision);

    [[nodiscard]] T GetMinimum() const noexcept { return m_minimum; }
    [[nodiscard]] T GetMaximum() const noexcept { return m_maximum; }
    [[nodiscard]] T GetValue() const noexcept { return m_value; }

private:
    T m_minimum;
    T m_maximum;
    T m_value;
};

/// An index behind the last element, for int and std::uint64_t.
template <class T>
class ROVAN_API vxIdxRangeException final : public vxRaisable<vxIdxRangeException<T>>
{
public:
    vxIdxRangeException(T largestIndex, T index);

    [[nodiscard]] T GetLargestIndex() const noexcept { return m_largestIndex; }
    [[nodiscard]] T GetIndex() const noexcept { return m_index; }

private:
    T m_largestIndex;
    T m_index;
};

extern template class vxRangeException<float>;
extern template class vxRangeException<double>;
extern template class vxIdxRangeException<int>;
extern template class vxIdxRangeException<std::uint64_t>;

} // namespace misc
