/*
 * Plays short scripts of mouse events on a fresh MouseButtons each and compares the key names it
 * returns, one for each event. The scripts cover buttons that combine, double clicks that last
 * through a drag, and releases without a press.
 */
#include <mmedia/input/MouseButtons.h>

#include <misc/input/keynames.h>

#include <gtest/gtest.h>

#include <string>

using mmedia::MouseButtons;
using platform::MouseButton;

/// "L" for a press of the left button, "l" for its release, "2" before it for a double click, "." for a move.
TEST(MouseButtons, NamesWhatIsHeld)
{
    const struct
    {
        std::string events;
        // A "-" stands for an invalid key. A release names what was held until then: in "L R . l .
        // r" the l still gives lrMouse, and only the move after it gives rMouse.
        std::string names;
    } cases[] = {
        {"L.l.", "lMouse lMouse lMouse - "},
        {"L R . l . r", "lMouse lrMouse lrMouse lrMouse rMouse rMouse "},
        {"2L . l .", "dlMouse dlMouse lMouse - "},
        {"2R . r", "drMouse drMouse rMouse "},
        {"2M . m", "dmMouse mMouse mMouse "},
        {"2L R r . l", "dlMouse lrMouse lrMouse dlMouse lMouse "},
        {"L 2R l . r", "lMouse drMouse lrMouse drMouse rMouse "},
        {"M L l . R r m", "mMouse - - mMouse - - mMouse "},
        {"L M m . l", "lMouse - - lMouse lMouse "},
        {"R 2L l r", "rMouse - - rMouse "},
        {"l r m .", "- - - - "},
    };
    for (const auto& [events, names] : cases)
    {
        MouseButtons buttons;
        std::string found;
        bool isDouble = false;
        for (const char event : events)
        {
            if (event == ' ' || event == '2')
            {
                isDouble = event == '2';
                continue;
            }
            const char letter = static_cast<char>(std::tolower(event));
            const MouseButton button = letter == 'l'   ? MouseButton::Left
                                       : letter == 'r' ? MouseButton::Right
                                                       : MouseButton::Middle;
            // The move has to be tested first: tolower leaves '.' as it is, so it would otherwise
            // pass for a release, and of the middle button at that.
            const misc::vxVKey key = event == '.'      ? buttons.GetDragged()
                                     : event == letter ? buttons.Release(button)
                                     : isDouble        ? buttons.DoubleClick(button)
                                                       : buttons.Press(button);
            found += (key.IsValid() ? misc::GetVKeyName(key).ToAscii() : "-") + " ";
            isDouble = false;
        }
        EXPECT_EQ(found, names) << events;
    }
}
