#pragma once

#include <cadcam/tools/queries/vxToolTypes.h>

#include <misc/core/vxstring.h>

#include <cstddef>
#include <cstdint>
#include <list>

struct vxRovanToolData;

namespace opCollection
{
class LoadedProgramme;
class vxRovanCoreOperation;
} // namespace opCollection

/// Shows a tool of a loaded operation.
///
/// Once the programme is unloaded, and where there is no tool, every question throws misc::vxException "Accessing
/// VX_NULL pointer".
class ROVAN_API vxRovanTool
{
public:
    /// Shows no tool.
    vxRovanTool() = default;
    vxRovanTool(const opCollection::vxRovanCoreOperation& operation, std::size_t index,
                const misc::vxAutoPointer<const opCollection::LoadedProgramme>& programme) noexcept
        : m_operation(&operation), m_index(index), m_programme(programme)
    {
    }

    [[nodiscard]] misc::vxstring GetName() const;
    [[nodiscard]] std::uint32_t GetNumber() const;
    /// An additive tool lays material on instead of taking it off.
    [[nodiscard]] bool IsAdditive() const;

    [[nodiscard]] std::list<misc::vxstring>::const_iterator GetCommentBegin() const;
    [[nodiscard]] std::list<misc::vxstring>::const_iterator GetCommentEnd() const;

    [[nodiscard]] cadcam::vxToolTypes::TOOL_TYPE GetType() const;
    /// Of a mill, a drill or a wire; -1 for all other tools.
    [[nodiscard]] double GetDiameter() const;

private:
    [[nodiscard]] const vxRovanToolData& GetData() const;

    const opCollection::vxRovanCoreOperation* m_operation = nullptr;
    std::size_t m_index = 0;
    misc::vxAutoPointer<const opCollection::LoadedProgramme> m_programme;
};
