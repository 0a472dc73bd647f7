#pragma once

#include <post/kinematics/RotarySolutions.h>
#include <post/moves/vxExtendedPostedMove.h>
#include <post/moves/vxHelixFitInfo.h>

#include <misc/core/vxAutoPointer.h>

#include <cstddef>
#include <cstdint>
#include <span>

namespace post
{

/// Where the axes of a machine go in one step, and the move of the toolpath that this was made from.
///
/// A toolpath becomes millions of them, and they are copied a lot. So what few moves have lies in records that copies
/// share, and that nobody changes: a move gets a new one instead.
class ROVAN_API vxPostedMove
{
public:
    using Point = cadcam::vxTPoint3d<double>;

    enum Type : std::uint32_t
    {
        Approach,
        EntryMacro,
        ConnectionOutsideClearanceArea,
        ConnectionInClearanceArea,
        ExitMacro,
        Retract,
        Contour, ///< cutting
        RewindRetract,
        Rewind,
        RewindApproach,
        Dwell,
        ToolChange,
        EndMarker
    };

    /// What moves of all kinds are made from.
    struct Basics
    {
        Point point = {}; ///< the values of the linear axes
        Point toolpathPoint = {};
        Point toolOrientation{0, 0, 1}; ///< from the tip of the tool to the spindle, of length 1
        double feedRate = 0;            ///< 0 when it isn't known yet
        bool isRapid = false;
        Type type = Approach;
    };

    virtual ~vxPostedMove();

    [[nodiscard]] virtual misc::vxAutoPointer<vxPostedMove> Clone() const = 0;

    /// Of the rotary axes, in degrees: one for each that machines for such a move have.
    [[nodiscard]] virtual std::span<const double> GetAngles() const noexcept = 0;
    [[nodiscard]] virtual std::span<double> GetAngles() noexcept = 0;

    /// Whether one of the angles could as well be another.
    [[nodiscard]] AngleState GetAngleState() const noexcept { return m_angleState; }
    void SetAngleState(AngleState state) noexcept { m_angleState = state; }

    [[nodiscard]] Type GetMoveType() const noexcept { return m_basics.type; }
    void SetMoveType(Type type) noexcept { m_basics.type = type; }

    /// The values of the linear axes.
    [[nodiscard]] const Point& GetPoint() const noexcept { return m_basics.point; }
    void SetPoint(const Point& point) noexcept { m_basics.point = point; }

    [[nodiscard]] const Point& GetToolpathPoint() const noexcept { return m_basics.toolpathPoint; }
    void SetToolpathPoint(const Point& point) noexcept { m_basics.toolpathPoint = point; }

    /// From the tip of the tool to the spindle, in the frame of the part.
    [[nodiscard]] const Point& GetToolOrientation() const noexcept { return m_basics.toolOrientation; }
    void SetToolOrientation(const Point& direction) noexcept { m_basics.toolOrientation = direction; }

    /// 0 when it isn't known yet.
    [[nodiscard]] double GetFeedRate() const noexcept { return m_basics.feedRate; }
    void SetFeedRate(double feedRate) noexcept { m_basics.feedRate = feedRate; }

    /// The time is in seconds.
    [[nodiscard]] double GetTime() const noexcept { return m_time; }
    void SetTime(double time) noexcept { m_time = time; }

    [[nodiscard]] bool IsRapid() const noexcept { return m_basics.isRapid; }
    void SetRapid(bool isRapid) noexcept { m_basics.isRapid = isRapid; }

    /// The attribute of the section of the toolpath.
    [[nodiscard]] bool GetFlag1() const noexcept { return m_flag1; }
    void SetFlag1(bool flag) noexcept { m_flag1 = flag; }

    /// Whether rotary axes turn the short way round to get here, wherever their angles lie: these have been given out
    /// in one turn, and the axis goes on into the next one.
    [[nodiscard]] bool TurnsShortWay() const noexcept { return m_turnsShortWay; }
    void SetTurnsShortWay(bool turnsShortWay) noexcept { m_turnsShortWay = turnsShortWay; }

    [[nodiscard]] bool IsExtendedDataMissing() const noexcept { return m_extendedData.IsNull(); }
    /// @throws vxPostException NoExtendedData when it is missing
    [[nodiscard]] const vxExtendedPostedMove& GetExtendedData() const;
    void SetExtendedData(const vxExtendedPostedMove& data);
    void RemoveExtendedData() noexcept { m_extendedData = nullptr; }

    /// Empty for a move that is no piece of an arc.
    [[nodiscard]] const misc::vxAutoPointer<const vxHelixFitInfo>& GetHelixFitInfo() const noexcept
    {
        return m_helixFitInfo;
    }
    void SetHelixFitInfo(const misc::vxAutoPointer<const vxHelixFitInfo>& info) noexcept { m_helixFitInfo = info; }

    /// The direction in which a saw cuts, in the frame of the part.
    [[nodiscard]] bool HasSawOrientation() const noexcept { return !m_sawOrientation.IsNull(); }
    /// @throws vxPostException InvalidSawOrientation when there is none
    [[nodiscard]] const Point& GetSawOrientation() const;
    void SetSawOrientation(const Point& direction);

    /// Whether both are of one kind and equal but for 1e-12 in each number.
    friend bool operator==(const vxPostedMove& left, const vxPostedMove& right) { return left.IsEqualTo(right); }

protected:
    vxPostedMove() = default;
    explicit vxPostedMove(const Basics& basics) noexcept : m_basics(basics) {}
    vxPostedMove(const vxPostedMove&) = default;
    vxPostedMove& operator=(const vxPostedMove&) = default;

private:
    [[nodiscard]] bool IsEqualTo(const vxPostedMove& other) const;

    Basics m_basics;
    AngleState m_angleState = AngleState::Determined;
    bool m_flag1 = false;
    bool m_turnsShortWay = false;
    double m_time = 0;
    misc::vxAutoPointer<const vxExtendedPostedMove> m_extendedData;
    misc::vxAutoPointer<const vxHelixFitInfo> m_helixFitInfo;
    misc::vxAutoPointer<const Point> m_sawOrientation;
};

} // namespace post
