#pragma once

#include <platform/InputSource.h>

#include <array>
#include <functional>
#include <memory>

namespace platform
{

/// What somebody does with a 3D mouse: a cap that he pushes and turns, with buttons around it.
struct SpaceMouseEvent
{
    enum class Kind
    {
        Motion, ///< again and again while the cap is away from its middle
        Rest,   ///< it is back there
        Press,
        Release
    };
    /// To the right, up and away from the user; or about these axes, clockwise for who looks along them.
    using Steps = std::array<std::int32_t, 3>;

    bool operator==(const SpaceMouseEvent&) const = default;

    Kind kind = Kind::Rest;
    Steps push{}; ///< some hundred when the cap is pushed as far as it goes, as the turn
    Steps turn{};
    int button = 0; ///< counted from 1
};

/// The 3D mouse of this computer. spacenavd, a service that Debian has, knows the devices and tells of them at the
/// socket that SPNAV_SOCKET names, or else at its usual one.
///
/// It tells every program, also those that the user doesn't work with: whoever listens looks for the focus first.
class SpaceMouse final : private InputSource
{
public:
    using Handler = std::function<void(const SpaceMouseEvent&)>;

    /// Belongs to the calling thread, whose HandleMessages (platform/messages.h) calls the handler.
    /// @param handler may destroy the mouse
    /// @returns null when there is no such service
    [[nodiscard]] static std::unique_ptr<SpaceMouse> Open(Handler handler);

    ~SpaceMouse() override;

private:
    class State;

    explicit SpaceMouse(std::shared_ptr<State> state);

    [[nodiscard]] bool HasInput(std::uint32_t kinds) override;
    void HandleInput() override;

    const std::shared_ptr<State> m_state;
};

} // namespace platform
