#pragma once

#include <platform/export.h>

#include <array>
#include <cstdint>

namespace mmedia
{

/// What the user does in a view with mouse and 3D mouse. Whoever hears the window writes it, the commands read it.
class ROVAN_API vxScreenUserInputEvent
{
public:
    /// Pixels from the upper left corner of the window.
    struct Position
    {
        std::int32_t x = 0;
        std::int32_t y = 0;

        bool operator==(const Position&) const = default;
    };

    enum class ButtonState : std::uint32_t
    {
        Pressed,
        Released ///< also after a double click
    };

    /// In the steps of the device, along or about x, y and z.
    using SpaceMouseSteps = std::array<std::int32_t, 3>;

    /// @param target identifies the window
    explicit vxScreenUserInputEvent(std::uint64_t target) noexcept : m_target(target) {}

    [[nodiscard]] std::uint64_t GetTarget() const noexcept { return m_target; }

    /// Whether the pointer is being dragged. False while a press or a release is told.
    void SetHandled(bool isHandled) noexcept { m_isHandled = isHandled; }
    [[nodiscard]] bool IsHandled() const noexcept { return m_isHandled; }

    /// Where the button went down.
    void SetStartPosition(const Position& position) noexcept { m_start = position; }
    [[nodiscard]] const Position& GetStartPosition() const noexcept { return m_start; }

    /// Up to where a command has already followed the pointer.
    void SetLastPosition(const Position& position) noexcept { m_last = position; }
    [[nodiscard]] const Position& GetLastPosition() const noexcept { return m_last; }

    void SetCurrentPosition(const Position& position) noexcept { m_current = position; }
    [[nodiscard]] const Position& GetCurrentPosition() const noexcept { return m_current; }

    /// The way of the wheel in notches.
    void SetWheelDelta(std::int32_t delta) noexcept { m_wheelDelta = delta; }
    [[nodiscard]] std::int32_t GetWheelDelta() const noexcept { return m_wheelDelta; }

    void SetButtonState(ButtonState state, const Position& position) noexcept
    {
        m_buttonState = state;
        m_buttonPosition = position;
    }
    [[nodiscard]] ButtonState GetButtonState() const noexcept { return m_buttonState; }
    /// Where the button was when it got into its state.
    [[nodiscard]] const Position& GetButtonPosition() const noexcept { return m_buttonPosition; }

    void Set3dMouseTranslation(const SpaceMouseSteps& steps) noexcept { m_translation = steps; }
    [[nodiscard]] const SpaceMouseSteps& Get3dMouseTranslation() const noexcept { return m_translation; }
    void Set3dMouseRotation(const SpaceMouseSteps& steps) noexcept { m_rotation = steps; }
    [[nodiscard]] const SpaceMouseSteps& Get3dMouseRotation() const noexcept { return m_rotation; }

    /// The number of the button that was pressed last.
    void Set3dMouseButton(std::int32_t button) noexcept { m_button = button; }
    [[nodiscard]] std::int32_t Get3dMouseButton() const noexcept { return m_button; }

private:
    std::uint64_t m_target;
    bool m_isHandled = false;
    Position m_start;
    Position m_last;
    Position m_current;
    std::int32_t m_wheelDelta = 0;
    ButtonState m_buttonState = ButtonState::Released;
    Position m_buttonPosition;
    SpaceMouseSteps m_translation{};
    SpaceMouseSteps m_rotation{};
    std::int32_t m_button = 0;
};

} // namespace mmedia
