/*
 * Finds mesh files and reads them into meshes that objects already share. Add gives each path one
 * entry and notes the order; ReadAll makes a command of every entry, lets a pool and the calling
 * thread work them off, and turns the earliest failure into one exception. The commands share
 * nothing but the stream and the index of the first failed file, as each writes to its own entry.
 */
#include <rovan/machine/v2xml/MeshLoader.h>

#include <rovan/errors/vxRovanMachDefSemanticException.h>
#include <rovan/machine/v2xml/ReadMesh.h>
#include <rovan/machine/v2xml/paths.h>

#include <misc/files/filesystem.h>
#include <misc/messages/codes.h>
#include <misc/threads/vxMTCommandPool.h>

#include <algorithm>
#include <atomic>

namespace rovan
{

/// Keeps its error for the thread that waits. Once a file has failed, those behind it needn't be read any more.
class MeshLoader::ReadCommand final : public vxMTCommand
{
public:
    ReadCommand(vxIMachineStream& stream, Entry& entry, std::size_t index, std::atomic<std::size_t>& firstFailed)
        : m_stream(stream), m_entry(entry), m_index(index), m_firstFailed(firstFailed)
    {
    }

    void Execute() override
    {
        // After file 2 has failed, files 3 and up are skipped, but 0 and 1 are still read: if one
        // of them fails too, it is the one to report.
        if (m_firstFailed < m_index)
            return;
        try
        {
            m_entry.file.colors = ReadMesh(m_stream, m_entry.file.path, *m_entry.file.mesh);
        }
        catch (const misc::vxException& error)
        {
            Fail(error.GetCopy(), true);
        }
        catch (const std::exception& error)
        {
            Fail(misc::MakeAutoPointer<misc::vxException>(0, error.what()), false);
        }
        catch (...) // a host's stream may raise anything
        {
            // There is no error object to keep, so ReadAll throws with an empty reason.
            Fail({}, false);
        }
    }

private:
    void Fail(const misc::vxAutoPointer<misc::vxException>& error, bool isKnownError)
    {
        m_entry.error = error;
        m_entry.isKnownError = isKnownError;
        std::size_t first = m_firstFailed;
        // Keeps the lowest index, whatever the order of failures: 5 and then 2 gives 2, as does 2
        // and then 5. A failed exchange loads the current value into first, so the comparison is
        // made anew.
        while (m_index < first && !m_firstFailed.compare_exchange_weak(first, m_index))
            ;
    }

    vxIMachineStream& m_stream;
    Entry& m_entry;
    std::size_t m_index;
    std::atomic<std::size_t>& m_firstFailed;
};

std::optional<misc::vxstring> MeshLoader::Find(const misc::vxstring& path) const
{
    return m_stream.FileExists(path) ? std::optional(GetExactName(path)) : FindBesideMachine(path);
}

std::optional<misc::vxstring> MeshLoader::FindBesideMachine(const misc::vxstring& fileName) const
{
    misc::vxFileName file(fileName, false);
    m_stream.ResolveFileName(file);
    const misc::vxstring resolved = file.GetFullPath();
    return m_stream.FileExists(resolved) ? std::optional(GetExactName(resolved)) : std::nullopt;
}

const MeshLoader::File& MeshLoader::Add(const misc::vxstring& path)
{
    const auto [entry, isNew] = m_entries.try_emplace(path);
    if (isNew)
    {
        entry->second.file = {path, MakeEmptyMesh(), {}};
        // Pointers into a std::map stay valid as it grows, so the order and the returned reference
        // can rely on them.
        m_order.push_back(&entry->second);
    }
    return entry->second.file;
}

void MeshLoader::ReadAll(vxIProgressHandlerBase* progress)
{
    constexpr std::size_t None = std::numeric_limits<std::size_t>::max();
    std::atomic<std::size_t> firstFailed = None;

    // This thread reads, too.
    const std::size_t threads = std::min<std::size_t>(std::thread::hardware_concurrency(), m_order.size());
    vxMTCommandPool pool(m_stream.AllowsParallelReading() && threads > 1 ? static_cast<unsigned>(threads - 1) : 0);
    for (std::size_t index = 0; index < m_order.size(); ++index)
        pool.AddCommand(std::make_unique<ReadCommand>(m_stream, *m_order[index], index, firstFailed));
    std::uint32_t told = 0;
    const auto tell = [&](vxMTCommandPool::Progress state)
    {
        if (progress == nullptr)
            return;
        told = state.done;
        progress->SetStepCount(state.added);
        progress->SetPos(state.done);
    };
    pool.WaitAll(tell);

    if (firstFailed == None)
    {
        // The other threads may have read the last files, or all of them, while nobody was told.
        if (const auto count = static_cast<std::uint32_t>(m_order.size()); told != count)
            tell({count, count});
        return;
    }
    // The pool has finished, so the index no longer changes and the entry's error is complete.
    const Entry& failed = *m_order[firstFailed];
    throw vxRovanMachDefSemanticException(failed.isKnownError ? codes::CantReadFile
                                                              : codes::CantReadFileForUnknownReason,
                                          misc::GetShownPath(failed.file.path),
                                          failed.error.Get());
}

} // namespace rovan
