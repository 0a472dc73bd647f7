#pragma once

#include <rovan/clif/vxCLIFCommand.h>

#include <misc/core/Kept.h>
#include <misc/core/vxstring.h>

#include <concepts>
#include <cstdint>
#include <utility>
#include <vector>

/// What all moves have. Axes are named: a move holds values of those that it moves.
class ROVAN_API vxCLIFMoveCommand : public vxCLIFCommand
{
public:
    using AxisValues = std::vector<std::pair<misc::vxstring, double>>;

    /// The number of the block in the machine's programme, or any other text that names the move.
    class ROVAN_API Id
    {
    public:
        template <std::convertible_to<misc::vxstring> Text>
        Id(const Text& text) : m_text(text)
        {
        }
        Id(int blockNumber);

        [[nodiscard]] const misc::vxstring& GetText() const noexcept { return m_text; }

    private:
        misc::vxstring m_text;
    };

    [[nodiscard]] const AxisValues& GetAxisValues() const noexcept { return m_axisValues; }
    void SetAxisValues(const AxisValues& axisValues) { m_axisValues = axisValues; }
    [[nodiscard]] bool IsRapid() const noexcept { return m_isRapid; }
    void SetIsRapid(bool isRapid) noexcept { m_isRapid = isRapid; }
    [[nodiscard]] float GetFeedRate() const noexcept { return m_feedRate; }
    void SetFeedRate(float feedRate) noexcept { m_feedRate = feedRate; }
    [[nodiscard]] float GetTime() const noexcept { return m_time; }
    void SetTime(float time) noexcept { m_time = time; }
    [[nodiscard]] float GetLead() const noexcept { return m_lead; }
    void SetLead(float lead) noexcept { m_lead = lead; }
    [[nodiscard]] bool IsSubMove() const noexcept { return m_isSubMove; }
    void SetSubMove(bool isSubMove) noexcept { m_isSubMove = isSubMove; }

    [[nodiscard]] const misc::vxstring& GetId() const noexcept { return m_id; }
    void SetId(const misc::vxstring& id) { m_id = id; }
    [[nodiscard]] const misc::vxstring& GetComment() const noexcept { return m_comment; }
    void SetComment(const misc::vxstring& comment) { m_comment = comment; }

    /// The number with which the id begins, or -1.
    [[nodiscard]] std::int32_t GetBlkNumber() const noexcept;
    void SetBlkNumber(std::int32_t number);

    bool operator==(const vxCLIFMoveCommand& other) const;

protected:
    vxCLIFMoveCommand() = default;
    vxCLIFMoveCommand(const AxisValues& axisValues, const Id& id, const misc::vxstring& comment, bool isRapid,
                      float feedRate, float time, float lead, bool isSubMove);
    vxCLIFMoveCommand(const vxCLIFMoveCommand&) = default; // a move copies this part of a command
    vxCLIFMoveCommand& operator=(const vxCLIFMoveCommand&) = default;

private:
    AxisValues m_axisValues;
    bool m_isRapid = false;
    float m_feedRate = 0;
    float m_time = 0;
    float m_lead = 0;
    misc::vxstring m_id;
    misc::vxstring m_comment;
    bool m_isSubMove = false;
};
