#pragma once

#include <cadcam/values/vxMatrix.h>

#include <misc/core/vxAutoPointer.h>
#include <misc/core/vxException.h>
#include <misc/core/vxstring.h>

#include <memory>
#include <utility>
#include <vector>

namespace rovan
{
class vxMachineKinematicsProcessor;
class vxRovanMachDef;
} // namespace rovan

/// Where the parts of a machine stand, for hosts that need no simulation.
///
///     vxRovanKinematicProcessor machine(u"/machines/mill.xml");
///     machine.ApplyAxisValues({{u"X", 120}, {u"C", 45}});
///     const auto tool = machine.GetRelativeObjectTransform(u"tool", u"workpiece");
///
/// Lengths are in the units of the machine's file, angles in degrees. Any number of instances may exist at once; one
/// thread at a time uses an instance. Unknown names, and those of objects of another kind, raise misc::vxException or a
/// class derived from it.
class ROVAN_API vxRovanKinematicProcessor
{
public:
    using Matrix = cadcam::vxMatrix<float, 4, 4>;
    /// Objects of the machine, each with the name of the magazine that is mounted on it. Null for none.
    using Mountings = misc::vxAutoPointer<std::vector<std::pair<misc::vxstring, misc::vxstring>>>;

    /// @throws misc::vxException with a text for the user when the machine can't be read. The code is that of what was
    /// wrong: 175 without a file, 179 for one that is no XML, 48 for a name that occurs twice.
    explicit vxRovanKinematicProcessor(const misc::vxstring& fileName, const Mountings& mountings = nullptr);

    /// Leaves the definition as it is and works on a copy.
    explicit vxRovanKinematicProcessor(const misc::vxAutoPointer<rovan::vxRovanMachDef>& definition,
                                       const Mountings& mountings = nullptr);

    vxRovanKinematicProcessor(const vxRovanKinematicProcessor&) = delete;
    vxRovanKinematicProcessor& operator=(const vxRovanKinematicProcessor&) = delete;
    ~vxRovanKinematicProcessor();

    /// Values beyond an axis's limits are taken, too, and nobody is told: mkdAxis::CheckValue tells before, as
    /// samples/pose shows. What stands before a name that is wrong is applied.
    void ApplyAxisValues(const std::vector<std::pair<misc::vxstring, double>>& values);
    [[nodiscard]] double GetAxisValue(const misc::vxstring& axisName) const;
    /// Gives all axes their initial values.
    void ResetAxes();

    /// Replaces what the machine's file says of a coordinate transform.
    void SetCoordinateTransformMatrix(const misc::vxstring& name, const Matrix& matrix);

    /// The matrix leads from the object's coordinates to the machine's. The matrix shows later moves, too, as long as
    /// this instance lives.
    [[nodiscard]] const Matrix& GetObjectTransform(const misc::vxstring& name) const;
    /// The same to the coordinates of another object.
    [[nodiscard]] Matrix GetRelativeObjectTransform(const misc::vxstring& name,
                                                    const misc::vxstring& referenceName) const;

private:
    std::unique_ptr<rovan::vxMachineKinematicsProcessor> m_processor;
};
