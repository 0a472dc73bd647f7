/*
 * Looks up the message for a draw mode and puts the names of the rotary axes into it where the
 * mode needs them. An empty result tells the caller that the machine lacks such an axis.
 */
#include <rovan/toolpath/captions.h>

#include <rovan/messages/vxRovanResource.h>
#include <rovan/toolpath/settings/drawmodes.h>

#include <misc/messages/FillInserts.h>

namespace tpgraphic
{

misc::vxstring GetCaption(vxToolpathColorScheme::ToolpathDrawModes mode, std::span<const misc::vxstring, 2> rotaryAxes)
{
    const auto& [first, second] = std::pair(rotaryAxes[0], rotaryAxes[1]);
    const DrawMode& about = GetDrawMode(mode);
    const misc::vxstring text = rovan::Messages::GetMsg(u"Toolpath", about.caption);
    const auto insert = [&](const misc::vxstring& axes)
    { return axes.empty() ? misc::vxstring() : misc::FillInserts(text, {axes}); };
    switch (about.axes)
    {
    case RotaryAxes::First:
        return insert(first);
    case RotaryAxes::Second:
        return insert(second);
    // Axes named A and C are inserted as "A + C"; if either is missing, there is no caption, even
    // for the pole.
    case RotaryAxes::Both:
        if (first.empty() || second.empty())
            return {};
        // That one doesn't name the axes.
        return mode == vxToolpathColorScheme::AxisPole ? text : insert(first + u" + " + second);
    default:
        return text;
    }
}

} // namespace tpgraphic
