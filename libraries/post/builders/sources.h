#pragma once

#include <post/moves/vxPostedMove.h>

#include <cadcam/toolpath/vxCNCMove.h>

#include <optional>

/// The moves of a toolpath, from which posted moves are made.
namespace post
{

/// What a posted move is told besides where the tool goes.
struct ROVAN_API MoveNotes
{
    vxPostedMove::Type type = vxPostedMove::Contour;
    std::uint64_t index = 0;     ///< of the move in its toolpath
    bool isInserted = false;     ///< whether it stands in no toolpath
    bool flag1 = false;          ///< the attribute of the section
    bool hasExtendedData = true; ///< moves without it are smaller
};

/// @param secondPoint for a source that has none
[[nodiscard]] ROVAN_API vxExtendedPostedMove MakeExtendedData(const cadcam::vxCNCMove& source, const MoveNotes& notes,
                                                              const vxPostedMove::Point& secondPoint);

/// Empty for a source that has no side.
[[nodiscard]] ROVAN_API std::optional<vxPostedMove::Point> GetSawDirection(const cadcam::vxCNCMove& source);

/// The same move of a tool that was placed elsewhere, with its side.
/// @param place turns and moves; where its turn is no more than rounded numbers, directions stay exactly as they are
[[nodiscard]] ROVAN_API misc::vxAutoPointer<cadcam::vxCNCMove> GetPlaced(const cadcam::vxCNCMove& source,
                                                                         const cadcam::vxMatrix<double, 4, 4>& place);

} // namespace post
