#include <rovan/shell/loading/arctimes.h>

#include <cadcam/posted/vxArcAttributeRetriever.h>

#include <cmath>

namespace shell
{
namespace
{

constexpr float Tolerance = 1e-6F; ///< seconds

misc::vxAutoPointer<vxArcAttribute> GetArc(const vxEnrichedPostedMove& move)
{
    if (move.GetExtendedAttributes().empty())
        return {};
    return vxArcAttributeRetriever(move.GetExtendedAttributes()).GetArcAttribute();
}

/// Calls the function with each arc whose pieces don't add up: its last piece, how many there are, and what each of
/// them lacks. The first move of a toolpath is only counted in, for it takes no time.
template <class Toolpath, class Function>
void ForEachWrongArc(Toolpath& toolpath, Function function)
{
    std::size_t count = 0;
    float time = 0;
    for (auto move = toolpath.begin(); move != toolpath.end(); ++move)
    {
        const auto arc = GetArc(*move);
        if (arc)
        {
            count += move == toolpath.begin() ? 0 : 1;
            time += move->GetTime();
            if (arc->IsSubMove())
                continue;
            const float lack = arc->GetTotalTime() - time;
            if (count > 0 && arc->GetTotalTime() != 0 && std::isfinite(lack) && std::abs(lack) > Tolerance)
                function(move, count, lack / static_cast<float>(count));
        }
        count = 0;
        time = 0;
    }
}

void CorrectArcs(cadcam::vxEnrichedPostedTP& toolpath)
{
    ForEachWrongArc(toolpath,
                    [](cadcam::vxEnrichedPostedTP::iterator piece, std::size_t count, float lack)
                    {
                        for (; count > 0; --count, --piece)
                            if (piece->GetTime() + lack > Tolerance)
                                piece->SetTime(piece->GetTime() + lack);
                    });
}

bool HasWrongArc(const cadcam::vxEnrichedPostedTP& toolpath)
{
    bool isWrong = false;
    ForEachWrongArc(toolpath, [&](const auto& /*piece*/, std::size_t /*count*/, float /*lack*/) { isWrong = true; });
    return isWrong;
}

} // namespace

vxRovanCADCAMInputOperation::Toolpath CorrectArcTimes(const vxRovanCADCAMInputOperation::Toolpath& toolpath, bool isOwn)
{
    if (!toolpath || !HasWrongArc(*toolpath))
        return toolpath;
    const auto corrected = isOwn ? toolpath : misc::MakeAutoPointer<cadcam::vxEnrichedPostedTP>(*toolpath);
    CorrectArcs(*corrected);
    return corrected;
}

} // namespace shell
