#pragma once

#include <cstdint>

namespace platform
{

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
/// Belongs to the thread that makes it, whose HandleMessages then serves it.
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

    virtual void HandleInput() = 0;

private:
    int m_descriptor;
};

} // namespace platform
