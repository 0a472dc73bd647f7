#pragma once

#include <cadcam/posted/AxisValues.h>
#include <cadcam/posted/vxEnrichedPostedMoveN.h>
#include <cadcam/posted/vxExtendedMoveAttribute.h>

#include <misc/core/vxstring.h>

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>

namespace opCollection
{

/// The one empty text that stands for every missing one.
[[nodiscard]] ROVAN_API const misc::vxstring& GetEmptyString() noexcept;

/// Where the machine goes in one step of a programme, as the host has posted it.
///
///     opCollection::vxRovanComplexMoveData move(5);
///     move.SetAxisValue(0, 120.5F); // of the first axis that the operation names
///     move.SetFeedRate(800);
///     toolpath->push_back(move);
///
/// A programme may have ten million of these. So a move takes 48 bytes, and more only with a comment, an id or
/// attributes, or with more than AxisValues::InlineCount axes.
class ROVAN_API vxRovanComplexMoveData
{
public:
    using Types = vxEnrichedPostedMoveN::Types;

    vxRovanComplexMoveData() noexcept = default;

    /// All values are 0.
    /// @throws vxcadcamException 2156 above 65,535
    explicit vxRovanComplexMoveData(std::size_t axisCount) { SetAxisCount(axisCount); }

    vxRovanComplexMoveData(const vxRovanComplexMoveData& other);
    vxRovanComplexMoveData(vxRovanComplexMoveData&&) noexcept = default;
    vxRovanComplexMoveData& operator=(const vxRovanComplexMoveData& other);
    vxRovanComplexMoveData& operator=(vxRovanComplexMoveData&&) noexcept = default;
    ~vxRovanComplexMoveData() = default;

    [[nodiscard]] std::uint16_t GetAxisCount() const noexcept { return m_axisValues.GetCount(); }

    /// Also sets all values to 0; but a count of 0 changes nothing.
    /// @throws vxcadcamException 2156 above 65,535
    void SetAxisCount(std::size_t count);

    /// In degrees for a rotary axis, else in the unit of the programme.
    /// @throws vxcadcamException 2052 unless the index is below the count; so does SetAxisValue
    [[nodiscard]] float GetAxisValue(std::size_t index) const
    {
        CheckIndex(index);
        return m_axisValues.GetData()[index];
    }
    void SetAxisValue(std::size_t index, float value)
    {
        CheckIndex(index);
        m_axisValues.GetData()[index] = value;
    }
    [[nodiscard]] std::span<const float> GetAxisValues() const noexcept { return m_axisValues; }

    [[nodiscard]] bool IsRapid() const noexcept { return m_isRapid; }
    void SetRapid(bool isRapid) noexcept { m_isRapid = isRapid; }

    /// A phantom move may take no time.
    [[nodiscard]] bool IsPhantom() const noexcept { return m_isPhantom; }
    void SetPhantom(bool isPhantom) noexcept { m_isPhantom = isPhantom; }

    /// A sub-move belongs to the next move that is none; users see both as one.
    [[nodiscard]] bool IsSubMove() const noexcept { return m_isSubMove; }
    void SetSubMove(bool isSubMove) noexcept { m_isSubMove = isSubMove; }

    [[nodiscard]] Types GetMoveType() const noexcept
    {
        return m_type == RareType && m_extras ? m_extras->type : static_cast<Types>(m_type);
    }
    /// Also keeps numbers that are none of the types: files may hold them.
    void SetMoveType(Types type);

    [[nodiscard]] float GetFeedRate() const noexcept { return m_feedRate; }
    void SetFeedRate(float feedRate) noexcept { m_feedRate = feedRate; }
    [[nodiscard]] float GetSpindleSpeed() const noexcept { return m_spindleSpeed; }
    void SetSpindleSpeed(float speed) noexcept { m_spindleSpeed = speed; }

    /// What the move takes, in seconds.
    [[nodiscard]] float GetTime() const noexcept { return m_time; }
    void SetTime(float time) noexcept { m_time = time; }

    [[nodiscard]] const misc::vxstring& GetComment() const noexcept
    {
        return m_extras ? m_extras->comment : GetEmptyString();
    }
    void SetComment(const misc::vxstring& comment);
    [[nodiscard]] const misc::vxstring& GetMoveId() const noexcept
    {
        return m_extras ? m_extras->moveId : GetEmptyString();
    }
    void SetMoveId(const misc::vxstring& moveId);

    [[nodiscard]] const MoveAttributes& GetExtendedAttributes() const noexcept
    {
        return m_extras ? m_extras->attributes : GetNoAttributes();
    }
    /// The move shares the attributes and has a list of its own.
    void SetAttributes(const MoveAttributes& attributes);
    void AddAttribute(const misc::vxAutoPointer<vxExtendedMoveAttribute>& attribute);

    /// Axis values may differ by up to 1e-6, all else must be the same.
    bool operator==(const vxRovanComplexMoveData& other) const;

private:
    /// What few moves have.
    struct Extras
    {
        misc::vxstring comment;
        misc::vxstring moveId;
        MoveAttributes attributes;
        Types type = vxEnrichedPostedMoveN::TYPE_UNDEFINED; ///< when the move says RareType
    };

    static constexpr int TypeBits = 13;
    static constexpr std::uint16_t RareType = (1 << TypeBits) - 1; ///< and above, or negative

    [[nodiscard]] static const MoveAttributes& GetNoAttributes() noexcept;
    [[noreturn]] static void ThrowIndexOutOfBounds();

    void CheckIndex(std::size_t index) const
    {
        if (index >= m_axisValues.GetCount())
            ThrowIndexOutOfBounds();
    }

    Extras& MakeExtras();

    std::unique_ptr<Extras> m_extras;
    [[no_unique_address]] cadcam::AxisValues m_axisValues; ///< what follows lies in the bytes that it leaves free
    std::uint16_t m_type : TypeBits = 0;
    std::uint16_t m_isRapid : 1 = false;
    std::uint16_t m_isPhantom : 1 = false;
    std::uint16_t m_isSubMove : 1 = false;
    float m_feedRate = 0;
    float m_spindleSpeed = 0;
    float m_time = 0;
};

} // namespace opCollection

/// The name by which the toolpaths of hosts know it.
using vxEnrichedPostedMove = opCollection::vxRovanComplexMoveData;
