#pragma once

#include <rovan/machine/model/mkdRevolvingSet.h>
#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/operations/input/vxRovanOperationsSynchronizationData.h>

#include <functional>

/// The two places where spindles carry what they turn. Their names are empty where there is none.
struct SpindleMountAdapters
{
    misc::vxstring master;
    misc::vxstring slave;
};

/// For each axis the first mount adapter that is the axis itself or that it carries.
[[nodiscard]] SpindleMountAdapters FindSpindleMountAdapters(const rovan::vxRovanMachDef& definition,
                                                            const misc::vxstring& masterAxis,
                                                            const misc::vxstring& slaveAxis);

/// The spindle at the mount adapter: what stands on it, or else what carries it. Null when there is none.
[[nodiscard]] misc::vxAutoPointer<rovan::mkdRevolvingSet> FindRevolvingSet(const rovan::vxRovanMachDef& definition,
                                                                           const misc::vxstring& mountAdapter);

/// The two spindles of which one follows the other at present.
class SpindleSynchronization
{
public:
    using Info = vxRovanOperationsSynchronizationData::SpindleSyncInfo;

    explicit SpindleSynchronization(const rovan::vxRovanMachDef& definition) noexcept : m_definition(definition) {}

    /// Starts or ends it as an operation asks for; other modes change nothing.
    /// @returns whether it has ended
    bool Switch(const Info& info);

    [[nodiscard]] bool IsActive() const noexcept { return m_info.mode == Info::Start; }
    [[nodiscard]] const Info& GetInfo() const noexcept { return m_info; }

    /// The spindle whose axis is among these leads. While neither is, the slave axis stays.
    void ChooseMaster(const std::function<bool(const misc::vxstring&)>& isAxisUsed);

    /// From the end of a step on, the slave axis may follow.
    void EndSwitching() noexcept { m_info.isSwitching = false; }

    /// Whether the axes turn in the same sense.
    [[nodiscard]] bool HaveAxesSameDirection() const noexcept { return m_haveAxesSameDirection; }

    /// Whether what they carry turns in the same sense, which a reversed spindle changes.
    [[nodiscard]] bool HaveStocksSameDirection() const noexcept { return m_haveStocksSameDirection; }

private:
    void CompareDirections(const misc::vxstring& masterAxis, const misc::vxstring& slaveAxis);

    const rovan::vxRovanMachDef& m_definition;
    Info m_info;
    misc::vxstring m_comparedMaster; ///< the pair of axes to which the directions belong
    misc::vxstring m_comparedSlave;
    bool m_haveAxesSameDirection = true;
    bool m_haveStocksSameDirection = true;
};
