#pragma once

#include <rovan/machine/model/mkdPolygonalGeometry.h>
#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/machine/revolving/revolvemesh.h>

#include <future>
#include <vector>

namespace shell
{

/// What parts of the machine sweep as they turn. It is kept, since one operation after the other asks for the same.
class SweptParts
{
public:
    using Mesh = rovan::mkdPolygonalGeometry::Mesh;

    /// About the nearest axis that turns the part, in the part's own coordinates.
    /// @param mesh what the part looks like when it doesn't turn; may be null
    /// @returns null when the machine has no such axis or part, or there is nothing that could be swept
    [[nodiscard]] Mesh Get(const rovan::vxRovanMachDef& machine, const rovan::mkdPolygonalGeometry& part,
                           const Mesh& mesh);

    /// The same for a part that also moves on its spindle, as jaws do: all that it sweeps on this way.
    /// @param way where the axis has been for the part; its present place is added when that is another one
    [[nodiscard]] Mesh Get(const rovan::vxRovanMachDef& machine, const rovan::mkdPolygonalGeometry& part,
                           const Mesh& mesh, std::vector<TurningAxis>& way);

    /// Begins on another thread with what Get will soon be asked for. Get waits for what isn't ready, so what it
    /// answers doesn't depend on this.
    void Prepare(const rovan::vxRovanMachDef& machine, const rovan::mkdPolygonalGeometry& part, const Mesh& mesh);

    void Forget() noexcept { m_known.clear(); }

private:
    struct Known
    {
        Mesh mesh;
        TurningAxis axis;
        std::shared_future<Mesh> swept;
    };

    [[nodiscard]] const Known* Find(const Mesh& mesh, const TurningAxis& line) const;
    void Add(Known known);
    [[nodiscard]] Mesh Sweep(const Mesh& mesh, const TurningAxis& line);

    std::vector<Known> m_known;
};

} // namespace shell
