/*
 * Steps through the tools of one operation by index without looking at the bounds; the vxRovanTool
 * made on dereferencing checks the index when it is asked.
 */
#include <rovan/operations/store/vxRovanToolIterator.h>

#include <functional>

namespace opCollection
{

vxRovanTool& vxRovanToolIterator::operator*() const
{
    if (m_operation == nullptr)
        misc::ThrowNullAccess();
    // The handle is a member, so the next dereference overwrites what the returned reference
    // shows.
    m_tool = vxRovanTool(*m_operation, m_index, m_programme);
    return m_tool;
}

vxRovanToolIterator& vxRovanToolIterator::operator++() noexcept
{
    ++m_index;
    return *this;
}

vxRovanToolIterator vxRovanToolIterator::operator++(int) noexcept
{
    const vxRovanToolIterator before = *this;
    ++*this;
    return before;
}

vxRovanToolIterator& vxRovanToolIterator::operator--() noexcept
{
    --m_index;
    return *this;
}

vxRovanToolIterator vxRovanToolIterator::operator--(int) noexcept
{
    const vxRovanToolIterator before = *this;
    --*this;
    return before;
}

bool vxRovanToolIterator::operator<(const vxRovanToolIterator& other) const noexcept
{
    // std::less orders even pointers to unrelated objects, which plain < doesn't guarantee. Across
    // operations the order is thus that of addresses, not of the list.
    return m_operation == other.m_operation ? m_index < other.m_index : std::less()(m_operation, other.m_operation);
}

} // namespace opCollection
