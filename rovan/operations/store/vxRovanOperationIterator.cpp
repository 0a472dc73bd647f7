/*
 * Steps through the list by index alone and looks an operation up only when it is read. An index
 * that has left the list therefore shows up on reading, not while stepping. The handle behind
 * operator-> lives inside the iterator and is written anew by each call.
 */
#include <rovan/operations/store/vxRovanOperationIterator.h>

#include <rovan/operations/store/vxRovanOperationListImpl.h>

namespace opCollection
{

vxRovanOperationIterator::vxRovanOperationIterator(const vxRovanOperationListImpl& operations,
                                                   std::size_t index) noexcept
    : m_operations(&operations), m_index(index), m_programme(operations.GetProgramme())
{
}

void vxRovanOperationIterator::CheckPosition() const
{
    if (m_operations == nullptr)
        misc::ThrowNullAccess();
}

const vxRovanCoreOperation& vxRovanOperationIterator::GetRecord() const
{
    // Has to come first: the list unloads its programme when it is destroyed, so m_operations may
    // be followed only after this check.
    CheckLoaded(m_programme);
    const vxRovanCoreOperation* const operation = m_operations->GetOperationAt(m_index);
    if (operation == nullptr)
        misc::ThrowNullAccess();
    return *operation;
}

vxRovanOperation* vxRovanOperationIterator::operator->() const
{
    m_operation = vxRovanOperation(GetRecord(), m_programme);
    return &m_operation;
}

vxRovanOperationIterator vxRovanOperationIterator::operator++()
{
    CheckPosition();
    ++m_index;
    return *this;
}

vxRovanOperationIterator vxRovanOperationIterator::operator++(int)
{
    const vxRovanOperationIterator before = *this;
    ++*this;
    return before;
}

vxRovanOperationIterator vxRovanOperationIterator::operator--()
{
    CheckPosition();
    // From index 0 this wraps to the largest std::size_t, for which GetOperationAt returns null;
    // one step forward leads back to 0.
    --m_index;
    return *this;
}

vxRovanOperationIterator vxRovanOperationIterator::operator--(int)
{
    const vxRovanOperationIterator before = *this;
    --*this;
    return before;
}

} // namespace opCollection
