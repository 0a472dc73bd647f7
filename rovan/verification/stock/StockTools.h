#pragma once

#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/operations/store/vxRovanCoreOperation.h>

#include <engines/collision/rigidframes.h>
#include <engines/verifier/vxRovanVerifier.h>

#include <algorithm>
#include <cstdint>
#include <map>
#include <optional>
#include <vector>

namespace rovan
{

/// A place of the machine that holds a tool, as one stock sees it. Frames are in the stock's coordinates.
struct StockTool
{
    const mkdHeldTool* place = nullptr;
    std::optional<std::uint32_t> index; ///< by which the verifier knows the tool; empty for one that doesn't cut

    float layingReach = 0; ///< how far from its tip it lays material on; 0 for one that doesn't

    std::optional<vxRigidFrame> now;
    vxRigidFrame before;               ///< at the end of the last cut
    std::vector<vxRigidFrame> between; ///< on the way, where that isn't straight
    std::vector<vxRigidFrame> passed;  ///< the same for the next cut

    std::optional<vxRigidFrame> start; ///< of the move that is cut in pieces

    FrameFinder frames; ///< of this place
};

/// All places of the machine that can hold a tool, and what the verifier knows of their tools.
class StockTools
{
public:
    using Places = std::vector<const mkdHeldTool*>;
    using Definitions = std::map<misc::vxstring, const vxRovanToolData*>; ///< by the name of what holds them
    using Operation = opCollection::vxRovanCoreOperation;
    using Matrix = mkdKinematicObject::Matrix;

    void SetPlaces(const Places& places);

    /// Gives the verifier all tools that aren't excluded. Where there is no definition, the place holds a tool of an
    /// earlier operation, or the machine's own.
    /// @param operation the current one; null for none
    /// @param stock of the verifier
    void Send(vxRovanVerifier& verifier, const Definitions& definitions, const Operation* operation,
              const misc::vxstring& stock, const vxRovanMachDef& machine);
    void SendColors(vxRovanVerifier& verifier) const;

    /// The tools have the order of their places.
    [[nodiscard]] const std::vector<StockTool>& GetAll() const noexcept { return m_tools; }
    [[nodiscard]] std::vector<StockTool>& GetAll() noexcept { return m_tools; }
    /// Of the places, as the verifier counts them.
    [[nodiscard]] const std::vector<misc::vxstring>& GetNames() const noexcept { return m_names; }

    /// The machine has moved, and the stock stands here; cuts go from where the tools were before. One that is new
    /// hasn't moved.
    void Follow(const Matrix& stock);
    /// A move begins that is cut in pieces.
    void KeepStart();
    /// The next cut goes from there.
    void ReturnToStart();
    /// Whether the only tool there is has gone straight up since the last cut.
    [[nodiscard]] bool HasRisen() const;

private:
    std::vector<StockTool> m_tools;
    std::vector<misc::vxstring> m_names;
};

} // namespace rovan
