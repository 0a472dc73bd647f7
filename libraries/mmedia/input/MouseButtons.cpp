/*
 * Keeps for each button whether it is down and whether that came from a double click, and derives
 * the binding key from these flags. Press and DoubleClick set them, Release clears them, and
 * GetDragged reads them between the two. An empty key tells the caller to ignore the event.
 */
#include <mmedia/input/MouseButtons.h>

#include <misc/input/keynames.h>

#include <algorithm>

namespace mmedia
{

using enum platform::MouseButton;

MouseButtons::Key MouseButtons::GetKey(Button button) const
{
    if (button == Middle)
        return misc::GetVKeyByName(u"mMouse");
    if (Get(Left).isDown && Get(Right).isDown)
        return misc::GetVKeyByName(u"lrMouse");
    return misc::GetVKeyByName(button == Left ? u"lMouse" : u"rMouse");
}

MouseButtons::Key MouseButtons::Press(Button button)
{
    // The middle button and the other two shut each other out, whereas left and right may be held
    // together.
    const bool isOtherDown = button == Middle ? Get(Left).isDown || Get(Right).isDown : Get(Middle).isDown;
    if (button == None || isOtherDown)
        return {};
    Get(button).isDown = true;
    return GetKey(button);
}

MouseButtons::Key MouseButtons::DoubleClick(Button button)
{
    if (button == None || (button == Left && (Get(Middle).isDown || Get(Right).isDown)))
        return {};
    // A middle double click isn't remembered as one, so a drag after it gives "mMouse".
    Get(button) = {.isDown = true, .isDouble = button != Middle};
    return misc::GetVKeyByName(button == Left ? u"dlMouse" : button == Right ? u"drMouse" : u"dmMouse");
}

/// What comes up is a button like any other, also after a double click.
MouseButtons::Key MouseButtons::Release(Button button)
{
    if (!Get(button).isDown)
        return {};
    // The key is taken before the state is cleared. With left and right held, the first to come up
    // gives "lrMouse" and the second its own name.
    const Key key = GetKey(button);
    Get(button) = {};
    return key;
}

MouseButtons::Key MouseButtons::GetDragged() const
{
    if (Get(Right).isDouble)
        return misc::GetVKeyByName(u"drMouse");
    if (Get(Left).isDouble)
        return misc::GetVKeyByName(u"dlMouse");
    for (const Button button : {Left, Right, Middle})
        if (Get(button).isDown)
            return GetKey(button);
    return {};
}

bool MouseButtons::IsAnyDown() const noexcept
{
    return std::ranges::any_of(m_states, &State::isDown);
}

} // namespace mmedia
