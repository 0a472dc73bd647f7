#pragma once

#include <rovan/machine/model/vxMachineKinematicsProcessorPlugin.h>

#include <cstdint>
#include <map>
#include <memory>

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

    void Clear() { m_plugins = std::make_shared<const Plugins>(); }

    /// Calls the function with each. Who is removed meanwhile is left out, and who is added isn't told yet.
    template <class Function>
    void Tell(Function function) const
    {
        if (m_plugins->empty())
            return;
        const std::shared_ptr<const Plugins> plugins = m_plugins;
        for (const auto& [position, plugin] : *plugins)
            if (m_plugins == plugins || m_plugins->contains(position))
                function(*plugin);
    }

private:
    /// Whoever is just being told goes on with the list as it was.
    template <class Function>
    void Edit(Function function)
    {
        const auto plugins = std::make_shared<Plugins>(*m_plugins);
        function(*plugins);
        m_plugins = plugins;
    }

    std::shared_ptr<const Plugins> m_plugins = std::make_shared<const Plugins>();
    Position m_last = 0;
};

} // namespace rovan
