#pragma once

#include <misc/core/vxAutoPointer.h>
#include <misc/core/vxstring.h>

#include <cstdint>
#include <utility>
#include <vector>

namespace misc
{

/// The base of all errors: a text, a code (0 where an error has no number) and what it wraps.
///
/// It is no std::exception. A host catches both: what the standard library raises passes through as it is.
class ROVAN_API vxException
{
public:
    using HistoryEntry = std::pair<std::uint32_t, vxstring>;

    /// The previous exception, if any, becomes the newest entry of the history.
    vxException(std::uint32_t errorCode, vxstring message, const vxException* previous = nullptr);
    vxException(const vxException&) = default;
    vxException(vxException&&) = default;
    vxException& operator=(const vxException&) = default;
    vxException& operator=(vxException&&) = default;
    virtual ~vxException();

    /// Raises a copy of this exception as its own class, which the caller need not know.
    [[noreturn]] virtual void Throw() const;

    /// A copy of its own class, to be raised later.
    [[nodiscard]] virtual vxAutoPointer<vxException> GetCopy() const;

    [[nodiscard]] const vxstring& GetMessage() const noexcept { return m_message; }
    void SetMessage(vxstring message) { m_message = std::move(message); }
    [[nodiscard]] std::uint32_t GetErrorCode() const noexcept { return m_errorCode; }
    void SetErrorCode(std::uint32_t errorCode) noexcept { m_errorCode = errorCode; }

    /// Codes and messages of the wrapped exceptions, newest first.
    [[nodiscard]] const std::vector<HistoryEntry>& GetHistory() const noexcept { return m_history; }

    /// Puts the entries before those that are there, in their order.
    void AddToHistory(const std::vector<HistoryEntry>& entries);

    /// The message and, on a line each and indented more and more, those of the history.
    [[nodiscard]] vxstring GetMessageWithHistory() const;

private:
    vxstring m_message;
    std::uint32_t m_errorCode;
    std::vector<HistoryEntry> m_history;
};

/// Gives an exception class its own Throw and GetCopy: `class vxRangeError : public vxRaisable<vxRangeError>`.
template <class Self, class Base = vxException>
class ROVAN_API vxRaisable : public Base
{
public:
    using Base::Base;

    [[noreturn]] void Throw() const override { throw static_cast<const Self&>(*this); }
    [[nodiscard]] vxAutoPointer<vxException> GetCopy() const override
    {
        return MakeAutoPointer<Self>(static_cast<const Self&>(*this));
    }
};

} // namespace misc
