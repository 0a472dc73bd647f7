#pragma once

#include <engines/verifier/core/Stock.h>

#include <cadcam/tools/base/vxTool.h>

#include <map>
#include <memory>

namespace verifier
{

/// The convex bodies of a tool's parts, where they stand in the tool. They are made when they are first asked for, and
/// stay where they are.
class ToolBodies
{
public:
    /// @param tool in the unit of the stock
    /// @param tolerance how far the bodies may run from the tool
    ToolBodies(misc::vxAutoPointer<cadcam::vxTool> tool, double tolerance);

    /// Empty for parts that the tool doesn't have.
    /// @throws misc::vxException for shapes that can't be swept yet, and what vxRevolvedToolApproximation raises
    [[nodiscard]] const Bodies& Get(cadcam::ToolParts::Mask parts);

    /// Whether the bodies are flat shapes, which cut only while the stock turns.
    [[nodiscard]] bool IsTurningTool() const;

    [[nodiscard]] const cadcam::vxTool& GetTool() const { return *m_tool; }

private:
    misc::vxAutoPointer<cadcam::vxTool> m_tool;
    double m_tolerance;
    std::map<cadcam::ToolParts::Mask, std::unique_ptr<const Bodies>> m_bodies;
};

}
