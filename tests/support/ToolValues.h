#pragma once

#include <cadcam/tools/base/vxTool.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <array>

/// Whether a kind of tool copies, compares and converts its own values.
namespace tests
{

struct ToolValue
{
    double value;
    double other;
    double inInches; ///< of the first one
};
inline ToolValue Length(double length, double other)
{
    return {length, other, length / 25.4};
}
inline ToolValue Number(double number, double other)
{
    return {number, other, number};
}

/// @param make a metric tool with these values
/// @param read gets them back
template <std::size_t Count>
void CheckToolValues(const char* name, const std::array<ToolValue, Count>& values, const auto& make, const auto& read)
{
    using measures::vxUnitsFactory;
    SCOPED_TRACE(name);
    std::array<double, Count> numbers;
    std::ranges::transform(values, numbers.begin(), &ToolValue::value);
    const auto tool = make(numbers);
    const misc::vxAutoPointer<cadcam::vxTool> copy = tool.Copy();
    EXPECT_TRUE(*copy == tool);
    EXPECT_TRUE(make(numbers) == tool);
    for (std::size_t i = 0; i < Count; ++i)
    {
        EXPECT_DOUBLE_EQ(read(tool)[i], values[i].value) << i;
        std::array<double, Count> changed = numbers;
        changed[i] = values[i].other;
        EXPECT_FALSE(make(changed) == tool) << i;
    }

    auto converted = tool;
    converted.SetUnits(vxUnitsFactory::Inch);
    EXPECT_TRUE(*copy == tool);
    for (std::size_t i = 0; i < Count; ++i)
        EXPECT_DOUBLE_EQ(read(converted)[i], values[i].inInches) << i;
    converted.SetUnits(vxUnitsFactory::Metric);
    for (std::size_t i = 0; i < Count; ++i)
        EXPECT_DOUBLE_EQ(read(converted)[i], values[i].value) << i;
}

} // namespace tests
