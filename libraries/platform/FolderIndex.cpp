/*
 * Finds how a folder really spells a name, whatever its case. For absolute paths FindIgnoringCase
 * asks a table of indices, shared under a mutex, where an index serves until the folder's state
 * differs from the one it was built with. Relative paths and folders changed a moment ago are read
 * afresh by Search, which picks the same name as an index would.
 */
#include <platform/FolderIndex.h>

#include <platform/lasting.h>
#include <platform/text.h>

#include <dirent.h>
#include <map>
#include <memory>
#include <mutex>

namespace platform
{
namespace
{

template <class Function>
void ForEachName(const std::string& folder, Function function)
{
    const std::unique_ptr<DIR, int (*)(DIR*)> entries(opendir(folder.c_str()), closedir);
    while (const dirent* const entry = entries ? readdir(entries.get()) : nullptr)
        function(std::string_view(entry->d_name));
}

/// Nothing for a folder that has changed just now, or that doesn't tell when.
std::optional<FileState> GetSettledState(const std::string& folder)
{
    // The clock is read first, so a change between these two lines makes the folder look younger,
    // and it is refused.
    const std::chrono::nanoseconds now = std::chrono::system_clock::now().time_since_epoch();
    const std::optional<FileState> state = FileState::Get(folder);
    const bool isSettled = state && state->changeTime.count() != 0 && state->IsSettled(now);
    return isSettled ? state : std::nullopt;
}

/// Reads the folder for this one name.
std::string Search(const std::string& folder, std::string_view name)
{
    const std::u16string wanted = DecodeText(name);
    std::string best;
    const auto compare = [&](std::string_view candidate)
    {
        if (EqualsIgnoringCase(DecodeText(candidate), wanted) && (best.empty() || candidate < best))
            best = candidate;
    };
    ForEachName(folder, compare);
    return best;
}

class Indices
{
public:
    /// Null for a folder that changes too often.
    std::shared_ptr<const FolderIndex> Get(const std::string& folder)
    {
        constexpr std::size_t MostFolders = 16;
        const std::lock_guard lock(m_mutex);
        if (const auto known = m_indices.find(folder); known != m_indices.end() && known->second->IsCurrent())
            return known->second;
        if (!GetSettledState(folder))
            return nullptr;
        // Dropping all indices bounds the table; callers keep theirs alive through the shared
        // pointer.
        if (m_indices.size() >= MostFolders)
            m_indices.clear();
        return m_indices.insert_or_assign(folder, std::make_shared<const FolderIndex>(folder)).first->second;
    }

private:
    std::mutex m_mutex;
    std::map<std::string, std::shared_ptr<const FolderIndex>> m_indices;
};

} // namespace

// The state is taken before the names are read, so a change during the reading leaves an outdated
// state here, and IsCurrent turns false.
FolderIndex::FolderIndex(std::string folder) : m_folder(std::move(folder)), m_state(GetSettledState(m_folder))
{
    const auto add = [this](std::string_view name)
    {
        std::string& known = m_names[ToLower(DecodeText(name))];
        // Of "B.txt" and "b.txt" the first stays, as 'B' is 0x42 and 'b' 0x62, in whatever order
        // the folder lists them.
        if (known.empty() || name < known)
            known = name;
    };
    ForEachName(m_folder, add);
}

std::string FolderIndex::Find(std::string_view name) const
{
    const auto found = m_names.find(ToLower(DecodeText(name)));
    return found == m_names.end() ? std::string() : found->second;
}

bool FolderIndex::IsCurrent() const
{
    // A folder that is gone has no state, which equals no stored one.
    return m_state && FileState::Get(m_folder) == m_state;
}

std::string FindIgnoringCase(const std::string& folder, std::string_view name)
{
    const std::string path = folder.empty() ? "./" : folder;
    const bool isAbsolute = path.starts_with('/'); // others lead elsewhere when the process changes its folder
    const std::shared_ptr<const FolderIndex> index = isAbsolute ? GetLasting<Indices>().Get(path) : nullptr;
    return index ? index->Find(name) : Search(path, name);
}

} // namespace platform
