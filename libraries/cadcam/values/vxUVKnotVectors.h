#pragma once

#include <platform/export.h>

#include <cstddef>
#include <vector>

/// Where the pieces of a surface meet, in both directions.
class ROVAN_API vxUVKnotVectors
{
public:
    /// New knots are 0.
    /// @throws vxcadcamException 2252, and nothing changes, when there would be none in a direction
    void SetKnotCounts(std::size_t u, std::size_t v);
    [[nodiscard]] std::size_t GetUKnotCount() const noexcept { return m_u.size(); }
    [[nodiscard]] std::size_t GetVKnotCount() const noexcept { return m_v.size(); }

    /// @throws vxcadcamException IndexOutOfBounds for an index that is not below the count
    void SetUKnot(std::size_t index, double knot);
    void SetVKnot(std::size_t index, double knot);

    [[nodiscard]] const std::vector<double>& GetUKnots() const noexcept { return m_u; }
    [[nodiscard]] const std::vector<double>& GetVKnots() const noexcept { return m_v; }

private:
    std::vector<double> m_u;
    std::vector<double> m_v;
};
