/*
 * Builds errors that carry a flat history of what they wrap. Codes and texts are copied from the
 * previous exception, which may be gone afterwards.
 */
#include <misc/core/vxException.h>

namespace misc
{

// Defined here because vxException.h includes the pointer's header, which therefore can't include
// the exception.
void ThrowNullAccess()
{
    throw vxException(0, u"Accessing VX_NULL pointer");
}

vxException::vxException(std::uint32_t errorCode, vxstring message, const vxException* previous)
    : m_message(std::move(message)), m_errorCode(errorCode)
{
    if (previous == nullptr)
        return;
    m_history.reserve(previous->m_history.size() + 1);
    // Newest first: wrapping B, which wraps C, gives B, C.
    m_history.emplace_back(previous->m_errorCode, previous->m_message);
    m_history.insert(m_history.end(), previous->m_history.begin(), previous->m_history.end());
}

vxException::~vxException() = default;

void vxException::Throw() const
{
    throw vxException(*this);
}

vxAutoPointer<vxException> vxException::GetCopy() const
{
    return MakeAutoPointer<vxException>(*this);
}

void vxException::AddToHistory(const std::vector<HistoryEntry>& entries)
{
    m_history.insert(m_history.begin(), entries.begin(), entries.end());
}

vxstring vxException::GetMessageWithHistory() const
{
    std::u16string text = m_message.ToStdWString();
    for (std::size_t depth = 0; depth < m_history.size(); ++depth)
    {
        text += u":\n";
        // The first entry is indented by one space, the second by two.
        text.append(depth + 1, u' ');
        text += m_history[depth].second;
    }
    return text;
}

} // namespace misc
