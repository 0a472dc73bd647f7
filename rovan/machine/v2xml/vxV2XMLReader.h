#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/machine/v2xml/vxIMachineStream.h>
#include <rovan/messages/vxIProgressDialogHandler.h>

#include <optional>
#include <vector>

class TiXmlDocument;

namespace rovan
{

/// Reads a machine with its meshes.
///
///     vxIMachineStream files(u"/machines/mill.xml");
///     const auto machine = vxV2XMLReader(files).Read();
///
/// One reader reads one machine. Errors say in their history which element of the file is wrong, and why.
class ROVAN_API vxV2XMLReader
{
public:
    using Units = vxRovanMachDef::Units;

    struct Options
    {
        std::optional<Units> defaultUnits = {}; ///< for a file that doesn't tell its own
        bool loadMeshes = true;                 ///< else all of them stay empty
        bool listens = false;                   ///< whether the machine's own trees place its objects
        bool useSTLColors = false;              ///< colours of mesh files then come before those of the definition
        bool skipCollisionChecks = false;
        misc::vxstring meshFolder = {};         ///< where the files of the set-up lie, from workpiece to tail stock
        bool keepUnknownCollisionNames = false; ///< else the user is warned of them
        bool createMissingStocks = true;        ///< so that each workpiece has material to cut
        bool skipPostDefinitions = false;       ///< for who only moves the machine, and never saves it
    };

    /// @param progress may be null. It counts the mesh files.
    explicit vxV2XMLReader(vxIMachineStream& stream, vxIProgressDialogHandler* progress = nullptr) noexcept
        : m_stream(stream), m_progress(progress)
    {
    }

    /// @throws vxRovanMachDefSemanticException 175 without a file, 179 for one that is no XML or holds no machine,
    ///         180 for unknown units, 181 for an unknown type of object, 48 for a name that occurs twice, 183 for a
    ///         mesh that can't be read, 182 for a script that isn't there, 70 for an element that lacks what it needs
    /// @throws post::vxPostException for a post definition that can't be understood
    /// @throws misc::vxException for what is wrong in an element otherwise, such as NoNumberInText for what should be a
    ///         number
    [[nodiscard]] misc::vxAutoPointer<vxRovanMachDef> Read(const Options& options);
    [[nodiscard]] misc::vxAutoPointer<vxRovanMachDef> Read() { return Read(Options()); }

    /// The same from a document that is not, or not yet, what the file holds.
    [[nodiscard]] misc::vxAutoPointer<vxRovanMachDef> Read(const TiXmlDocument& document, const Options& options);

    /// Axes that should start outside their limits and therefore start elsewhere.
    [[nodiscard]] const std::vector<misc::vxstring>& GetAxesOutsideLimits() const noexcept { return m_axesOutside; }

    /// Objects that have no shape because their files are missing or hold no triangles: nothing will ever collide with
    /// them.
    [[nodiscard]] const std::vector<misc::vxstring>& GetObjectsWithoutMesh() const noexcept { return m_withoutMesh; }

    /// What keeps collisions from being found: parts that should have a mesh, names in collision groups that stand for
    /// no shape, and what moves otherwise than the user thinks.
    [[nodiscard]] const std::vector<misc::vxstring>& GetWarnings() const noexcept { return m_warnings; }

private:
    vxIMachineStream& m_stream;
    vxIProgressDialogHandler* m_progress;
    std::vector<misc::vxstring> m_axesOutside;
    std::vector<misc::vxstring> m_withoutMesh;
    std::vector<misc::vxstring> m_warnings;
};

} // namespace rovan
