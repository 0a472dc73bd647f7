/*
 * Reads a job, either from a saved simulation or from a text with one instruction on each line.
 * For a text, the machine is read first, since its axes, units and tool mount decide what the
 * lines may say. A reader then collects tool, axes and moves, and makes an operation of them when
 * the next one begins or the text ends. Errors in a line are thrown again with the file and the
 * number of the line.
 */
#include "Programme.h"

#include <rovan/machine/model/mkdCoordinateTransform.h>
#include <rovan/machine/v2xml/vxV2XMLReader.h>
#include <rovan/simulationfile/vxRovanSerializationServices.h>

#include <cadcam/tools/revolved/vxDrill.h>
#include <cadcam/tools/revolved/vxEndMill.h>
#include <cadcam/tools/revolved/vxSpherMill.h>
#include <cadcam/tools/special/vxWireTool.h>
#include <cadcam/tools/turning/vxDiamondTurningTool.h>

#include <cmath>
#include <fstream>
#include <numbers>
#include <optional>
#include <set>
#include <sstream>
#include <stdexcept>
#include <string_view>
#include <utility>

namespace
{

using Matrix = cadcam::vxMatrix<double, 4, 4>;
using Tool = misc::vxAutoPointer<cadcam::vxTool>;
using Units = measures::vxUnitsFactory::Units;

/// What a programme has to know of its machine.
struct Machine
{
    Units units; ///< also those of the programme
    /// The end of the spindle, as seen from the axis that carries the tools. docs/machine-files.md tells of it.
    std::optional<Matrix> toolMount;
    std::set<misc::vxstring> axes;
};

// Meshes and collision checks are left out, as just names, units and one matrix are wanted.
Machine ReadMachine(const char* fileName)
{
    vxIMachineStream files(fileName);
    const auto definition = rovan::vxV2XMLReader(files).Read({.loadMeshes = false, .skipCollisionChecks = true});
    const auto& objects = definition->GetNameMap();
    Machine machine{.units = definition->GetUnits(), .toolMount = {}, .axes = {}};
    // Both objects are needed: the matrix comes from the first, and the operations later place the
    // second. If either is missing the mount stays empty, and TakeTool decides whether that
    // matters.
    if (objects.contains("tool_mount") && objects.contains("tool_transform"))
        machine.toolMount = Matrix(
            definition->GetObject<const rovan::mkdCoordinateTransform>("tool_mount", objects)->GetInitialMatrix());
    definition->ForEachObject([&](const auto& axis) { machine.axes.insert(axis->GetName()); },
                              rovan::mkdObjectType::TranslationalAxis | rovan::mkdObjectType::RotationalAxis);
    return machine;
}

/// All up to the first word.
std::vector<double> ReadNumbers(std::istream& line)
{
    // The failed reading that ends the loop also leaves the stream failed, so nothing more can be
    // read from the line. That is why ReadTool takes the kind of the tool before the sizes.
    std::vector<double> numbers;
    for (double number = 0; line >> number;)
        numbers.push_back(number);
    return numbers;
}

Tool ReadTool(std::istream& line, Units units)
{
    std::string kind;
    line >> kind;
    const std::vector<double> sizes = ReadNumbers(line);
    // Sizes after this word are read but not used.
    if (kind == "insert") // with the holder that such inserts usually have
    {
        const auto insert = misc::MakeAutoPointer<cadcam::vxDiamondTurningTool>(measures::vxUnitsFactory::Metric);
        const Tool tool = cadcam::vxEnrichedTool(insert).GetTool();
        tool->SetUnits(units);
        return tool;
    }
    // A wire with another number of sizes goes on to the checks below, which refuse it.
    if (kind == "wire" && sizes.size() == 2)
        return misc::MakeAutoPointer<cadcam::vxWireTool>(sizes[0], sizes[1], units, true);
    if (sizes.size() != 5)
        throw std::invalid_argument("a mill or drill has five sizes");

    // The first three sizes are the diameter, the length of the flutes and that of the shoulder;
    // the last two make the holder.
    const cadcam::vxHolderDefinition holder(sizes[3], sizes[4], units);
    const cadcam::MillBody body{sizes[0], sizes[1], sizes[2], holder, cadcam::vxArborDefinition(units), units};
    if (kind == "endmill")
        return misc::MakeAutoPointer<cadcam::vxEndMill>(body);
    if (kind == "ballmill")
        return misc::MakeAutoPointer<cadcam::vxSpherMill>(body);
    if (kind == "drill")
        return misc::MakeAutoPointer<cadcam::vxDrill>(body, 118);
    throw std::invalid_argument("no such tool: " + kind);
}

vxEnrichedPostedMove ReadMove(std::istream& line, std::size_t axisCount, bool isRapid)
{
    const std::vector<double> numbers = ReadNumbers(line);
    // With two axes, "feed 0.5 10 20" gives 0.5 seconds and the values 10 and 20. One number more
    // or less is refused, because the values would no longer belong to the right axes.
    if (numbers.size() != axisCount + 1)
        throw std::invalid_argument("a move has its seconds and a value for each axis");
    vxEnrichedPostedMove move(axisCount);
    move.SetRapid(isRapid);
    move.SetTime(static_cast<float>(numbers[0]));
    for (std::size_t axis = 0; axis < axisCount; ++axis)
        move.SetAxisValue(axis, static_cast<float>(numbers[axis + 1]));
    return move;
}

/// Makes an operation of what the lines have said when the next one begins.
class Reader
{
public:
    explicit Reader(Machine machine) : m_machine(std::move(machine)) {}

