#pragma once

#include <platform/file.h>

#include <array>
#include <chrono>
#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>

namespace platform
{

/// What a path led to at one moment, in a form that shows each later change, whoever makes it.
class FileVersion
{
public:
    explicit FileVersion(std::u16string_view path);

    [[nodiscard]] bool Exists() const noexcept { return m_states[0].has_value(); }

    /// Whether what was read after this object was made is still what a reader would get.
    /// False, too, while the file is so young that another change could leave no trace.
    [[nodiscard]] bool IsSurelyCurrent() const;

private:
    struct State
    {
        std::uint64_t device;
        std::uint64_t node;
        std::uint64_t size;
        std::chrono::nanoseconds changeTime; ///< of any kind of change; nobody can set it back
        bool operator==(const State&) const = default;
    };
    using States = std::array<std::optional<State>, 2>;

    static std::optional<State> GetState(const std::string& systemPath);
    static bool IsSettled(const State& state, std::chrono::nanoseconds now);
    [[nodiscard]] States GetStates() const;

    std::string m_exactPath;
    std::string m_foundPath; ///< of a file whose name differs in case
    States m_states;
    bool m_isSettled;
};

/// Keeps what was made of the bytes of files for as long as the files stay as they are.
///
/// Any thread may ask. Whoever asks after a change, by whichever process, gets the file as changed.
template <class Content>
class FileCache
{
public:
    /// Null when there is no such file.
    /// @throws std::system_error when it can't be read, and whatever the content's constructor throws
    [[nodiscard]] std::shared_ptr<const Content> Get(std::u16string_view path)
    {
        const std::shared_ptr<const Entry> known = Find(path);
        if (known && known->version.IsSurelyCurrent())
            return known->content;

        Entry entry{FileVersion(path), {}, nullptr};
        if (entry.version.Exists())
        {
            entry.bytes = ReadFile(path);
            const bool isSame = known && known->content && known->bytes == entry.bytes;
            entry.content = isSame ? known->content : std::make_shared<const Content>(entry.bytes);
        }
        const std::shared_ptr<const Content> content = entry.content;
        Keep(path, std::make_shared<const Entry>(std::move(entry)));
        return content;
    }

private:
    struct Entry
    {
        FileVersion version;
        std::string bytes;
        std::shared_ptr<const Content> content;
    };

    std::shared_ptr<const Entry> Find(std::u16string_view path)
    {
        const std::scoped_lock lock(m_mutex);
        const auto found = m_entries.find(path);
        return found == m_entries.end() ? nullptr : found->second;
    }

    void Keep(std::u16string_view path, std::shared_ptr<const Entry> entry)
    {
        constexpr std::size_t MaximumFiles = 64;
        const std::scoped_lock lock(m_mutex);
        if (m_entries.size() >= MaximumFiles)
            m_entries.clear();
        m_entries.insert_or_assign(std::u16string(path), std::move(entry));
    }

    std::mutex m_mutex;
    std::map<std::u16string, std::shared_ptr<const Entry>, std::less<>> m_entries;
};

} // namespace platform
