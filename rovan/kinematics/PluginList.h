#pragma once

#include <rovan/machine/model/vxMachineKinematicsProcessorPlugin.h>

#include <cstdint>
#include <map>
#include <memory>
#include <utility>
#include <vector>

namespace rovan
{

/// Those who hear of a machine's moves, in the order in which they came. They may come and go while they are told.
class PluginList
{
public:
    using Plugin = misc::vxAutoPointer<vxMachineKinematicsProcessorPlugin>;
    using Position = std::uint32_t;
    using Plugins = std::map<Position, Plugin>;

    [[nodiscard]] const Plugins& Get() const noexcept { return *m_plugins; }

    Position Add(const Plugin& plugin)
    {
        Edit([&](Plugins& plugins) { plugins.emplace(++m_last, plugin); });
        return m_last;
    }

    void Remove(Position position)
    {
        Edit([&](Plugins& plugins) { plugins.erase(position); });
    }

    /// Only the first one, should it be in the list more than once.
    void Remove(const Plugin& plugin)
    {
        for (const auto& [position, other] : *m_plugins)
            if (other == plugin)
                return Remove(position);
    }

    void Clear() { Replace(std::make_unique<const Plugins>()); }

    /// Calls the function with each. Who is removed meanwhile is left out, and who is added isn't told yet.
    template <class Function>
    void Tell(Function function) const
    {
        if (m_plugins->empty())
            return;
        const Telling telling(*this);
        const Plugins& plugins = *m_plugins;
        for (const auto& [position, plugin] : plugins)
            if (m_plugins.get() == &plugins || m_plugins->contains(position))
                function(*plugin);
    }

private:
    /// While it lives, lists stay that others have taken the place of.
    class Telling
    {
    public:
        explicit Telling(const PluginList& list) noexcept : m_list(list) { ++m_list.m_tellings; }
        Telling(const Telling&) = delete;
        Telling& operator=(const Telling&) = delete;
        ~Telling()
        {
            if (--m_list.m_tellings == 0 && !m_list.m_former.empty())
                const auto gone = std::exchange(m_list.m_former, {}); // plug-ins may come back here when they go
        }

    private:
        const PluginList& m_list;
    };

    /// Whoever is just being told goes on with the list as it was.
    template <class Function>
    void Edit(Function function)
    {
        auto plugins = std::make_unique<Plugins>(*m_plugins);
        function(*plugins);
        Replace(std::move(plugins));
    }

    void Replace(std::unique_ptr<const Plugins> plugins)
    {
        std::unique_ptr<const Plugins> former = std::exchange(m_plugins, std::move(plugins));
        if (m_tellings > 0)
            m_former.push_back(std::move(former));
    }

    std::unique_ptr<const Plugins> m_plugins = std::make_unique<const Plugins>();
    Position m_last = 0;
    mutable unsigned m_tellings = 0;                              ///< under way, within each other
    mutable std::vector<std::unique_ptr<const Plugins>> m_former; ///< that somebody may still go through
};

} // namespace rovan
