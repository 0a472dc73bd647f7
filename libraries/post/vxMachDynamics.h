#pragma once

#include <misc/core/vxMeasurable.h>

namespace post
{

/// How fast a machine is. Rates are in lengths per minute.
class ROVAN_API vxMachDynamics final : public measures::vxMeasurable
{
public:
    explicit vxMachDynamics(Units units = measures::vxUnitsFactory::Metric) : vxMeasurable(units) {}

    double feedRate = 5000;
    double rapidRate = 10000;
    double toolChangeTime = 5;

    bool operator==(const vxMachDynamics&) const = default;

private:
    /// The time is scaled, too: files in inches hold it so.
    void Scale(Units, const double& factor) override
    {
        feedRate *= factor;
        rapidRate *= factor;
        toolChangeTime *= factor;
    }
};

} // namespace post
