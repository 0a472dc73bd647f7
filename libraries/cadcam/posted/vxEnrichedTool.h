#pragma once

#include <cadcam/mesh/vxTMesh.h>
#include <cadcam/tools/base/vxTool.h>

#include <misc/core/Given.h>
#include <misc/core/Kept.h>
#include <misc/core/vxstring.h>

#include <cstdint>
#include <map>

namespace cadcam
{

/// A tool as operations carry it: with its name, its number in the magazine and what else the host knows of it.
///
///     cadcam::vxEnrichedTool(misc::MakeAutoPointer<cadcam::vxEndMill>(...), u"tool", 1)
class ROVAN_API vxEnrichedTool
{
public:
    /// Ready-made meshes by the number of the tool's part: 0 for the cutting part, then shaft, arbor and holder. They
    /// are shown and checked for collisions instead of what would be made from its dimensions, which still tell what
    /// the tool cuts.
    using Meshes = std::map<std::uint32_t, misc::vxAutoPointer<vxTMesh<float>>>;

    /// No tool.
    vxEnrichedTool() = default;

    /// Shares the tool; only a turning insert is turned into a freely drawn one (see ConvertToGenericExtrudedTool).
    /// @param name by which tool jobs find the tool
    /// @param tolerance how far outlines and meshes made from the tool may be off, in its unit
    /// @throws misc::vxException for an insert that has no sound outline with that tolerance
    explicit vxEnrichedTool(const misc::vxAutoPointer<vxTool>& tool, const misc::vxstring& name = {},
                            std::uint32_t number = 0, double tolerance = DefaultTolerance,
                            const misc::vxstring& comment = {}, const Meshes& meshes = {}, bool isAdditive = false);

    /// May be empty.
    [[nodiscard]] const misc::vxAutoPointer<vxTool>& GetTool() const noexcept { return m_tool; }
    [[nodiscard]] const misc::vxstring& GetName() const noexcept { return m_name; }
    [[nodiscard]] std::uint32_t GetNumber() const noexcept { return m_number; }
    [[nodiscard]] const misc::vxstring& GetComment() const noexcept { return m_comment; }
    [[nodiscard]] double GetTolerance() const noexcept { return m_tolerance; }
    [[nodiscard]] const Meshes& GetMeshes() const noexcept { return m_meshes; }

    /// An additive tool lays material on instead of taking it off.
    [[nodiscard]] bool IsAdditive() const noexcept { return m_isAdditive; }
    void SetAdditive(bool isAdditive) noexcept { m_isAdditive = isAdditive; }

    /// Tools and meshes are compared by what they are, not whether they are the same objects.
    bool operator==(const vxEnrichedTool& other) const;

private:
    static constexpr double DefaultTolerance = 0.005;

    misc::Kept<misc::vxAutoPointer<vxTool>> m_tool;
    misc::Kept<misc::vxstring> m_name;
    misc::Kept<misc::vxstring> m_comment;
    std::uint32_t m_number = 0;
    double m_tolerance = 0;
    misc::Given<Meshes> m_meshes;
    bool m_isAdditive = false;
};

} // namespace cadcam
