/*
 * Turns the number of a change made to an old tool or machine into the sentence that a user reads
 * about it.
 */
#include <cadcam/streams/LostData.h>

namespace cadcam
{

misc::vxstring GetText(LostData lost)
{
    switch (lost)
    {
    case LostData::TaperMillWidened:
        return u"A taper mill was narrower than its corner. It got the corner's diameter.";
    case LostData::RotaryAxesExchanged:
        return u"The second rotary axis of a machine lay along its spindle. It was exchanged with the first.";
    case LostData::SecondRotaryAxisTurned:
        return u"Both rotary axes of a machine lay along its spindle. The second one was turned.";
    case LostData::LolMillShoulderWidened:
        return u"A lollipop mill had a shoulder narrower than its neck. The shoulder got the neck's diameter.";
    case LostData::LolMillFlutesLengthened:
        return u"A lollipop mill had flutes shorter than its ball's radius. They got this length.";
    case LostData::LolMillNeckWidened:
        return u"A lollipop mill had a neck without a diameter. It got the shoulder's.";
    }
    // Reached only by a number that the enum doesn't name. The switch has no default label, so
    // compilers can warn when a new enumerator lacks its sentence.
    return u"A tool was changed.";
}

} // namespace cadcam
