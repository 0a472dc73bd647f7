/*
 * Steps through the points of a toolpath with two numbers, the operation and the point in it.
 * Moves go through at, which sets both unchecked. The bounds come from CountPoints, which asks the
 * toolpath anew and raises std::out_of_range for an operation that isn't there.
 */
#include <rovan/toolpath/data/vxToolpathGraphicAccessor.h>

#include <algorithm>

namespace rovan
{

template <class T>
std::size_t vxToolpathGraphicAccessor<T>::CountPoints(std::size_t operation) const
{
    return m_graphic->GetOperationByIndex(operation).GetPointsPtr()->size();
}

template <class T>
vxToolpathGraphicAccessor<T>& vxToolpathGraphicAccessor<T>::at(std::size_t operation, std::size_t point)
{
    m_operation = operation;
    m_point = point;
    return *this;
}

template <class T>
vxToolpathGraphicAccessor<T>& vxToolpathGraphicAccessor<T>::at(std::size_t number)
{
    if (number == 0)
        return begin();
    std::size_t operation = 0;
    // Operations without points are passed over, as number is at least 1. With 5 and 4 points,
    // number 7 leaves 2 for the second operation, which is its point 1.
    for (; number > CountPoints(operation); ++operation)
        number -= CountPoints(operation);
    return at(operation, number - 1);
}

template <class T>
vxToolpathGraphicAccessor<T>& vxToolpathGraphicAccessor<T>::operator++()
{
    return m_point + 1 < CountPoints(m_operation) ? at(m_operation, m_point + 1) : at(m_operation + 1, 0);
}

template <class T>
vxToolpathGraphicAccessor<T>& vxToolpathGraphicAccessor<T>::operator--()
{
    if (m_point > 0)
        return at(m_operation, m_point - 1);
    // At the very beginning the index wraps round to the greatest number, so this raises
    // std::out_of_range before the place changes.
    const std::size_t count = CountPoints(m_operation - 1);
    return at(m_operation - 1, count > 0 ? count - 1 : 0);
}

template <class T>
vxToolpathGraphicAccessor<T>& vxToolpathGraphicAccessor<T>::operator+=(std::size_t count)
{
    while (count > 0)
    {
        const std::size_t pointCount = CountPoints(m_operation);
        if (m_point + count < pointCount)
            return at(m_operation, m_point + count);
        // Takes off the steps that lead into the next operation: from point 3 of 5, 4 steps use up
        // 2 here and end at point 2 of the next.
        count -= pointCount - std::min(m_point, pointCount);
        at(m_operation + 1, 0);
    }
    return *this;
}

template <class T>
vxToolpathGraphicAccessor<T>& vxToolpathGraphicAccessor<T>::operator-=(std::size_t count)
{
    while (count > m_point && m_operation > 0)
    {
        // With 5 points in the operation before, 4 steps back from point 2 use up 3 to reach its
        // point 4, and the last one leads to 3.
        count -= m_point + 1;
        at(m_operation, 0);
        --*this;
    }
    return at(m_operation, m_point - std::min(m_point, count));
}

template <class T>
std::size_t vxToolpathGraphicAccessor<T>::GetGlobalPos() const
{
    std::size_t position = m_point;
    for (std::size_t operation = 0; operation < m_operation; ++operation)
        position += CountPoints(operation);
    return position;
}

template <class T>
std::size_t vxToolpathGraphicAccessor<T>::GetTotalTpPos() const
{
    std::size_t count = 0;
    for (std::size_t operation = 0; operation < GetOperationCount(); ++operation)
        count += CountPoints(operation);
    return count;
}

template <class T>
bool vxToolpathGraphicAccessor<T>::IsCurrentOperationValid() const
{
    // The order matters, as GetOperation raises an exception behind the last operation.
    return m_operation < GetOperationCount() && !GetOperation().IsDummy();
}

template class vxToolpathGraphicAccessor<float>;
template class vxToolpathGraphicAccessor<double>;

} // namespace rovan
