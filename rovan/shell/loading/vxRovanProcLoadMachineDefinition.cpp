/*
 * Reads a machine definition from a stream and reports progress, warnings and errors on the way.
 * Run hands this object to the loading object it was made with, while Load does the reading itself
 * and keeps definition and warnings for the getters. Reading errors of the kinds caught leave Load
 * as a misc::vxException with the full text.
 */
#include <rovan/shell/loading/vxRovanProcLoadMachineDefinition.h>

#include <rovan/errors/vxRovanDefaultExceptionHandler.h>
#include <rovan/messages/applicationlog.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/shell/loading/MachineLoading.h>

#include <misc/messages/codes.h>

namespace
{

void Tell(vxIProgressDialogHandler* progress, unsigned int message)
{
    if (progress != nullptr)
        progress->SetInfo(rovan::Messages::GetMsg(u"vxRovan", message));
}

// Keeps the error's code but swaps its text for the one given.
[[noreturn]] void Fail(const misc::vxException& error, const misc::vxstring& text)
{
    rovan::WriteToLog(u"vxRovanProcLoadMachineDefinition::after FinishProc");
    throw misc::vxException(error.GetErrorCode(), text);
}

} // namespace

std::int32_t vxRovanProcLoadMachineDefinition::Run(vxIProgressDialogHandler* handler)
{
    constexpr unsigned int Start = 173;
    // Set before the call, since the loading gets this object and can ask it for the handler.
    m_progress = handler;
    Tell(handler, Start);
    // Needs a loading object. Errors come as exceptions, as the result is 0 in any case.
    m_loading->LoadMachineDefinition(*this);
    return 0;
}

void vxRovanProcLoadMachineDefinition::Load(bool useStlColor, const misc::vxstring& geometriesFolder,
                                            vxIProgressDialogHandler* progress)
{
    constexpr unsigned int Reading = 172;
    constexpr unsigned int Done = 167;
    Tell(progress, Reading);
    rovan::WriteToLog(u"vxRovanProcLoadMachineDefinition::before CreateMachineDefinition");
    try
    {
        rovan::vxV2XMLReader reader(m_stream, progress);
        const auto definition = reader.Read({.useSTLColors = useStlColor, .meshFolder = geometriesFolder});
        rovan::WriteToLog(u"vxRovanProcLoadMachineDefinition::after CreateMachineDefinition");
        rovan::WriteToLog(u"vxRovanProcLoadMachineDefinition::after AddAllCollCheck");
        WarnOfStarts(reader.GetAxesOutsideLimits());
        m_warnings = reader.GetWarnings();
        // Assigned last, so a failed first read leaves IsLoaded false.
        m_definition = definition;
    }
    catch (const rovan::vxRovanMachDefException& error)
    {
        Fail(error, exceptions::vxRovanDefaultExceptionHandler::BuildCompleteErrorMessage(error));
    }
    catch (const misc::vxException& error)
    {
        Fail(error, error.GetMessageWithHistory());
    }
    Tell(progress, Done);
    rovan::WriteToLog(u"vxRovanProcLoadMachineDefinition::after SetInfo");
}

void vxRovanProcLoadMachineDefinition::WarnOfStarts(const std::vector<misc::vxstring>& axes) const
{
    if (axes.empty())
        return;
    exceptions::vxRovanException::MessageBits bits = {
        {codes::InitialAxisValue, u"The initial value for axis: "}, {0, u" "}, {0, axes.front()}};
    // The first axis is in the list already, so a comma goes before each further one: X and Y give
    // X,Y.
    for (std::size_t i = 1; i < axes.size(); ++i)
    {
        bits.emplace_back(0, u",");
        bits.emplace_back(0, axes[i]);
    }
    bits.emplace_back(0, u" ");
    bits.emplace_back(codes::OutsideAxisLimits,
                      u"is not within the axis limits. This may influence your simulation in some situations.");
    const misc::vxstring text = exceptions::vxRovanException(codes::InitialAxisValue, bits).GetMessage();
    // Without a loading object the user isn't to be disturbed, so the text goes to the log alone.
    if (m_loading != nullptr)
        rovan::Messages::DisplayWarning(text);
    else
        rovan::WriteToLog(text);
}
