/*
 * Replaces a known placeholder by a text for an external tool: the kind of machining, or the path
 * of a report or picture that is made on the spot. FillPlaceholder looks the text up in one table
 * and calls the function beside it. Nothing is kept between calls, so asking twice for a picture
 * makes two files.
 */
#include <rovan/tools/placeholders.h>

#include <rovan/messages/vxIProgressDialogHandler.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/report/vxRovanSimulationReportXMLWriter.h>
#include <rovan/shell/vxRovanShell.h>
#include <rovan/tools/toolpictures.h>

#include <cadcam/tools/queries/vxToolTypes.h>

#include <misc/files/filesystem.h>

#include <algorithm>

namespace externalTools
{
namespace
{

/// The kind of machining: that of the tools.
misc::vxstring GetMode(const DescribedSimulation& simulation)
{
    // An entry without a tool counts as not turning.
    const auto turns = [](const vxRovanToolData& tool)
    { return tool.tool && cadcam::vxToolTypes::IsTurningTool(*tool.tool); };
    const auto hasTurned = [&](const auto& operation) { return std::ranges::any_of(operation->tools, turns); };
    const auto programme = simulation.shell.GetProgramme();
    // One turning tool in any operation is enough for TURN. A programme without operations or
    // tools is MILL.
    return std::ranges::any_of(programme->GetOperations(), hasTurned) ? u"TURN" : u"MILL";
}

misc::vxstring WriteReport(const DescribedSimulation& simulation)
{
    constexpr std::uint32_t Writing = 163;
    // Made before the dialog is reset below, because both steps report to the same dialog.
    const auto report = simulation.createReport(simulation.progress);
    if (simulation.progress != nullptr)
    {
        simulation.progress->Reset();
        simulation.progress->SetInfo(rovan::Messages::GetMsg(u"vxRovan", Writing));
    }
    const misc::vxstring file = misc::CreateSecretTempFile();
    if (report)
        rovan::vxRovanSimulationReportXMLWriter(file, *report).Write();
    return misc::GetShownPath(file);
}

// The picture is a template argument, so that each instance has the plain signature that the table
// needs. The call inside has two arguments and so reaches the function of toolpictures.h, not this
// template.
template <const ToolPicture& Picture>
misc::vxstring TakePicture(const DescribedSimulation& simulation)
{
    return misc::GetShownPath(TakePicture(Picture, simulation));
}

struct Placeholder
{
    std::u16string_view text;
    misc::vxstring (*fill)(const DescribedSimulation&);
};

// A new placeholder needs just a line here. Texts include their percent signs.
constexpr Placeholder placeholders[] = {
    {u"%xmlreport%", WriteReport},
    {u"%mode%", GetMode},
    {u"%isoviewpic%", TakePicture<IsoView>},
    {u"%topviewpic%", TakePicture<TopView>},
    {u"%frontviewpic%", TakePicture<FrontView>},
    {u"%sideviewpic%", TakePicture<SideView>},
    {u"%isoturnviewpic%", TakePicture<IsoTurnView>},
    {u"%cutturnviewpic%", TakePicture<CutTurnView>},
};

} // namespace

std::optional<misc::vxstring> FillPlaceholder(const misc::vxstring& placeholder, const DescribedSimulation& simulation)
{
    // The whole text has to match, case included: "%mode%" is found, while "%MODE%" or "mode" is
    // unknown.
    const auto* const found = std::ranges::find(placeholders, placeholder.View(), &Placeholder::text);
    if (found == std::end(placeholders))
        return std::nullopt;
    return found->fill(simulation);
}

} // namespace externalTools
