#pragma once

#include <cadcam/curves/vx2dLine.h>
#include <cadcam/curves/vx3dLine.h>

#include <cstddef>
#include <iterator>
#include <vector>

namespace cadcam
{

/// Walks a list of points, of float or double, and shows it as lines from each point to the next. It stays good when
/// the list changes, as long as the list itself is there.
template <class Point, class Line>
class ROVAN_API vxLineContainerConstIteratorConvertor
{
public:
    using value_type = Line;
    using difference_type = std::ptrdiff_t;
    using iterator_concept = std::bidirectional_iterator_tag;

    vxLineContainerConstIteratorConvertor() = default;
    vxLineContainerConstIteratorConvertor(const std::vector<Point>& points, std::size_t index) noexcept
        : m_points(&points), m_index(index)
    {
    }

    /// @throws misc::vxException "...: Dereference of bad pointer" when no line begins here
    Line operator*() const
    {
        if (m_points == nullptr || m_index >= m_points->size() || m_points->size() - m_index < 2)
            ThrowBadDereference();
        return Line((*m_points)[m_index], (*m_points)[m_index + 1]);
    }

    vxLineContainerConstIteratorConvertor& operator++() noexcept
    {
        ++m_index;
        return *this;
    }
    vxLineContainerConstIteratorConvertor operator++(int) noexcept
    {
        const vxLineContainerConstIteratorConvertor before = *this;
        ++*this;
        return before;
    }
    vxLineContainerConstIteratorConvertor& operator--() noexcept
    {
        --m_index;
        return *this;
    }
    vxLineContainerConstIteratorConvertor operator--(int) noexcept
    {
        const vxLineContainerConstIteratorConvertor before = *this;
        --*this;
        return before;
    }

    bool operator==(const vxLineContainerConstIteratorConvertor&) const = default;
    friend difference_type operator-(const vxLineContainerConstIteratorConvertor& last,
                                     const vxLineContainerConstIteratorConvertor& first) noexcept
    {
        return static_cast<difference_type>(last.m_index - first.m_index);
    }

private:
    [[noreturn]] static void ThrowBadDereference();

    const std::vector<Point>* m_points = nullptr;
    std::size_t m_index = 0;
};

extern template class vxLineContainerConstIteratorConvertor<vxTPoint2d<float>, vx2dLine<float>>;
extern template class vxLineContainerConstIteratorConvertor<vxTPoint2d<double>, vx2dLine<double>>;
extern template class vxLineContainerConstIteratorConvertor<vxTPoint3d<float>, vx3dLine<float>>;
extern template class vxLineContainerConstIteratorConvertor<vxTPoint3d<double>, vx3dLine<double>>;

} // namespace cadcam
