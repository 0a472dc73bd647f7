#pragma once

#include <rovan/machine/model/mkdStockGeometry.h>

#include <engines/collision/vxRovObjectInterferenceEvent.h>

#include <functional>
#include <memory>
#include <vector>

/// Checks a stock, as far as it is cut, against the objects around it. Whoever cuts the stock provides it.
class StockCollisionChecker
{
public:
    using Matrix = rovan::mkdKinematicObject::Matrix;
    using Events = std::vector<misc::vxAutoPointer<vxRovObjectInterferenceEvent>>;

    /// @param safetyDistance reports a near miss when objects are nearer; 0 for none
    using Factory = std::function<std::unique_ptr<StockCollisionChecker>(const rovan::mkdStockGeometry& stock,
                                                                         double safetyDistance)>;

    virtual ~StockCollisionChecker() = default;

    virtual void AddObject(const rovan::mkdKinematicObject& object) = 0;
    virtual void RemoveObject(const misc::vxstring& name) = 0;
    virtual void EnableCollisionPartner(const misc::vxstring& name, bool isEnabled) = 0;

    /// The stock, or one of the objects, stands there now. Others are ignored.
    virtual void ObjectChanged(const misc::vxstring& name, const Matrix& place) = 0;
    [[nodiscard]] virtual Events CheckCollision() = 0;
};
