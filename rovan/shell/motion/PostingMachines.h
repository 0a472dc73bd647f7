#pragma once

#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/shell/core/MachineUser.h>
#include <rovan/shell/core/vxRovanMachineDefinitionHolder.h>

#include <functional>
#include <vector>

/// Gives each operation its posting machine. It is built once for all operations of the same settings.
class PostingMachines
{
public:
    struct Built
    {
        vxRovanMachineDefinitionHolder::PostingMachine machine;
        std::vector<misc::vxstring> axisNames;
    };
    /// Builds one, without changing the definition. It may give none, or throw.
    using Builder = std::function<Built(const rovan::vxRovanMachDef&, const PostingSettings&)>;

    /// What the machine's post definitions say, or its trees.
    [[nodiscard]] static Built BuildFromDefinition(const rovan::vxRovanMachDef& definition,
                                                   const PostingSettings& settings);

    /// Both must live as long as this object.
    PostingMachines(vxRovanMachineDefinitionHolder& holder, const rovan::vxMachineKinematicsProcessor& processor,
                    Builder build = BuildFromDefinition)
        : m_holder(holder), m_processor(processor), m_build(std::move(build))
    {
    }

    /// Gives the holder the machine for these settings, or none when it can't be built, which is told in the log.
    void UpdatePostingData(const PostingSettings& settings);

private:
    struct Entry
    {
        PostingSettings settings;
        Built built; ///< without a machine if that has failed
    };

    [[nodiscard]] const Built& Get(const PostingSettings& settings);
    [[nodiscard]] Built Build(const PostingSettings& settings) const;

    vxRovanMachineDefinitionHolder& m_holder;
    const rovan::vxMachineKinematicsProcessor& m_processor;
    Builder m_build;
    vxRovanMachineDefinitionHolder::Definition m_source; ///< of the entries
    std::vector<Entry> m_entries;
};
