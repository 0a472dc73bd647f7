#pragma once

#include <rovan/machine/model/mkdStockGeometry.h>

#include <engines/collision/vxRovObjectInterferenceEvent.h>

#include <functional>
#include <memory>
#include <vector>

namespace misc
{
class Attempts;
}

/// Checks a stock, as far as it is cut, against the objects around it. Whoever cuts the stock provides it.
class StockCollisionChecker
{
public:
    using Matrix = rovan::mkdKinematicObject::Matrix;
    using Events = std::vector<misc::vxAutoPointer<vxRovObjectInterferenceEvent>>;

    /// @param isDynamic whether it looks at ways, and not only at where objects stand
    /// @param safetyDistance reports a near miss when objects are nearer; 0 for none
    using Factory = std::function<std::unique_ptr<StockCollisionChecker>(const rovan::mkdStockGeometry& stock,
                                                                         bool isDynamic, double safetyDistance)>;

    virtual ~StockCollisionChecker() = default;

    /// See vxRovCollisionChecker::SetCollisionDetectionTolerance.
    virtual void SetTolerance(double tolerance) = 0;

    /// One that is there already gets its new shape.
    virtual void AddObject(const rovan::mkdKinematicObject& object) = 0;
    virtual void RemoveObject(const misc::vxstring& name) = 0;
    virtual void EnableCollisionPartner(const misc::vxstring& name, bool isEnabled) = 0;

    // The stock, or one of the objects, has moved: see vxRovCollisionChecker. Others are ignored.

    virtual void ObjectChanged(const misc::vxstring& name, const Matrix& place) = 0;
    virtual void ObjectChanged(const misc::vxstring& name, const Matrix& from, const Matrix& to) = 0;
    virtual void BeginNextPiece() = 0;

    /// Whether cuts that wait may have made room for what seems to touch the stock now. To be asked before the check.
    [[nodiscard]] virtual bool AwaitsCuts() = 0;
    /// @param attempts takes the error of a pair that can't be checked; the others are checked all the same
    [[nodiscard]] virtual Events CheckCollision(misc::Attempts& attempts) = 0;
};
