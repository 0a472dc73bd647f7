#pragma once

#include <rovan/toolpath/data/coloredPolyLine.h>
#include <rovan/toolpath/data/vxToolpathGraphicOpKeeper.h>

#include <cadcam/values/BoundingBox.h>

#include <misc/core/vxMeasurable.h>

#include <list>

namespace rovan
{

/// The way of the tool through a whole job, to be drawn: one keeper for each operation, in their order.
template <class T>
class ROVAN_API vxToolPathGraphic : public measures::vxMeasurable
{
public:
    using OpKeeper = vxToolpathGraphicOpKeeper<T>;
    using Operations = std::vector<OpKeeper>;
    using PolyLine = cadcam::vx3dPolyLine<T>;
    using Box = cadcam::vx3dBoundingBox<T>;

    /// @param creationFlag only kept
    explicit vxToolPathGraphic(Units units, bool creationFlag = false);

    /// Makes one operation of all lines. Between lines that don't touch the way is drawn in CM_PHANTOM_COLOR.
    vxToolPathGraphic(const std::list<coloredPolyLine>& lines, Units units, bool creationFlag = false);

    /// Makes one operation, which shares the points. Colors of points that aren't there leave the toolpath empty.
    vxToolPathGraphic(const typename OpKeeper::Points& points, const typename OpKeeper::ColorMap& colors, Units units,
                      bool creationFlag = false);

    /// The copy has keepers of its own, which share their points with those of the other.
    vxToolPathGraphic(const vxToolPathGraphic& other);
    /// The units stay, and so do the numbers.
    vxToolPathGraphic& operator=(const vxToolPathGraphic& other);

    /// Begins anew. Whoever holds the old operations keeps them.
    void Init();

    /// @returns false for a keeper that isn't sound, which is left out
    bool AddOperation(const OpKeeper& operation);

    /// The points of all operations.
    [[nodiscard]] std::uint64_t GetPointsCounter() const noexcept { return m_pointsCounter; }
    [[nodiscard]] const misc::vxAutoPointer<Box>& GetBoundingBox() const noexcept { return m_boundingBox; }
    [[nodiscard]] const misc::vxAutoPointer<Operations>& GetOperationsVectorPtr() const noexcept
    {
        return m_operations;
    }
    [[nodiscard]] typename Operations::iterator GetOperationBegin() const { return m_operations->begin(); }
    [[nodiscard]] typename Operations::iterator GetOperationEnd() const { return m_operations->end(); }
    /// @throws std::out_of_range for an operation that isn't there
    [[nodiscard]] OpKeeper& GetOperationByIndex(std::size_t index) const { return m_operations->at(index); }

    // These add points to a line: all, those of the operations with a number, or those from one to another, which are
    // counted from 1. A point in the place of the line's last one is left out.

    [[nodiscard]] misc::vxAutoPointer<PolyLine> FetchPolyLinesArray() const;
    void FetchPolyLinesArray(PolyLine& line) const;
    void FetchPolyLinesArray(PolyLine& line, unsigned int operationNumber) const;
    void FetchPolyLinesArray(PolyLine& line, unsigned int first, unsigned int last) const;

    /// Numbers may differ by what no picture shows. The units don't count.
    bool operator==(const vxToolPathGraphic& other) const;

    /// Grey.
    [[nodiscard]] static const misc::vxColor& CM_PHANTOM_COLOR();

protected:
    /// Multiplies all points and tool axes. Those that several keepers share are multiplied once.
    void Scale(Units newUnits, const double& factor) override;

private:
    std::uint64_t m_pointsCounter = 0;
    misc::vxAutoPointer<Box> m_boundingBox;
    misc::vxAutoPointer<Operations> m_operations;
    bool m_creationFlag;
};

extern template class vxToolPathGraphic<float>;
extern template class vxToolPathGraphic<double>;

} // namespace rovan
