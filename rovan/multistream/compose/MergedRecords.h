#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/multistream/streams/StreamPart.h>
#include <rovan/operations/input/vxRovanOperationsSynchronizationData.h>

#include <set>

/// Gathers the tools, places, texts and meshes of operations that run at the same time. Of several records with one
/// name the first one counts; the user is warned where tools or places really differ.
class MergedRecords
{
public:
    using Operation = vxRovanCADCAMInputOperation;
    using Streams = vxRovanOperationsSynchronizationData::Streams;

    /// @param transforms for what none of the operations places
    /// @param warnings that come before those of the operations
    MergedRecords(const rovan::vxRovanMachDef& definition, const Streams& streams,
                  const Operation::Transforms& transforms, const Operation::Texts& warnings)
        : m_definition(definition), m_streams(streams), m_transforms(transforms), m_warnings(warnings)
    {
    }

    /// Adds the last one of the parts; the others are there already.
    void Add(StreamParts parts);

    void WriteTo(Operation& operation) const;

private:
    void MergeTransforms(StreamParts parts);
    void MergeTools(const Operation& operation);
    [[nodiscard]] misc::vxstring GetHeldTool(const misc::vxstring& transform) const;

    const rovan::vxRovanMachDef& m_definition;
    const Streams& m_streams;

    Operation::Transforms m_transforms;
    std::set<misc::vxstring> m_placed; ///< by the operations
    Operation::Texts m_warnings;
    Operation::MeshReplacements m_meshReplacements;
    Operation::Tools m_tools;
    Operation::ToolParams m_toolParams; ///< of the first tools; the others keep the colours of the machine
    Operation::ToolPoints m_toolPoints;
    Operation::Texts m_axisTitles;
    Operation::Texts m_commentColumns;
    Operation::MovePresentationFormat m_movePresentationFormat;
};
