#include <mmedia/input/MouseButtons.h>

#include <misc/input/keynames.h>

#include <utility>

namespace mmedia
{

MouseButtons::Key MouseButtons::Press(Button button)
{
    if (button == Button::Middle ? m_isLeftDown || m_isRightDown : m_isMiddleDown)
        return {};
    switch (button)
    {
    case Button::Left:
        m_isLeftDown = true;
        break;
    case Button::Right:
        m_isRightDown = true;
        break;
    case Button::Middle:
        m_isMiddleDown = true;
        break;
    case Button::None:
        return {};
    }
    return GetDragged();
}

MouseButtons::Key MouseButtons::DoubleClick(Button button)
{
    if (button == Button::Left && (m_isMiddleDown || m_isRightDown))
        return {};
    Press(button);
    if (button == Button::Middle)
        return misc::GetVKeyByName(u"dmMouse");
    m_doubleClicked = button;
    return GetDragged();
}

MouseButtons::Key MouseButtons::Release(Button button)
{
    if (m_doubleClicked == button)
        m_doubleClicked = Button::None; // what comes up is a button like any other
    const Key key = GetDragged();
    bool* const isDown = button == Button::Left     ? &m_isLeftDown
                         : button == Button::Right  ? &m_isRightDown
                         : button == Button::Middle ? &m_isMiddleDown
                                                    : nullptr;
    return isDown != nullptr && std::exchange(*isDown, false) ? key : Key();
}

MouseButtons::Key MouseButtons::GetDragged() const
{
    const char16_t* const name = m_doubleClicked == Button::Right  ? u"drMouse"
                                 : m_doubleClicked == Button::Left ? u"dlMouse"
                                 : m_isLeftDown && m_isRightDown   ? u"lrMouse"
                                 : m_isLeftDown                    ? u"lMouse"
                                 : m_isRightDown                   ? u"rMouse"
                                 : m_isMiddleDown                  ? u"mMouse"
                                                                   : u"";
    return misc::GetVKeyByName(name);
}

} // namespace mmedia
