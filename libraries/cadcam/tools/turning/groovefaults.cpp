/*
 * Finds the first pair of groove sizes that contradict each other, or nothing if they fit. A
 * against C is tested before the type is looked at, so an unknown type can be reported as that
 * fault instead.
 */
#include <cadcam/tools/turning/groovefaults.h>

#include <cadcam/errors/codes.h>
#include <cadcam/values/tolerances.h>

namespace cadcam
{

std::optional<GrooveFault> FindFault(const GrooveInsert& insert)
{
    const auto [type, radius, A, B, C, D, E] = insert;
    const auto faultIf = [](bool isWrong, const GrooveFault& fault)
    { return isWrong ? std::optional(fault) : std::nullopt; };

    if (C + Rounding >= A)
        return GrooveFault{codes::GrooveANotAboveC, u"A size must be greater than C size"};
    switch (type)
    {
    case 0:
    case 2:
        // B may equal D here, while types 1, 3 and 4 need a difference above Rounding: 5 and 5
        // pass for type 0 but not for type 1.
        return faultIf(B - Rounding > D, {codes::GrooveDBelowB, u"D size must be greater than B size"});
    case 1:
        return faultIf(B + Rounding >= D, {codes::GrooveDNotAboveB, u"D size must be greater than B size"});
    case 3:
    case 4:
        return faultIf(D >= B - Rounding, {codes::GrooveBNotAboveD, u"D size must be less than B size"});
    default:
        return GrooveFault{codes::UnknownGrooveType, u"Invalid groove type."};
    }
}

} // namespace cadcam
