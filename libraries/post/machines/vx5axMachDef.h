#pragma once

#include <post/machines/vxMachDef.h>

namespace post
{

/// A machine with two rotary axes. It mills or turns.
class ROVAN_API vx5axMachDef final : public vxMachDef
{
public:
    static constexpr MachineType Type = FiveAxis;

    /// What the first and the second rotary axis turn. Of two in one table the first carries the part; of two in one
    /// head the second carries the tool, and the point of the first counts from that of the second.
    enum RotationType : std::int32_t
    {
        TableTableWithoutTool, ///< the linear axes go to the tip of the tool, however long that is
        HeadHead,
        TableHead,
        TableTable
    };

    vx5axMachDef() : vx5axMachDef(TableHead, {{{.direction = {0, 0, -1}}, {.direction = {0, -1, 0}}}}) {}

    /// @throws vxPostException for a machine that can't be, if it is to validate
    vx5axMachDef(RotationType rotationType, const std::array<RotaryAxis, 2>& rotaryAxes, const Basics& basics = {});

    [[nodiscard]] RotationType GetRotationType() const noexcept { return m_rotationType; }

    [[nodiscard]] misc::vxAutoPointer<vxMachDef> Clone() const override;
    void Validate() override;
    [[nodiscard]] std::uint32_t GetTurningType() const noexcept override;

private:
    RotationType m_rotationType;
};

} // namespace post
