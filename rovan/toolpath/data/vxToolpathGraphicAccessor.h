#pragma once

#include <rovan/toolpath/data/vxToolPathGraphic.h>

#include <compare>

namespace rovan
{

/// Goes through all points of a toolpath, operation by operation. Behind the last point it stands at the end: in the
/// operation after the last one, at point 0. It may also stand in an operation without points, which has a null point.
///
/// Reading or stepping on from an operation that isn't there raises std::out_of_range.
template <class T>
class vxToolpathGraphicAccessor
{
public:
    using Graphic = vxToolPathGraphic<T>;
    using OpKeeper = typename Graphic::OpKeeper;

    explicit vxToolpathGraphicAccessor(const misc::vxAutoPointer<Graphic>& graphic) : m_graphic(graphic) {}

    vxToolpathGraphicAccessor& begin() { return at(0, 0); }
    vxToolpathGraphicAccessor& end() { return at(GetOperationCount(), 0); }
    vxToolpathGraphicAccessor& opbegin(std::size_t operation) { return at(operation, 0); }
    vxToolpathGraphicAccessor& opend(std::size_t operation) { return at(operation + 1, 0); }
    /// Doesn't look whether the point is there.
    vxToolpathGraphicAccessor& at(std::size_t operation, std::size_t point);
    /// @param number counts all points from 1 on; 0 is the beginning, too
    vxToolpathGraphicAccessor& at(std::size_t number);

    vxToolpathGraphicAccessor& operator++();
    vxToolpathGraphicAccessor& operator--();
    vxToolpathGraphicAccessor& operator+=(std::size_t count);
    /// Stops at the first point of all.
    vxToolpathGraphicAccessor& operator-=(std::size_t count);

    /// Compares the places, not the toolpaths.
    friend auto operator<=>(const vxToolpathGraphicAccessor& left, const vxToolpathGraphicAccessor& right) noexcept
    {
        return std::pair(left.m_operation, left.m_point) <=> std::pair(right.m_operation, right.m_point);
    }
    friend bool operator==(const vxToolpathGraphicAccessor& left, const vxToolpathGraphicAccessor& right) noexcept
    {
        return (left <=> right) == 0;
    }

    [[nodiscard]] std::size_t GetCurrOpPos() const noexcept { return m_operation; }
    [[nodiscard]] std::size_t GetCurrPtPos() const noexcept { return m_point; }
    /// How many points come before this one.
    [[nodiscard]] std::size_t GetGlobalPos() const;
    /// How many points there are.
    [[nodiscard]] std::size_t GetTotalTpPos() const;

    /// Whether the operation is there and has something to show.
    [[nodiscard]] bool IsCurrentOperationValid() const;

    // What the operation says of the point.

    [[nodiscard]] const auto& GetPoint() const { return GetOperation().GetPoint(m_point); }
    [[nodiscard]] const auto& GetToolAxis() const { return GetOperation().GetToolAxis(m_point); }
    [[nodiscard]] const misc::vxColor& GetColor() const { return GetOperation().GetColor(m_point); }
    [[nodiscard]] auto GetFeedType() const { return GetOperation().GetFeedType(m_point); }
    [[nodiscard]] auto GetMoveType() const { return GetOperation().GetMoveType(m_point); }
    [[nodiscard]] auto GetObjectInterferenceType() const { return GetOperation().GetObjectInterferenceType(m_point); }
    [[nodiscard]] const auto& GetExtraPoint() const { return GetOperation().GetExtraPoint(m_point); }
    [[nodiscard]] const auto& GetExtraSegment() const { return GetOperation().GetExtraSegment(m_point); }
    [[nodiscard]] const auto& GetNullPt() const { return GetOperation().GetNullPt(); }
    [[nodiscard]] std::uint32_t GetOperationNumber() const { return GetOperation().GetOperationNumber(); }

private:
    [[nodiscard]] const OpKeeper& GetOperation() const { return m_graphic->GetOperationByIndex(m_operation); }
    [[nodiscard]] std::size_t GetOperationCount() const { return m_graphic->GetOperationsVectorPtr()->size(); }
    [[nodiscard]] std::size_t CountPoints(std::size_t operation) const;

    misc::vxAutoPointer<Graphic> m_graphic;
    std::size_t m_operation = 0;
    std::size_t m_point = 0;
};

extern template class vxToolpathGraphicAccessor<float>;
extern template class vxToolpathGraphicAccessor<double>;

} // namespace rovan
