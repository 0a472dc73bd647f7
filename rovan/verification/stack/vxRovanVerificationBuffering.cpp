#include <rovan/verification/stack/vxRovanVerificationBuffering.h>

#include <cadcam/curves/measuring/vxMinSquaredDistance.h>

#include <cmath>

namespace
{

using Point = cadcam::vxTPoint3d<float>;
using PolyLine = cadcam::vx3dPolyLine<float>;

constexpr double TagRounding = 1e-6;

/// The end of move n has the tag n.
double GetMove(double tag)
{
    return std::ceil(tag - TagRounding);
}

bool IsEndOfMove(double tag)
{
    return std::abs(tag - std::round(tag)) <= TagRounding;
}

Point GetPlace(const vxRigidFrame& pose)
{
    return {pose.x, pose.y, pose.z};
}

bool AreTurnedAlike(const vxRigidFrame& a, const vxRigidFrame& b)
{
    return a.qw == b.qw && a.qx == b.qx && a.qy == b.qy && a.qz == b.qz;
}

} // namespace

template <class T, class Argument>
void vxRovanVerificationBuffering::Set(std::optional<T> Settings::* setting, const T& value,
                                       void (vxRovanVerifier::*set)(Argument))
{
    if (m_settings.*setting == value)
        return;
    PassOnRun();
    m_settings.allowCuts = false;
    (m_settings.*setting).reset();
    (GetVerifier().*set)(value);
    m_settings.*setting = value;
}

void vxRovanVerificationBuffering::SetCurrentTool(std::uint64_t index)
{
    Set(&Settings::tool, index, &vxRovanVerifier::SetCurrentTool);
}

void vxRovanVerificationBuffering::SetRapidMode(bool isRapid)
{
    Set(&Settings::isRapid, isRapid, &vxRovanVerifier::SetRapidMode);
}

void vxRovanVerificationBuffering::SetFeed(float feed)
{
    Set(&Settings::feed, feed, &vxRovanVerifier::SetFeed);
}

void vxRovanVerificationBuffering::SetSpindleSpeed(float speed)
{
    Set(&Settings::spindleSpeed, speed, &vxRovanVerifier::SetSpindleSpeed);
}

void vxRovanVerificationBuffering::SetMoveComment(const misc::vxstring& comment)
{
    Set(&Settings::comment, comment, &vxRovanVerifier::SetMoveComment);
}

void vxRovanVerificationBuffering::Cut(const vxRigidFrame& from, const vxRigidFrame& to)
{
    if (Join(from, to))
        return;
    PassOnRun();
    if (m_settings.allowCuts && !IsEndOfMove(m_tag))
    {
        m_run = {from, to, m_tag, PolyLine({GetPlace(from), GetPlace(to)})};
        return;
    }
    GetVerifier().SetCutTag(m_tag);
    GetVerifier().Cut(from, to);
    m_settings.allowCuts = true;
}

/// Makes the held cut longer when this one goes on in its direction.
bool vxRovanVerificationBuffering::Join(const vxRigidFrame& from, const vxRigidFrame& to)
{
    if (!m_run || GetMove(m_run->tag) != GetMove(m_tag) || !AreFramesEqual(m_run->to, from) ||
        !AreTurnedAlike(m_run->from, from) || !AreTurnedAlike(m_run->from, to))
        return false;
    const PolyLine line({GetPlace(m_run->from), GetPlace(to)});
    if (!cadcam::AreVerticesNearPolyLine(m_run->places, line, GetVerifier().GetTolerance()))
        return false;
    m_run->places.GetPoints().push_back(GetPlace(to));
    m_run->to = to;
    m_run->tag = m_tag;
    return true;
}

void vxRovanVerificationBuffering::PassOnRun()
{
    if (!m_run)
        return;
    const Run run = *std::exchange(m_run, {}); // gone even when it's refused, or it would stand in the way for ever
    GetVerifier().SetCutTag(run.tag);
    GetVerifier().Cut(run.from, run.to);
}

void vxRovanVerificationBuffering::BeforePassingOn()
{
    m_settings = {};
    PassOnRun();
    GetVerifier().SetCutTag(m_tag);
}

/// Asked after each move, and changes no settings.
bool vxRovanVerificationBuffering::CanCutsWait()
{
    PassOnRun();
    return GetVerifier().CanCutsWait();
}

bool vxRovanVerificationBuffering::ExecuteCutsAside()
{
    PassOnRun();
    return GetVerifier().ExecuteCutsAside();
}

vxRovanVerifier::Preparation vxRovanVerificationBuffering::PreparePicture()
{
    PassOnRun();
    return GetVerifier().PreparePicture();
}

void vxRovanVerificationBuffering::BeginPieces()
{
    PassOnRun();
    GetVerifier().BeginPieces();
}

bool vxRovanVerificationBuffering::EndPieces(bool areKept)
{
    PassOnRun();
    return GetVerifier().EndPieces(areKept);
}

void vxRovanVerificationBuffering::StopCutting()
{
    m_run.reset();
    vxKervaDecorator::StopCutting();
}

void vxRovanVerificationBuffering::ResetCutState(std::int32_t value)
{
    m_run.reset();
    vxKervaDecorator::ResetCutState(value);
    m_tag = 0;
}
