/*
 * Gives the holder a clone of the posting machine that fits the settings, together with its axis
 * names. Built machines are kept in m_entries for one definition, and Get calls Build only for
 * settings that it doesn't know yet. A failure ends up in the log and as an entry without a
 * machine.
 */
#include <rovan/shell/motion/PostingMachines.h>

#include <rovan/machine/posting/vxMachDefReader.h>
#include <rovan/messages/applicationlog.h>

#include <misc/core/numbertext.h>

#include <algorithm>

PostingMachines::Built PostingMachines::BuildFromDefinition(const rovan::vxRovanMachDef& definition,
                                                            const PostingSettings& settings)
{
    vxMachDefReader::Request request{.identifier = settings.configuration.configuration};
    for (const vxRovanOperationDefines::Mounting& mounting : settings.mountings)
        request.mountings.emplace_back(mounting.mountPoint, mounting.object);
    const vxPostDefinitionRecord record = vxMachDefReader::Read(definition, request);
    return {record.machine, record.axisNames};
}

void PostingMachines::UpdatePostingData(const PostingSettings& settings)
{
    // Cleared first, so that each early return below leaves the holder without a machine instead
    // of with that of other settings.
    m_holder.SetPostingMachine(nullptr);
    m_holder.SetPostingAxisNames({});
    const auto& source = m_holder.GetPostingCopy();
    if (!source || source->GetNameMap().empty())
        return;
    // Entries are built from the definition, so another one makes all of them stale.
    if (m_source != source)
    {
        m_source = source;
        m_entries.clear();
    }
    const Built& built = Get(settings);
    if (!built.machine)
        return;
    m_holder.SetPostingMachine(built.machine->Clone()); // which the operation then turns to its needs
    m_holder.SetPostingAxisNames(built.axisNames);
}

const PostingMachines::Built& PostingMachines::Get(const PostingSettings& settings)
{
    const auto known = std::ranges::find(m_entries, settings, &Entry::settings);
    // A failed build is stored too, and so is tried and logged once per settings. The reference
    // holds only until m_entries changes again.
    return known != m_entries.end() ? known->built : m_entries.emplace_back(settings, Build(settings)).built;
}

/// Nobody needs a posting machine to simulate, so that none can be built is no error.
PostingMachines::Built PostingMachines::Build(const PostingSettings& settings) const
{
    constexpr char16_t Failure[] = u"No posting machine could be built: ";
    try
    {
        Built built = m_build(*m_source, settings);
        const auto isUnknown = [this](const misc::vxstring& name)
        { return !m_processor.GetObjectMap().contains(name); };
        // One axis that the processor doesn't know is enough to reject the whole machine.
        const auto unknown = std::ranges::find_if(built.axisNames, isUnknown);
        if (unknown == built.axisNames.end())
            return built;
        rovan::WriteToLog(Failure + (u"the machine has no axis " + *unknown));
    }
    catch (const misc::vxException& error)
    {
        rovan::WriteToLog(Failure + misc::ToString(error.GetErrorCode()) + u" " + error.GetMessageWithHistory());
    }
    catch (const std::exception& error)
    {
        rovan::WriteToLog(misc::vxstring(Failure) + error.what());
    }
    return {};
}