    // The first word decides what the rest of the line means. A line without any word, such as an
    // empty one, does nothing.
    void ReadLine(std::istream& line)
    {
        std::string word;
        line >> word;
        // These settings are read when the operation is finished, not when a move is. Changing
        // them after the first move would change the moves before it as well.
        if (!m_moves->empty() && (word == "tool" || word == "turn" || word == "turning" || word == "axes"))
            throw std::invalid_argument(word + " holds for a whole operation: begin another one first");
        if (word == "operation")
        {
            // Must come before the new number and title are read, as the operation before still
            // needs its own.
            FinishOperation();
            // Skipping the blanks lets the title of "operation 10 Mill a slot" begin with its
            // first letter.
            line >> m_number >> std::ws;
            std::getline(line, m_title);
        }
        else if (word == "tool")
            TakeTool(ReadTool(line, m_machine.units));
        else if (word == "turn")
            m_turn = ReadNumbers(line).at(0) * std::numbers::pi / 180;
        else if (word == "turning")
            m_isWorkTurning = true;
        else if (word == "axes")
            TakeAxes(line);
        else if (word == "rapid" || word == "feed")
        {
            // So an operation that has moves also has a tool, on which FinishOperation and
            // PlaceTool rely.
            if (!m_tool)
                throw std::invalid_argument("a move needs a tool");
            m_moves->push_back(ReadMove(line, m_axes.size(), word == "rapid"));
        }
        else if (!word.empty())
            throw std::invalid_argument("unknown word: " + word);
    }

    /// The names of tools and transforms are those of the machine's objects.
    void FinishOperation()
    {
        // The first "operation" line finds no moves yet and makes nothing. Tool, turn, axes and
        // turning stay in force for the operations that follow, until other lines change them.
        if (m_moves->empty())
            return;
        operations.emplace_back(
            "",
            m_axes,
            vxRovanCADCAMInputOperation::Tools{cadcam::vxEnrichedTool(m_tool, "tool", m_toolNumber)},
            PlaceTool(),
            m_moves,
            m_title,
            m_number);
        // Applies to the operation just added, so it has to follow the lines above.
        if (m_isWorkTurning)
            operations.back().SetStockTurningSpindleMode("", vxRovanOperationDefines::TurningSpindleMode::Turning);
        // A new path, instead of emptying the old one, which has been handed to the operation.
        m_moves = misc::MakeAutoPointer<cadcam::vxEnrichedPostedTP>();
    }

    vxRovanOperationsProgramme::Operations operations;

private:
    [[nodiscard]] bool IsWire() const { return dynamic_cast<const cadcam::vxWireTool*>(m_tool.Get()) != nullptr; }

    // The tool is stored before the check, because IsWire looks at the stored one. A wire needs no
    // mount. For the others this check is what allows PlaceTool to use the mount without asking
    // again.
    void TakeTool(const Tool& tool)
    {
        m_tool = tool;
        ++m_toolNumber;
        if (!m_machine.toolMount && !IsWire())
            throw std::invalid_argument("the machine needs a \"tool_mount\" and a \"tool_transform\" for its tools");
    }

