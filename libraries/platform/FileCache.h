#pragma once

#include <platform/FileState.h>

#include <array>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>

namespace platform
{

/// What a reader of a path got at one moment, with what shows each later change, whoever makes it.
class FileSnapshot
{
public:
    /// @throws std::system_error when there is a file that can't be read
    explicit FileSnapshot(std::u16string_view path);

    /// Nothing when there is no such file, or none in a folder where this user may look.
    [[nodiscard]] const std::optional<std::string>& GetBytes() const noexcept { return m_bytes; }

    /// Whether a reader would still get the same.
    /// False, too, while the file is so young that another change could leave no trace.
    [[nodiscard]] bool IsSurelyCurrent() const;

private:
    using States = std::array<std::optional<FileState>, 2>;

    [[nodiscard]] std::optional<FileState> Read(const std::string& systemPath);
    [[nodiscard]] States GetStates() const;

    std::string m_exactPath;
    std::string m_foundPath; ///< of a file whose name differs in case
    States m_states;
    bool m_isSettled;
    std::optional<std::string> m_bytes;
};

/// Keeps what was made of the bytes of files for as long as the files stay as they are.
///
/// Any thread may ask. Whoever asks after a change, by whichever process, gets the file as changed; only what another
/// computer changes may reach a network's file system late.
template <class Content>
class FileCache
{
public:
    /// Null when there is no such file.
    /// @throws std::system_error when it can't be read, and whatever the content's constructor throws
    [[nodiscard]] std::shared_ptr<const Content> Get(std::u16string_view path)
    {
        const std::shared_ptr<const Entry> known = Find(path);
        return known && known->file.IsSurelyCurrent() ? known->content : Read(path, known.get());
    }

    /// The same for who is about to change the file: also with what other computers have changed.
    [[nodiscard]] std::shared_ptr<const Content> GetLatest(std::u16string_view path)
    {
        return Read(path, Find(path).get());
    }

private:
    struct Entry
    {
        FileSnapshot file;
        std::shared_ptr<const Content> content;
    };

    std::shared_ptr<const Content> Read(std::u16string_view path, const Entry* known)
    {
        Entry entry{FileSnapshot(path), nullptr};
        if (const auto& bytes = entry.file.GetBytes())
        {
            const bool isSame = known != nullptr && known->file.GetBytes() == bytes;
            entry.content = isSame ? known->content : std::make_shared<const Content>(*bytes);
        }
        const std::shared_ptr<const Content> content = entry.content;
        Keep(path, std::make_shared<const Entry>(std::move(entry)));
        return content;
    }

    std::shared_ptr<const Entry> Find(std::u16string_view path)
    {
        const std::lock_guard lock(m_mutex);
        const auto found = m_entries.find(path);
        return found == m_entries.end() ? nullptr : found->second;
    }

    void Keep(std::u16string_view path, std::shared_ptr<const Entry> entry)
    {
        constexpr std::size_t MaximumFiles = 64;
        const std::lock_guard lock(m_mutex);
        if (m_entries.size() >= MaximumFiles)
            m_entries.clear();
        m_entries.insert_or_assign(std::u16string(path), std::move(entry));
    }

    std::mutex m_mutex;
    std::map<std::u16string, std::shared_ptr<const Entry>, std::less<>> m_entries;
};

} // namespace platform
