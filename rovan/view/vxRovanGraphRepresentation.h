#pragma once

#include <rovan/machine/model/mkdKinematicObject.h>
#include <rovan/view/ObjectGroups.h>

#include <cadcam/values/BoundingBox.h>

#include <cstdint>

/// The picture of the machine, as far as the simulation has to do with it. Whoever uses it allows for there being none.
///
/// While updates aren't immediate, changes wait until they are flushed.
class vxRovanGraphRepresentation
{
public:
    using Object = rovan::mkdKinematicObject;
    using Matrix = Object::Matrix;
    using Box = cadcam::vx3dBoundingBox<float>;

    virtual ~vxRovanGraphRepresentation() = default;

    // Objects of the machine

    virtual void CreateObjectGraphics(const Object& object) = 0;
    /// The object has another shape. How it is shown stays.
    virtual void UpdateObject(const Object& object) = 0;
    virtual void RemoveObjectGraphics(const Object& object) = 0;
    /// The object has moved.
    virtual void SetObjectTransform(const Object& object, const Matrix& transform) = 0;
    /// In the current view.
    virtual void SetVisualState(const Object& object, ObjectGroupVisualState state) = 0;

    // When it is drawn

    /// @returns how it was before
    virtual bool SetImmediateUpdate(bool isOn) = 0;
    [[nodiscard]] virtual bool IsImmediateUpdate() const = 0;
    /// @param isForced shows them also while updates aren't immediate
    virtual void FlushPendingObjectUpdates(bool isForced) = 0;

    // Views. There are four of them, of which one or several are seen.

    [[nodiscard]] virtual bool IsMultiView() const = 0;
    [[nodiscard]] virtual std::uint32_t GetFocusedView() const = 0;
    virtual void FocusView(std::uint32_t view) = 0;
    virtual void FitAll() = 0;
    [[nodiscard]] virtual Box GetSceneBoundingBox() const = 0;
    /// Where the machine stands in the scene.
    virtual void SetSceneTransform(const Matrix& transform) = 0;
};
