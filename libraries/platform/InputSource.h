#pragma once

#include <cstdint>
#include <memory>

namespace platform
{

class MessageQueue;

enum InputKind : std::uint32_t
{
    InputKeysAndButtons = 1,
    InputMouseMovement = 2,
    InputPainting = 4,
    InputTimers = 8, ///< those whose messages may overlap
    InputAny = 15
};

/// Brings a thread what the user does and what has to be painted, such as a connection to the screen.
///
/// Belongs to the thread that makes it, whose HandleMessages then serves it. It may take things into its memory at any
/// time: HandleMessages, WaitForMessages and IsInputWaiting look for them. Whoever leaves some there in between, by
/// drawing say, calls the last of these for a host that watches the descriptor only.
class InputSource
{
public:
    /// @param descriptor readable when something arrives. The derived class may close it at its end.
    explicit InputSource(int descriptor);
    InputSource(const InputSource&) = delete;
    InputSource& operator=(const InputSource&) = delete;
    virtual ~InputSource();

    /// Whether something of these kinds waits. Handles nothing.
    [[nodiscard]] virtual bool HasInput(std::uint32_t kinds) = 0;

    /// Handles all that HasInput tells of.
    virtual void HandleInput() = 0;

private:
    friend class MessageQueue;

    const std::shared_ptr<MessageQueue> m_queue;
    const int m_descriptor;
};

/// For a connection that has ended, and so is readable for ever: in its place comes something that never is.
void Silence(int descriptor) noexcept;

/// False where nothing can bring any, as without a window: then nobody has to look for it.
[[nodiscard]] bool MayInputCome();

/// Whether another message has come for this thread while it handles one: posted or sent, no timer or input. Takes no
/// lock, so it may be asked millions of times.
[[nodiscard]] bool AreMessagesWaiting();

/// Whether the user, or a window to be painted, waits for this thread. Long work asks in between, to give way.
/// @param kinds of InputKind, added up
[[nodiscard]] bool IsInputWaiting(std::uint32_t kinds = InputAny);

} // namespace platform