    /// A programme for another machine may name some that this one hasn't.
    void TakeAxes(std::istream& line)
    {
        // A new line replaces the axes of the one before and doesn't add to them.
        m_axes.clear();
        // A name is added after the body of the loop has accepted it, so the list holds just axes
        // that the machine has.
        for (std::string name; line >> name; m_axes.push_back(name))
            if (!m_machine.axes.contains(name))
            {
                std::string problem = "the machine has no axis " + name + ". Its axes are";
                for (const misc::vxstring& axis : m_machine.axes)
                    problem += " " + axis.ToAscii();
                throw std::invalid_argument(problem);
            }
    }

    /// The tool's own coordinates begin at its tip, which hangs below the mount by the length of the tool.
    [[nodiscard]] vxRovanCADCAMInputOperation::Transforms PlaceTool() const
    {
        if (IsWire())
            return {}; // it hangs between the guides
        // As the tip is at zero, the highest z of the whole tool, holder included, is its length.
        const double length = m_tool->GetBoundingBox(cadcam::ToolParts::All).max.z;
        const double s = std::sin(m_turn);
        const double c = std::cos(m_turn);
        // Written row by row: a turn about z, with the way down to the tip in the last column. For
        // a turn of 90 degrees and a length of 100, s is 1 and c is 0, so the tool's x points
        // along the mount's y and the tip lies at (0, 0, -100).
        const Matrix tip({c, -s, 0, 0, s, c, 0, 0, 0, 0, 1, -length, 0, 0, 0, 1});
        // The mount stands on the left, so that turn and length count in its frame and not in that
        // of the axis.
        return {{"tool_transform", Matrix::Multiply(*m_machine.toolMount, tip)}};
    }

    const Machine m_machine;
    std::int32_t m_number = 0;
    std::string m_title;
    Tool m_tool;
    // Counts the "tool" lines, so the first tool gets number 1. Operations that share a line share
    // its number.
    std::uint32_t m_toolNumber = 0;
    double m_turn = 0; ///< about its axis, in radians
    bool m_isWorkTurning = false;
    std::vector<misc::vxstring> m_axes;
    vxRovanCADCAMInputOperation::Toolpath m_moves = misc::MakeAutoPointer<cadcam::vxEnrichedPostedTP>();
};

} // namespace

vxRovanOperationsProgramme ReadProgramme(const char* fileName, const char* machineFile)
{
    const Machine machine = ReadMachine(machineFile);
    Reader reader(machine);
    std::ifstream file(fileName);
    if (!file)
        throw std::invalid_argument(std::string("can't read ") + fileName);
    int number = 0;
    for (std::string text; std::getline(file, text);)
    {
        ++number;
        // What follows a # is a remark. Without one, find gives npos and the whole line is kept.
        std::istringstream line(text.substr(0, text.find('#')));
        // Reads like "job.txt:12: " in front of the message; lines count from 1, empty ones
        // included.
        const std::string place = fileName + (":" + std::to_string(number)) + ": ";
        try
        {
            reader.ReadLine(line);
        }
        catch (const misc::vxException& error)
        {
            // The component's exceptions are no std::exception, so they need a handler of their
            // own. Both kinds leave as the same type.
            throw std::invalid_argument(place + error.GetMessageWithHistory().ToAscii());
        }
        catch (const std::exception& error)
        {
            throw std::invalid_argument(place + error.what());
        }
    }
    // No further "operation" line comes to finish the last one.
    reader.FinishOperation();
    if (reader.operations.empty())
        throw std::invalid_argument(std::string(fileName) + " has no moves");
    vxRovanOperationsProgramme programme(reader.operations);
    programme.SetUnits(misc::MakeAutoPointer<Units>(machine.units));
    return programme;
}

vxRovanSimulation ReadJob(const char* fileName, const char* machineFile)
{
    // A saved job is returned as it was stored, and the machine's file isn't read here. The ending
    // has to be in small letters; any other name is taken for a text.
    if (std::string_view(fileName).ends_with(".sim"))
        try
        {
            return *vxRovanSerializationServices::RetrieveSimulationObject(fileName);
        }
        catch (const misc::vxException& error)
        {
            throw std::invalid_argument(std::string(fileName) + " can't be read as a job that was saved. " +
                                        error.GetMessageWithHistory().ToAscii());
        }
    return vxRovanSimulation(ReadProgramme(fileName, machineFile));
}
