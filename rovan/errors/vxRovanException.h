#pragma once

#include <misc/core/Given.h>
#include <misc/core/vxException.h>

/// What goes wrong in the application, for the host to catch.
namespace exceptions
{

/// An error that is told in the user's language. Its code is the number of a text in the section "ErrorMessages".
class ROVAN_API vxRovanException : public misc::vxRaisable<vxRovanException>
{
public:
    /// Pieces of a message. One without a code is literal text; one with a code stands for the text of that number,
    /// and its own is for the case that there is none.
    using MessageBits = std::vector<HistoryEntry>;

    /// The text of the code replaces the message, unless there is none or the code is 0.
    vxRovanException(std::uint32_t errorCode, const misc::vxstring& message,
                     const misc::vxException* previous = nullptr);

    /// The message is all bits in a row.
    vxRovanException(std::uint32_t errorCode, const MessageBits& bits, const misc::vxException* previous = nullptr);

    vxRovanException(const vxRovanException&) = default;
    vxRovanException& operator=(const vxRovanException&) = default;
    /// Takes only the bits: whoever still holds the exception can read it.
    vxRovanException(vxRovanException&& other) : vxRaisable(std::as_const(other)), m_bits(std::move(other.m_bits)) {}
    vxRovanException& operator=(vxRovanException&& other)
    {
        vxRaisable::operator=(std::as_const(other));
        m_bits = std::move(other.m_bits);
        return *this;
    }

    [[nodiscard]] const MessageBits& GetMessageBits() const noexcept { return m_bits; }

    /// Also replaces the message; the code stays.
    void SetMessageBits(const MessageBits& bits);

protected:
    /// A code with its English text.
    [[nodiscard]] static HistoryEntry MakeBit(std::uint32_t code);

private:
    misc::Given<MessageBits> m_bits;
};

} // namespace exceptions
