#pragma once

#include <rovan/clif/CLIFCommandOf.h>

#include <misc/core/vxstring.h>

/// Switches whether the control keeps the tool's tip in place while rotary axes turn.
class ROVAN_API vxCLIFRTCPCommand final : public rovan::CLIFCommandOf<vxCLIFRTCPCommand, vxCLIFCommandKind::RTCP>
{
public:
    enum class Mode : std::int32_t
    {
        Off = 0,
        On = 1,
        Invalid = 2 ///< a setting that the simulation can't follow
    };

    vxCLIFRTCPCommand(const Mode& mode, bool maintainAcrossOperations)
        : m_mode(mode), m_maintainAcrossOperations(maintainAcrossOperations)
    {
    }

    [[nodiscard]] Mode GetMode() const noexcept { return m_mode; }
    [[nodiscard]] const bool& IsMaintainAcrossOperationsActive() const noexcept { return m_maintainAcrossOperations; }

    bool operator==(const vxCLIFRTCPCommand& other) const noexcept
    {
        return m_mode == other.m_mode && m_maintainAcrossOperations == other.m_maintainAcrossOperations;
    }

private:
    Mode m_mode;
    bool m_maintainAcrossOperations;
};

/// What the simulation made of an RTCP command.
struct ROVAN_API vxCLIFRTCPCommandStatus
{
    vxCLIFRTCPCommandStatus() = default;
    vxCLIFRTCPCommandStatus(const vxCLIFRTCPCommandStatus&) = default; // a move copies it
    vxCLIFRTCPCommandStatus& operator=(const vxCLIFRTCPCommandStatus&) = default;

    bool isValid = true;
    misc::vxstring reason; ///< why it isn't
};
