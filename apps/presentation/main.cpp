// Shows a job to somebody who has nothing of ours: a presentation is a program that carries this one, the component,
// the machine and the job. vxRovanFacade::SaveAsExe writes it.
//
//   vxRovanPresentation [--check [part.stl]] [folder]
//
// The folder is that of an unpacked presentation; without it, that of this program. With --check nobody watches: the
// simulation runs to its end, and the program tells what it has found, and saves what is left of the stock. The exit
// code is 0 only when nothing goes wrong.

#include <apps/presentation/Findings.h>
#include <apps/presentation/Presentation.h>

#include <rovan/messages/vxRovanUtils.h>
#include <rovan/settings/vxRovanIniParams.h>
#include <rovan/verification/vxIRovanVerification.h>

#include <platform/messages.h>

#include <cstdio>
#include <exception>
#include <span>
#include <stdexcept>
#include <string_view>

namespace
{

struct Task
{
    bool isCheck = false;
    std::string part; ///< the file for what is left of the stock; empty for none
    misc::vxstring presentation;
};

misc::vxstring FindPresentation(const misc::vxstring& folder)
{
    return folder + u"\\vxRovanPresentation.bin";
}

Task ReadArguments(std::span<char*> arguments)
{
    Task task;
    const auto take = [&arguments]
    {
        const std::string argument = arguments.front();
        arguments = arguments.subspan(1);
        return argument;
    };
    if (!arguments.empty() && std::string_view(arguments.front()) == "--check")
    {
        take();
        task.isCheck = true;
        if (!arguments.empty() && std::string_view(arguments.front()).ends_with(".stl"))
            task.part = take();
    }
    if (!arguments.empty() && *arguments.front() == '-')
        throw std::invalid_argument(take() + " isn't known. Usage: [--check [part.stl]] [folder]");
    task.presentation =
        FindPresentation(arguments.empty() ? vxRovanIniParams::GetExecutablesDirectory() : misc::vxstring(take()));
    return task;
}

/// @returns whether nothing has gone wrong
bool Check(const Task& task)
{
    constexpr double Tolerance = 0.02; // of the saved part, in mm
    vxRovanStartUpParams params;
    vxRovanFacade::ReadPresentationParamsBinFile(task.presentation, params);
    misc::vxFileName file(task.presentation, false);

    struct Listening final : vxRovanFacade::vxRovanFacadeLoadNotifier
    {
        void OnFacadeCreated(vxRovanFacade* facade) override
        {
            findings = misc::MakeAutoPointer<Findings>(*facade);
            facade->RegisterNotificationHandler(findings);
        }

        misc::vxAutoPointer<Findings> findings;
    } listening;
    vxRovanFacade& simulation = *vxRovanFacade::CreatePresentationFacade(0, file, 0, &listening, params, nullptr);
    simulation.SetSimulationMetrics(vxRovanFacade::Metrics::MoveBased); // as fast as it goes
    simulation.RunSimulation(false);
    while (simulation.GetSimulationStatus() == vxRovanSimulationStatus::Running)
    {
        platform::WaitForMessages();
        platform::HandleMessages();
    }
    if (!task.part.empty())
        simulation.GetVerificationService()->ExportStocks(task.part, Tolerance);
    const Findings& findings = *listening.findings;
    std::printf("The simulation has %s. Faults: %zu\n",
                findings.HasEnded() ? "run to its end" : "stopped before its end",
                findings.CountFaults());
    return findings.HasEnded() && findings.CountFaults() == 0;
}

int Fail(const misc::vxstring& reason, bool isWatched)
{
    std::fprintf(stderr, "vxRovanPresentation: %s\n", reason.ToAscii().c_str());
    if (isWatched)
        vxRovanUtils::vxMessageBox(reason);
    return 2;
}

} // namespace

int main(int argc, char** argv)
{
    bool isWatched = false; // who gives wrong arguments sits at a terminal
    try
    {
        const Task task = ReadArguments({argv + 1, argv + argc});
        isWatched = !task.isCheck;
        const bool isClean = task.isCheck ? Check(task) : (Presentation(task.presentation).Show(), true);
        vxRovanFacade::Destroy();
        return isClean ? 0 : 1;
    }
    catch (const misc::vxException& error) // what the component raises; it is no std::exception
    {
        return Fail(error.GetMessageWithHistory(), isWatched);
    }
    catch (const std::exception& error)
    {
        return Fail(misc::vxstring(error.what()), isWatched);
    }
}
