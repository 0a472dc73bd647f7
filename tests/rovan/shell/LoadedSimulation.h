/*
 * Loads machine definitions with only the parts that this needs, and records what it sets off.
 * Load runs the loading procedure on a file, and MachineLoading works with the holder, the
 * processor, the dispatcher and the witness. The witness is both the machine's user and a handler
 * at the dispatcher, so calls of both kinds end up in one string, in the order in which they came.
 */
#pragma once

#include <rovan/notify/vxRovanNotificationDispatcher.h>
#include <rovan/shell/loading/MachineLoading.h>
#include <rovan/shell/loading/vxRovanProcLoadMachineDefinition.h>

#include <functional>
#include <string>

namespace tests
{

/// Writes down in short words what the machine's user and the notification handlers hear.
class Witness final : public MachineUser, public vxRovanPluginNotificationHandler
{
public:
    void UnloadSimulation() override { Hear("unload"); }
    void ForgetMachine() override { Hear("forget"); }
    [[nodiscard]] bool ChecksCollisions() const override { return true; }
    void TakeCollisionGroups(const Definition& /*machine*/) override { Hear("collisions"); }
    void OnMachineLoaded(AxisValues& values) override
    {
        // The values come by reference, so what is written here goes back to the caller. Axes that
        // starts doesn't name keep their value.
        Hear("start");
        for (auto& [name, value] : values)
            if (const auto start = starts.find(name); start != starts.end())
                value = start->second;
    }
    void AdoptMachine() override
    {
        // Written down before fail runs, so the word is in the record even when fail throws.
        Hear("adopt");
        if (fail)
            fail();
    }

    void OnMeshReplaced(rovan::mkdPolygonalGeometry& /*part*/, bool hadShape) override
    {
        Hear(hadShape ? "reshaped" : "shaped");
    }

    // Square brackets set these notifications apart from the calls to the machine's user.
    void OnToolPathInvalidated() override { Hear("[no toolpath]"); }
    void OnMachineDefinitionInvalidated() override { Hear("[no machine]"); }
    void OnNewMachineDefinitionLoaded() override { Hear("[new machine]"); }
    // This bracket is closed by the word for the end, so whatever is heard in between reads as
    // part of the process, as in "[begin unload end]".
    void OnInternalProcessStarted() override { Hear("[begin"); }
    void OnInternalProcessEnded() override { Hear("end]"); }

    // Empties the record, so each call gives only what was heard since the one before.
    std::string Take() { return std::exchange(m_heard, {}); }

    std::map<misc::vxstring, double> starts; ///< where a script lets axes start
    std::function<void()> fail;

private:
    void Hear(const char* word) { m_heard += (m_heard.empty() ? "" : " ") + std::string(word); }

    std::string m_heard;
};

/// As much of a simulation as a machine needs.
struct LoadedSimulation
{
    // The dispatcher gets a pointer to a member, which it must not delete.
    LoadedSimulation() { dispatcher.AddHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&witness)); }

    void Load(const misc::vxstring& path)
    {
        // Stream and procedure last for this call only, while loading and holder stay. A second
        // Load therefore meets the machine of the first.
        vxIMachineStream stream(path);
        vxRovanProcLoadMachineDefinition(stream, &loading).Run(nullptr);
    }

    // Needs a machine in the holder, as the pointer is dereferenced without a check.
    [[nodiscard]] const rovan::vxRovanMachDef& GetMachine() const { return *holder.GetMachineDefinition(); }

    // Comes before the dispatcher and the loading, which point to it, and so is destroyed after
    // them.
    Witness witness;
    vxRovanNotificationDispatcher dispatcher;
    vxRovanMachineDefinitionHolder holder;
    rovan::vxMachineKinematicsProcessor processor{true};
    MachineLoading loading{{holder, processor, dispatcher, &witness}};
};

} // namespace tests
