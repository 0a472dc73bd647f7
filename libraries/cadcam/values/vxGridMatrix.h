#pragma once

#include <cadcam/errors/vxcadcamException.h>

#include <cstddef>
#include <span>
#include <vector>

/// Values in rows and columns, such as the points of a surface.
template <class T>
class vxGridMatrix
{
public:
    static constexpr std::uint32_t NoSize = 2350;

    /// Keeps the values that have a place in both sizes; new ones are 0.
    /// @throws vxcadcamException NoSize, and nothing changes, for no rows or no columns
    void SetSize(std::size_t rows, std::size_t columns)
    {
        if (rows == 0 || columns == 0)
            throw vxcadcamException(NoSize);
        m_rows.resize(rows);
        for (auto& row : m_rows)
            row.resize(columns);
    }

    [[nodiscard]] std::size_t GetRowCount() const noexcept { return m_rows.size(); }
    /// 0 before there is a size.
    [[nodiscard]] std::size_t GetColumnCount() const noexcept { return m_rows.empty() ? 0 : m_rows.front().size(); }

    /// @param index below the number of rows
    [[nodiscard]] std::span<T> GetRow(std::size_t index) noexcept { return m_rows[index]; }
    [[nodiscard]] std::span<const T> GetRow(std::size_t index) const noexcept { return m_rows[index]; }

private:
    std::vector<std::vector<T>> m_rows;
};
