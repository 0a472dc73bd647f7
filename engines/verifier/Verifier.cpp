/*
 * Keeps a stock, queues the moves of tools and tells what they did to it. Cut and its relatives
 * append to m_waiting and, in step, to m_notes; ExecuteCuts hands them to the stock, appends a
 * label for each move and returns the contacts. Settings are worked out once per tool and meeting,
 * and queued cuts point to them, so they outlive a change of settings until the queue is empty.
 * Mesher, box, deviations, chunks and view are derived from the stock and dropped with it. Cutting
 * needs a stock and tools.
 */
#include <engines/verifier/Verifier.h>
#include <engines/verifier/core/VerifierException.h>

#include <engines/verifier/circularway.h>
#include <engines/verifier/core/parallel.h>

#include <cadcam/mesh/checkcoordinates.h>
#include <cadcam/stl/vxTSTLTranslator.h>

#include <misc/core/vxRangeException.h>
#include <misc/files/vxReplacingOutputStream.h>
#include <misc/files/vxStdInputStream.h>
#include <misc/threads/vxMTCommandPool.h>

#include <platform/largepages.h>

#include <charconv>

namespace verifier
{
namespace
{

using cadcam::ToolParts;

/// In cells: how far the bodies of tools and the chords of arcs may run from the true ones.
constexpr double ShapeTolerance = 0.02;

constexpr double CellsAlongStock = 1000; ///< when no precision is set

constexpr std::uint32_t TurningMode = 1;

constexpr std::array FileMark = {'R', 'O', 'V', 'S', 'T', 'O', 'C', 'K'};
constexpr std::uint32_t FileVersion = 6;
constexpr std::uint32_t FirstVersionWithCentres = 6;  ///< of lines about which the stock has turned
constexpr std::uint32_t FirstVersionWithAllMoves = 5; ///< tells whether all moves are there
// Files from here up to FileVersion can be loaded; only the latter is written.
constexpr std::uint32_t OldestFileVersion = 4;

// Ties together the names that one kind of part has in the various enumerations and structures, so
// that MakeSettings can treat all kinds in one loop.
struct PartCase
{
    ToolParts::Part part;
    bool vxRovanVerifier::Parts::* isChosen;
    CutRecord::Contact contact;
    float Verifier::Distances::* distance; ///< null: no near misses
    CutRecord::Contact nearMiss;
    ToolPartSettings::Part settings;
};

// In this order, parts are checked, and so they get their bits in the results. The edge has no
// distance, so its near miss isn't looked at.
constexpr std::array PartCases = {PartCase{ToolParts::CuttingPart,
                                           &vxRovanVerifier::Parts::edge,
                                           CutRecord::Edge,
                                           nullptr,
                                           CutRecord::Edge,
                                           ToolPartSettings::CuttingPart},
                                  PartCase{ToolParts::NonCuttingPart,
                                           &vxRovanVerifier::Parts::nonCuttingEdge,
                                           CutRecord::Shaft,
                                           &Verifier::Distances::shaft,
                                           CutRecord::NearShaft,
                                           ToolPartSettings::Shaft},
                                  PartCase{ToolParts::Arbor,
                                           &vxRovanVerifier::Parts::arbor,
                                           CutRecord::Arbor,
                                           &Verifier::Distances::arbor,
                                           CutRecord::NearArbor,
                                           ToolPartSettings::Arbor},
                                  PartCase{ToolParts::Holder,
                                           &vxRovanVerifier::Parts::holder,
                                           CutRecord::Holder,
                                           &Verifier::Distances::holder,
                                           CutRecord::NearHolder,
                                           ToolPartSettings::Holder}};

cadcam::BoundingBox<Vector> GetRoom(const cadcam::vxTMesh<float>& mesh)
{
    const auto& box = mesh.GetBoundingBox();
    box.CheckInitialized();
    return {Vector(box.min), Vector(box.max)};
}

bool IsPlace(const vxRigidFrame& pose)
{
    // Sums carry NaN and infinity along, so one test covers several numbers. A quaternion of zeros
    // has no direction and is refused; other lengths than 1 are let through.
    const float turn = std::abs(pose.qw) + std::abs(pose.qx) + std::abs(pose.qy) + std::abs(pose.qz);
    return std::isfinite(pose.x + pose.y + pose.z) && turn > 0 && std::isfinite(turn);
}

misc::vxstring GetText(double number)
{
    // The shortest text that reads back as the same number, which takes at most 24 characters. No
    // terminator is written, hence the end.
    std::array<char, 32> digits{};
    const auto [end, error] = std::to_chars(digits.data(), digits.data() + digits.size(), number);
    return misc::vxstring(std::string(digits.data(), end));
}

[[noreturn]] void RefuseUnknownMeaning()
{
    throw VerifierException(codes::NotImplemented);
}

/// A part that touches the stock also comes near to it; only the contact counts.
std::uint32_t DropNearMisses(std::uint32_t contacts)
{
    // Holder, NearHolder and NearShaft together become Holder and NearShaft.
    for (const PartCase& part : PartCases)
        if (part.distance != nullptr && (contacts & part.contact) != 0)
            contacts &= ~std::uint32_t{part.nearMiss};
    return contacts;
}

} // namespace

Verifier::Verifier() : m_units(measures::vxUnitsFactory::Metric) {}

// False when the work is to be given up. Without anybody to report to, it goes on.
bool Verifier::ReportProgress(std::uint32_t step)
{
    constexpr std::uint32_t stepCount = 2;
    if (m_progress == nullptr)
        return true;
    m_progress->SetProgress(step, stepCount);
    return m_progress == nullptr || !m_progress->IsAborted(); // it may have taken itself away
}

// The new stock is complete before TakeStock drops the old one, so giving up or an exception
// leaves everything as it was.
void Verifier::SetStockModel(const Mesh& mesh, float /*tolerance*/, const Point& minimum, const Point& maximum)
{
    if (!ReportProgress(0))
        return;
    cadcam::CheckCoordinates(mesh->GetPoints()); // else the surface would turn out to be torn when somebody wants it
    cadcam::BoundingBox<Vector> room = GetRoom(*mesh);
    // Equal corners mean that no extra room is wanted. Others can only enlarge the room of the
    // mesh, and may come in any order.
    if (minimum != maximum)
        for (const Point& corner : {minimum, maximum})
            room.Extend(Vector(corner));
    const double longest = std::max({room.GetSizeX(), room.GetSizeY(), room.GetSizeZ()});
    // A stock whose longest side is 200 gets cells of 0.2 unless a precision is set.
    const double cell = m_precision > 0 ? m_precision : longest / CellsAlongStock;
    auto stock = std::make_unique<Stock>(*mesh, room, cell, static_cast<unsigned>(GetProcessorCoreCount()));
    if (!ReportProgress(1))
        return;

    TakeStock(std::move(stock), mesh->GetUnits());
    static_cast<void>(ReportProgress(2));
    if (m_logger)
        *m_logger << u"Stock with cells of " << GetText(cell) << misc::vxLogger::GetLineEnd();
}

void Verifier::SetTargetModel(const Mesh& mesh, bool)
{
    if (!ReportProgress(0))
        return;
    cadcam::CheckCoordinates(mesh->GetPoints());
    // Made aside first: if this throws or the user gives up, the former target stays.
    std::optional<Target> target(*mesh);
    if (!ReportProgress(2))
        return;
    // What the view and the deviations know was worked out from the former target, so both have to
    // start again.
    m_view.Forget();
    m_target = std::move(target);
    m_deviations.reset();
}

cadcam::vx3dBoundingBox<float> Verifier::GetBoundingBox()
{
    if (!m_stock)
        return {};
    // The box is worked out when it isn't known yet and is then remembered.
    return m_box.Get(m_stock.Finish(),
                     [this](auto& box)
                     {
                         // There is one mesher at a time, and asking for one without tolerance
                         // would throw away a rough one with all it knows. In that case a
                         // temporary one finds the box.
                         const bool isRough = m_mesher && m_mesher->GetTolerance() != 0;
                         box = isRough ? SurfaceMesher(m_stock.Finish()).FindBox()
                                       : GetMesher(0).FindBox(); // the next mesh wants to find what this one knows
                     });
}

// Everything that refers to the old stock goes first. The bodies of tools go too, as their
// tolerance comes from the cells and their unit from the stock, and then the settings, which point
// to those bodies.
void Verifier::TakeStock(std::unique_ptr<Stock> stock, measures::vxMeasurable::Units units)
{
    DropStock();
    m_stock = std::move(stock);
    m_lostCuts.emplace(m_stock.GetUnfinished());
    m_units = units;
    m_bodies.clear();
    ForgetSettings();
}

// Writes in the order in which Load reads, so the two must be changed together and with a new
// version. Cuts in m_waiting aren't looked at; they have no labels yet either.
void Verifier::SaveWorkpieceFile(const misc::vxstring& path)
{
    CheckHasStock();
    misc::vxReplacingOutputStream stream(path);
    BinaryWriter file(stream);
    file.Write(FileMark);
    file.Write(FileVersion);
    file.Write(static_cast<std::uint32_t>(m_units));
    m_stock.Finish().Save(file);
    file.Write(static_cast<std::uint8_t>(m_stock.GetUnfinished().HasAllMoves()));
    file.WriteList(m_labels.Copy());
    file.Write(static_cast<std::uint32_t>(m_comments.size()));
    for (const misc::vxstring& comment : m_comments)
        file.WriteList(std::vector<char16_t>(comment.View().begin(), comment.View().end()));
    file.WriteChecksum();
    stream.Commit();
}

void Verifier::LoadWorkpieceFile(const misc::vxstring& path)
{
    misc::vxStdInputStream stream(path);
    Load(stream);
}

// Reads everything into locals and checks it, and only then replaces the present stock. A file
// that is damaged or of another version thus leaves the verifier as it was.
void Verifier::Load(misc::vxBinInputStream& stream)
{
    BinaryReader file(stream);
    if (file.Read<std::array<char, 8>>() != FileMark)
        throw VerifierException(codes::NoStockFile);
    const auto version = file.Read<std::uint32_t>();
    if (version < OldestFileVersion || version > FileVersion)
        throw VerifierException(codes::OtherFileVersion);
    const auto units = file.Read<std::uint32_t>();
    BinaryReader::Require(units == measures::vxUnitsFactory::Metric || units == measures::vxUnitsFactory::Inch);
    auto stock = std::make_unique<Stock>(
        file, static_cast<unsigned>(GetProcessorCoreCount()), version >= FirstVersionWithCentres);
    // Files of version 4 lack this byte, so it mustn't be read from them; their stocks count as
    // incomplete.
    stock->SetHasAllMoves(version >= FirstVersionWithAllMoves && file.Read<std::uint8_t>() != 0);
    LongList<MoveLabel> labels(file.ReadList<MoveLabel>());
    std::vector<misc::vxstring> comments;
    for (auto left = file.Read<std::uint32_t>(); left > 0; --left)
    {
        const std::vector<char16_t> text = file.ReadList<char16_t>();
        comments.emplace_back(std::u16string_view(text.data(), text.size()));
    }
    file.CheckChecksum();
    // Later code relies on this without looking: causes index the labels, labels index the
    // comments, and SetMoveComment reads the last comment.
    BinaryReader::Require(labels.size() == stock->GetMoveCount() && !comments.empty());
    BinaryReader::Require(
        std::ranges::all_of(labels.GetAll(), [&](const MoveLabel& label) { return label.comment < comments.size(); }));

    // Before the labels and comments, as dropping the old stock clears both lists.
    TakeStock(std::move(stock), static_cast<measures::vxMeasurable::Units>(units));
    m_labels = std::move(labels);
    m_comments = std::move(comments);
}

// Tools start with the general part settings; those that were set for a single tool are lost. The
// bodies made so far stay, as GetCurrentBodies finds them again for a tool that is equal.
void Verifier::SetTools(const std::vector<VerifierTool>& tools)
{
    m_tools = tools;
    m_toolPartSettings.assign(tools.size(), m_partSettings);
    m_coloredTools = 0;
    m_currentTool = 0;
    ForgetSettings();
    if (m_lostCuts)
        m_lostCuts->Forget();
}

void Verifier::SetCurrentTool(std::uint64_t index)
{
    if (index >= m_tools.size())
        throw misc::vxIdxRangeException<std::uint64_t>(m_tools.size() - 1, index);
    // No settings need be forgotten here: they are kept by the index of the tool.
    m_currentTool = index;
}

// General settings also overwrite what single tools had. Settings for the current tool are dropped
// when there are no tools.
void Verifier::SetToolPartSettings(const ToolPartSettings& settings, bool isForCurrentTool)
{
    if (!isForCurrentTool)
    {
        m_partSettings = settings;
        m_toolPartSettings.assign(m_tools.size(), settings);
    }
    else if (!m_tools.empty())
        m_toolPartSettings[m_currentTool] = settings;
    ForgetSettings();
}

ToolPartSettings Verifier::GetToolPartSettings(bool isForCurrentTool) const
{
    return isForCurrentTool && !m_tools.empty() ? m_toolPartSettings[m_currentTool] : m_partSettings;
}

void Verifier::SetMoveComment(const misc::vxstring& comment)
{
    // Labels refer to comments by their place, so this list only grows while a stock is there.
    // Only the last one is compared: A, A, B, A leaves three entries.
    if (comment != m_comments.back())
        m_comments.push_back(comment);
}

void Verifier::SetTurningRotaryAxis(std::uint32_t axis)
{
    if (axis > 2)
        throw VerifierException(codes::NoTurningAxis);
    m_turningAxis = static_cast<TurningAxis>(axis);
}

TurningLine Verifier::GetTurningLine() const noexcept
{
    // The coordinates across the axis, in cyclic order: axis 2 gives x and y, axis 0 gives y and
    // z. ToolReach counts them in the same way.
    const auto getNext = [&](std::size_t i)
    { return m_turningCentre.*cadcam::Axes<Point>[(static_cast<std::size_t>(m_turningAxis) + i) % 3]; };
    return {m_turningAxis, {getNext(1), getNext(2)}};
}

void Verifier::Cut(const vxRigidFrame& from, const vxRigidFrame& to)
{
    AddCut(from, to, m_spindleMode == TurningMode);
}

void Verifier::ThreadCut(const vxRigidFrame& from, const vxRigidFrame& to, float, float, bool)
{
    CheckHasStock();
    // A turning tool means a turning stock here, whatever the spindle mode says. The last three
    // parameters aren't used.
    AddCut(from, to, m_spindleMode == TurningMode || GetCurrentBodies().IsTurningTool());
}

void Verifier::CircularCut(const vxRigidFrame& from, const vxRigidFrame& to, const Point& centre, const Point& axis)
{
    CheckHasStock();
    const double tolerance = ShapeTolerance * GetLattice().GetCell();
    const std::vector<vxRigidFrame> poses = DivideCircularWay(from, to, Vector(centre), Vector(axis), tolerance);
    // Each pose but the first ends a cut, so five poses give four. They share one tag and tool,
    // and ExecuteCuts joins their contacts in one record.
    for (std::size_t i = 1; i < poses.size(); ++i)
        Cut(poses[i - 1], poses[i]);
}

// Queues one move, or more when parts are to remove material after the edge, and chooses how tool
// and stock meet. Nothing is cut before ExecuteCuts.
void Verifier::AddCut(const vxRigidFrame& from, const vxRigidFrame& to, bool isTurning)
{
    CheckHasStock();
    if (!IsPlace(from) || !IsPlace(to)) // it would change nothing, and nobody would know
        throw VerifierException(codes::NoPlace);
    const auto add = [&](Meeting meeting, const TurningLine& line)
    {
        // Before anything is queued, so that a refused move leaves nothing behind.
        if (GetSettings(meeting).isAdding)
            CheckHasRoom(*GetSettings(meeting).cuttingBodies, from, to);
        // The edge comes first, then the parts that remove what they touch once it has passed.
        // Their order in the queue is the order in which the stock sees them.
        for (const Settings* settings = &GetSettings(meeting); settings != nullptr; settings = settings->following)
        {
            // A cut that is left out here gets neither a move nor a label, so the two stay in
            // step.
            if (!settings->reach.MayMeet(GetLattice(), from, to, line))
                continue;
            // Cuts and notes are paired by index later, so both lists get their room before either
            // grows.
            platform::MakeRoomInLargePages(m_waiting, 1);
            platform::MakeRoomInLargePages(m_notes, 1);
            m_waiting.push_back({{from, to, settings->cuttingBodies, line, settings->isAdding, settings->isBlunt},
                                 settings->checkedParts});
            // Refers to the comment that holds now, which is the last in the list; the contacts
            // are filled in by MarkContact.
            m_notes.push_back(
                {{m_tag, settings->toolNumber, static_cast<std::uint32_t>(m_comments.size() - 1), m_operation, 0},
                 settings});
        }
    };
    const bool isTurningTool = GetCurrentBodies().IsTurningTool();
    const TurningLine line = GetTurningLine();
    const auto isOnLine = [&](const vxRigidFrame& pose) { return IsOnLine(pose, line, GetLattice().GetCell()); };
    // In a stock that stands still, mills are outlines and inserts are solids. In a turning one,
    // an insert is an outline as long as both poses are along the line. A mill becomes a solid
    // there unless it stays on the line and has no solids anyway.
    if (!isTurning)
        add(isTurningTool ? Meeting::Other : Meeting::Usual, TurningAxis::None);
    else if (isTurningTool)
        add(IsAlongLine(from, line) && IsAlongLine(to, line) ? Meeting::Usual : Meeting::Other, line);
    else if (isOnLine(from) && isOnLine(to) && !GetSettings(Meeting::Usual).hasSolids)
        add(Meeting::Usual, TurningAxis::None); // what is round about that line cuts the same when the stock turns
    else
        add(Meeting::Other, line);
}

/// Beyond the lattice, what is added would be lost.
void Verifier::CheckHasRoom(const Bodies& bodies, const vxRigidFrame& from, const vxRigidFrame& to) const
{
    std::vector<Sweep> sweeps;
    AppendSweeps(sweeps, bodies, Motion(from, to), 1);
    const Lattice& lattice = GetLattice();
    // Judged by the boxes of the sweeps, so a slanting move may be refused although its body
    // itself would fit.
    if (!std::ranges::all_of(sweeps, [&](const Sweep& sweep) { return lattice.HasPlaceFor(sweep.box); }))
        throw VerifierException(codes::NoRoomToAdd);
}

void Verifier::CircularSweepCut(const vxRigidFrame&, float, const Point&, const Point&, float, float)
{
    RefuseUnknownMeaning();
}

void Verifier::RunModeCommandA()
{
    RefuseUnknownMeaning();
}

void Verifier::RunModeCommandB()
{
    RefuseUnknownMeaning();
}

std::uint64_t Verifier::QueryState() const
{
    RefuseUnknownMeaning();
}

void Verifier::ApplyRequest(void*, std::uint32_t)
{
    RefuseUnknownMeaning();
}

float Verifier::GetTolerance() const
{
    // Cells of 0.1 give 0.002. The bodies of tools and the chords of arcs use the same measure.
    return m_stock ? static_cast<float>(ShapeTolerance * GetLattice().GetCell()) : 0;
}

// Leaves the stock, the tools and the labels alone.
void Verifier::ResetCutState(std::int32_t)
{
    StopCutting();
    m_tag = 0;
    // Appends an empty comment instead of clearing the list, as labels of earlier moves still
    // refer to theirs.
    SetMoveComment({});
    m_currentTool = 0;
}

void Verifier::BeginPieces()
{
    CheckHasStock();
    m_stock.Finish().BeginTrial();
}

// True only when the stock was put back, so that callers know it has changed. Without a trial,
// nothing happens.
bool Verifier::EndPieces(bool areKept)
{
    if (!m_stock || !m_stock.GetUnfinished().IsOnTrial())
        return false;
    if (areKept)
    {
        m_stock.GetUnfinished().KeepTrial();
        return false;
    }
    // What is still waiting belongs to the trial and goes with it. When the trial is kept, it
    // stays in the queue.
    m_waiting.clear();
    m_notes.clear();
    ChangeStock([&] { m_stock.Finish().TakeBackTrial(); });
    return true;
}

// Runs the queue as one batch. Records come in the order of the moves, and moves that neither
// touched anything nor end a batch that changed the stock have none.
std::vector<CutRecord> Verifier::ExecuteCuts()
{
    std::vector<CutRecord> records;
    if (m_waiting.empty())
        return records;
    // Taken out first, so the queue is empty even when executing throws.
    std::vector<verifier::Cut> cuts = std::exchange(m_waiting, {});
    std::vector<Note> notes = std::exchange(m_notes, {});
    const auto getRecord = [&](const Note& note) -> CutRecord&
    {
        // Neighbouring cuts of the same tag and tool share a record. If the pieces of an arc touch
        // with the shaft and later with the holder, one record tells of both.
        if (records.empty() || records.back().tag != note.label.tag || records.back().tool != note.settings->tool)
            records.push_back({.tool = note.settings->tool, .tag = note.label.tag});
        return records.back();
    };
    const auto execute = [&]
    {
        // Before executing, so that each move has its label when others ask for it by number.
        m_labels.Append(std::views::transform(notes, &Note::label));
        const CutResults results = m_stock.GetUnfinished().ExecuteForNow(cuts);
        for (std::size_t i = 0; i < cuts.size(); ++i)
        {
            if (notes[i].settings->mayGetLost)
                m_lostCuts->Look(cuts[i].move);
            // Bit n of the contacts stands for the checked part n of that cut, whose kind is in
            // settings->contacts at the same index.
            for (std::size_t part = 0; part < cuts[i].checkedParts.size(); ++part)
                if ((results.contacts[i] >> part & 1) != 0)
                {
                    getRecord(notes[i]).contacts |= notes[i].settings->contacts[part];
                    // The labels of this batch are the last ones: with 10 labels and 3 cuts, cut 0
                    // has label 7.
                    MarkContact(m_labels[m_labels.size() - cuts.size() + i], cuts[i].move, *notes[i].settings, part);
                }
        }
        // This is known for the batch as a whole, so the record of its last cut tells it.
        if (results.hasChanged)
            getRecord(notes.back()).hasChangedStock = true;
        return results.hasChanged;
    };
    const bool hasChanged = ChangeStock(execute);
    // Only at the end: a near miss of one cut may be outdone by the contact of a later one in the
    // same record.
    for (CutRecord& record : records)
        record.contacts = DropNearMisses(record.contacts);
    cuts.clear();
    notes.clear();
    m_waiting.swap(cuts); // the next ones go on with their memory: new memory takes longer
    m_notes.swap(notes);
    // By now no cut or note points to the settings, and with an empty queue they can really go.
    ForgetSettings();
    if (hasChanged)
        TellOfChunks();
    return records;
}

/// For the picture.
void Verifier::MarkContact(MoveLabel& label, const Move& move, const Settings& settings, std::size_t part)
{
    constexpr std::uint32_t touching = CutRecord::Edge | CutRecord::Shaft | CutRecord::Arbor | CutRecord::Holder;
    // Near misses aren't marked: they neither colour a label nor leave a touch.
    const std::uint32_t contact = settings.contacts[part] & touching;
    const Bodies& bodies = *settings.checkedParts[part].bodies;
    label.contacts |= contact;
    // In a turning stock, a touch is remembered only for bodies that are all outlines and whose
    // move stays in a plane with the line.
    if (contact == 0 ||
        (move.turningLine.Exists() && !(bodies.solids.empty() && StaysInPlane(move.from, move.to, move.turningLine))))
        return;
    // Points to bodies that MakeSettings gave the stock to keep.
    m_touches.emplace_back(Move{move.from, move.to, &bodies, move.turningLine}, contact);
}

// Without a path, the mesh is returned and no file is written.
vxRovanVerifier::Mesh Verifier::GetStockMesh(const misc::vxstring& path, float tolerance, bool)
{
    auto mesh = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(GetMesher(tolerance).MakeMesh(m_units));
    if (!path.empty())
        cadcam::vxTSTLTranslator<>::WriteSTLFile(misc::vxFileName(path, false), *mesh, true, false);
    return mesh;
}

// Keeps one mesher, for the tolerance that was asked for last, so repeated calls go on with what
// it knows. Another tolerance replaces it, and references from earlier calls end with it.
SurfaceMesher& Verifier::GetMesher(double tolerance)
{
    CheckHasStock();
    const Stock& stock = m_stock.Finish(); // also for a mesher that there is already
    if (!m_mesher || m_mesher->GetTolerance() != tolerance)
        m_mesher = std::make_unique<SurfaceMesher>(stock, tolerance);
    return *m_mesher;
}

std::vector<DeviationRecord> Verifier::GetGouges()
{
    // A gouge is judged by the lowest point of a deviation, an excess by the highest.
    return FindDeviations(&Deviation::lowest, [this](double distance) { return distance < m_gougeThreshold; });
}

std::vector<DeviationRecord> Verifier::GetExcesses()
{
    return FindDeviations(&Deviation::highest, [this](double distance) { return distance > m_excessThreshold; });
}

/// Both kinds are asked for one after the other, so they are worked out together.
std::vector<DeviationRecord> Verifier::FindDeviations(Deviation::Point Deviation::* worst, const auto& isWanted)
{
    CheckHasStock();
    std::vector<DeviationRecord> records;
    if (!m_target || !m_findsDeviations)
        return records;
    // The search works with plain distances from the target, whereas the thresholds count from the
    // offset. With an offset of 0.5 and thresholds of -0.1 and 0.2, all from 0.4 to 0.7 is
    // harmless; a point at 0.3 is then told as -0.2, a gouge.
    const HarmlessDistances harmless = {double{m_deviationOffset} + m_gougeThreshold,
                                        double{m_deviationOffset} + m_excessThreshold};
    const Stock& stock = m_stock.Finish(); // as in GetMesher
    if (!m_deviations)
        m_deviations.emplace(stock, *m_target);
    for (const Deviation& deviation : m_deviations->Find(harmless))
    {
        const Deviation::Point& point = deviation.*worst;
        const double distance = point.distance - m_deviationOffset;
        if (!isWanted(distance))
            continue;
        DeviationRecord& record = records.emplace_back();
        record.size = static_cast<float>(distance);
        record.place = Point(point.place);
        // Several chunks may meet there. The set is sorted, so the one with the lowest number is
        // taken.
        if (const std::set<std::uint32_t> near = GetChunks().FindNear(point.place, 0); !near.empty())
            record.chunk = *near.begin();
        Describe(record, deviation.cause);
    }
    return records;
}

/// Tells which move it was, unless nothing has been cut there.
void Verifier::Describe(auto& record, std::uint32_t cause) const
{
    if ((cause & StockCause) != 0 || cause == NoCause)
        return;
    // Causes count from 1, labels from 0.
    const MoveLabel& label = m_labels[cause - 1];
    // Rounds up to the whole number of the move: a tag of 12.3 gives 13. The small amount keeps
    // 12.0000001 at 12.
    record.move = static_cast<std::int32_t>(std::ceil(label.tag - 1e-6));
    record.toolNumber = label.toolNumber;
    record.comment = m_comments[label.comment];
}

std::uint32_t Verifier::AddBody(const Mesh& mesh, float offset, const vxRigidFrame& frame)
{
    return m_touching.Add(*mesh, offset, frame);
}

bool Verifier::CheckCollision()
{
    // Before the checks that may throw, or the numbers of an earlier call would remain.
    m_collidingIds.clear();
    CheckHasStock();
    // Bodies that merely lie against the stock don't count; they must be deeper in it than one
    // cell.
    m_collidingIds = m_touching.FindTouching(m_stock.Finish(), static_cast<float>(GetLattice().GetCell()));
    return !m_collidingIds.empty();
}

bool Verifier::IsReachedBy(const PassingBody& body, float distance)
{
    CheckHasStock();
    return verifier::IsReachedBy(m_stock.Finish(), body, distance);
}

// Collects what the view draws from, as pointers to members, so the result is good only until the
// stock changes. The thresholds are copied at each call, which lets their setters leave the view
// alone.
StockView::Subject Verifier::GetViewed()
{
    CheckHasStock();
    m_view.settings.deviationOffset = m_deviationOffset;
    m_view.settings.gougeThreshold = m_gougeThreshold;
    m_view.settings.excessThreshold = m_excessThreshold;
    StockView::Subject viewed = {&m_stock.Finish(), &m_labels, m_target ? &*m_target : nullptr, &m_touches};
    // Finding the chunks takes work, so it is left out when the view doesn't show them.
    if (m_view.NeedsChunks())
    {
        viewed.chunks = &GetChunks();
        viewed.chunkNumbering = viewed.chunks->GetNumbering();
    }
    return viewed;
}

void Verifier::RefineAreas(std::span<const VerifierUtil::RefineRegion> areas)
{
    if (m_stock)
        m_view.Refine(GetViewed(), areas);
}

void Verifier::StopAdaptiveQuality()
{
    m_view.isAdaptive = false;
    RefineAreas({});
}

void Verifier::Draw()
{
    if (m_stock)
        m_view.Draw(GetViewed());
}

// Null for a mode without a scheme. Otherwise the caller gets the view's own scheme and may change
// it in place.
VerifierUtil::ColorScheme* Verifier::GetColorScheme(std::uint32_t mode)
{
    const auto scheme = m_view.settings.schemes.find(mode);
    return scheme == m_view.settings.schemes.end() ? nullptr : &scheme->second;
}

void Verifier::AddToolColor(float red, float green, float blue, float)
{
    // Colours go to the tools in their order and start again after the last: with two tools, the
    // third call recolours the first. They are stored by tool number, so tools with the same
    // number share one. The fourth parameter isn't used.
    if (!m_tools.empty())
        m_view.settings.toolColors[m_tools[m_coloredTools++ % m_tools.size()].number] = {red, green, blue};
}

void Verifier::SetCollisionColoring(bool holder, bool arbor, bool shaft)
{
    const std::uint32_t parts =
        (holder ? CutRecord::Holder : 0U) | (arbor ? CutRecord::Arbor : 0U) | (shaft ? CutRecord::Shaft : 0U);
    // Once any part is shown, the edge is, too. With none, nothing is marked.
    m_view.settings.shownContacts = parts == 0 ? 0 : parts | CutRecord::Edge;
}

std::optional<PickedPoint> Verifier::PickStockPoint(const Point& from, const Point& to)
{
    if (!m_stock)
        return {};
    const std::optional<StockView::Hit> hit = m_view.Pick(GetViewed(), Vector(from), Vector(to));
    if (!hit)
        return {};
    PickedPoint picked;
    picked.place = Point(hit->place);
    picked.normal = Point(hit->normal);
    if (const std::set<std::uint32_t> near = GetChunks().FindNear(hit->place, 0); !near.empty())
        picked.chunk = *near.begin();
    Describe(picked, hit->cause);
    // The point has been described by now, so the result tells of the stock as it was when picked.
    if (m_selectionMode == SelectionMode::KeepChunk)
        RemoveChunks([&](std::uint32_t chunk) { return chunk != picked.chunk; });
    else if (m_selectionMode == SelectionMode::DeleteChunk)
        RemoveChunk(picked.chunk);
    return picked;
}

const Verifier::Settings& Verifier::GetSettings(Meeting meeting)
{
    const Settings*& settings = m_current[m_currentTool].settings.at(static_cast<std::size_t>(meeting));
    // MakeSettings may append the following settings first. Cuts, notes and m_current hold
    // pointers into m_settings, so that container mustn't move its elements when it grows.
    if (settings == nullptr)
        settings = &m_settings.emplace_back(MakeSettings(meeting));
    return *settings;
}

// Later cuts get new settings. Old ones must stay while cuts are waiting, as these point to them.
void Verifier::ForgetSettings() noexcept
{
    m_current.clear();
    if (m_waiting.empty())
        m_settings.clear();
}

// Sorts the parts of the current tool: those that add, those that remove with the move itself,
// those that remove after it, and those that are checked. A part may be both checked and removing.
Verifier::Settings Verifier::MakeSettings(Meeting meeting)
{
    ToolBodies& bodies = GetCurrentBodies();
    ToolParts::Mask cutting = 0;
    ToolParts::Mask adding = 0;
    Settings settings = {static_cast<std::uint32_t>(m_currentTool), m_tools[m_currentTool].number, {}, {}, {}, {}, {}};
    // Fills checkedParts and contacts side by side, as their common index is what the bits in the
    // results mean. Parts without a body are left out.
    const auto check = [&](const Bodies& shape, float distance, bool isCutting, CutRecord::Contact contact)
    {
        if (shape.IsEmpty())
            return;
        settings.checkedParts.push_back({&shape, distance, isCutting});
        settings.contacts.push_back(contact);
        settings.hasSolids |= !shape.solids.empty();
        settings.reach.Add(shape, distance);
    };
    const auto get = [&](ToolParts::Mask parts, bool isCutting) -> const Bodies&
    {
        const std::shared_ptr<const Bodies>& shared = bodies.Get(parts, meeting, isCutting);
        // Cuts hold plain pointers to these bodies, so the stock shares in owning them.
        m_stock.GetUnfinished().Keep(shared);
        return *shared;
    };
    const ToolPartSettings& own = m_toolPartSettings[m_currentTool];
    ToolParts::Mask following = 0;
    for (const PartCase& part : PartCases)
    {
        // A part that adds is neither checked nor does it remove anything.
        if (own.Has(part.settings, ToolPartSettings::Adds))
        {
            if (!m_isRapid) // then it only goes to where it adds next
                adding |= part.part;
            continue;
        }
        const bool isEdge = part.part == ToolParts::CuttingPart;
        // Both the verifier and the tool's own settings must allow it.
        const bool isCutting = m_cutParts.*part.isChosen && own.Has(part.settings, ToolPartSettings::Removes);
        // An edge that cuts is meant to touch the stock, so that is told only of rapid moves.
        const bool isChecked = m_checkedParts.*part.isChosen && !(isEdge && isCutting && !m_isRapid);
        // An unchecked part removes together with the edge. A checked shaft, arbor or holder
        // waits, or it would find its contact already cut away.
        if (isCutting)
            (isChecked && !isEdge ? following : cutting) |= part.part;
        if (!isChecked)
            continue;
        const Bodies& shape = get(part.part, false);
        check(shape, 0, isCutting && isEdge, part.contact);
        const bool tellsNearMisses = own.Has(part.settings, ToolPartSettings::TellsNearMisses);
        // The same shape a second time, with its distance and a bit of its own. Where it touches,
        // both bits are set, and DropNearMisses clears the second.
        if (part.distance != nullptr && m_distances.*part.distance > 0 && tellsNearMisses)
            check(shape, m_distances.*part.distance, false, part.nearMiss);
    }
    // The exchange also empties the cutting mask, so that the main move holds nothing but what
    // adds.
    if (adding != 0)
        following |= std::exchange(cutting, 0); // or it would be added, too
    settings.isAdding = adding != 0;
    settings.mayGetLost = !settings.isAdding && !m_isRapid;
    settings.isBlunt = m_isRapid && m_checkedParts.edge; // then nothing is to cut
    // The mask may be 0, as for a move that is only checked. The bodies are then empty, but the
    // move is needed to carry the checks.
    settings.cuttingBodies = &get(cutting | adding, true);
    settings.hasSolids |= !settings.cuttingBodies->solids.empty();
    settings.reach.Add(*settings.cuttingBodies, 0);
    settings.following = MakeFollowingSettings(meeting, following);
    return settings;
}

/// Parts that touch the stock, of which somebody hears, remove what they touch only afterwards: the edge may have made
/// room for them. Those whose mesh is open are only checked.
const Verifier::Settings* Verifier::MakeFollowingSettings(Meeting meeting, ToolParts::Mask parts)
{
    // Asking for an open part as a cutting one would throw, so such parts are taken out before the
    // call below.
    for (const PartCase& part : PartCases)
        if ((parts & part.part) != 0 && std::ranges::any_of(GetCurrentBodies().Get(part.part, meeting, false)->solids,
                                                            [](const auto& solid) { return solid->HasOpenPieces(); }))
            parts &= ~ToolParts::Mask{part.part};
    const std::shared_ptr<const Bodies>& bodies = GetCurrentBodies().Get(parts, meeting, true);
    // Ends the chain that AddCut follows. The settings made below have no successor either, so a
    // move gives two cuts at most.
    if (bodies->IsEmpty())
        return nullptr;
    m_stock.GetUnfinished().Keep(bodies);
    Settings& settings = m_settings.emplace_back(Settings{
        static_cast<std::uint32_t>(m_currentTool), m_tools[m_currentTool].number, bodies.get(), {}, {}, {}, {}});
    settings.reach.Add(*bodies, 0);
    settings.isBlunt = true;
    return &settings;
}

// Finds or makes the bodies of the current tool in the unit of the stock, and therefore needs a
// stock as well as tools.
ToolBodies& Verifier::GetCurrentBodies()
{
    if (m_tools.empty())
        throw VerifierException(codes::NoTool);
    ToolBodies*& current = m_current[m_currentTool].bodies;
    if (current != nullptr)
        return *current;
    // A copy, as the tool in the list must keep its own unit.
    auto tool = m_tools[m_currentTool].tool->Copy();
    tool->SetUnits(m_units);
    // Equal tools share their bodies, also across calls of SetTools. The comparison comes after
    // the change of unit, in which the known ones are stored as well.
    const auto known =
        std::ranges::find_if(m_bodies, [&](const ToolBodies& bodies) { return bodies.GetTool() == *tool; });
    const double tolerance = ShapeTolerance * GetLattice().GetCell();
    current = known != m_bodies.end() ? &*known : &m_bodies.emplace_back(tool, tolerance);
    return *current;
}

// Ends the work on the stock first, then drops what was derived from it, and the stock itself
// after that; the other way round, they would refer to something that is gone.
void Verifier::DropStock() noexcept
{
    StopCutting();
    m_deviations.reset();
    m_view.Forget();
    m_chunks.Forget();
    m_box.Forget();
    m_mesher.reset();
    m_lostCuts.reset();
    m_stock = nullptr;
    m_labels.clear();
    m_touches.clear();
    // The last comment is the one that holds for the next move and stays. The list is thus never
    // emptied here, which SetMoveComment and AddCut rely on.
    m_comments.erase(m_comments.begin(), m_comments.end() - 1);
}

void Verifier::CheckHasStock() const
{
    if (!m_stock)
        throw VerifierException(codes::NoStock);
}

}

vxRovanVerifier* CreateVerifier()
{
    // The caller owns the result and gives it back through FreeVerifier, so that it is deleted by
    // the module that made it.
    return std::make_unique<verifier::Verifier>().release();
}

void FreeVerifier(vxRovanVerifier* verifier)
{
    // Deletes it at the end of the scope; null is allowed and does nothing.
    const std::unique_ptr<vxRovanVerifier> owned(verifier);
}

std::uint32_t GetVerifierVersion() noexcept
{
    return 0x076C0001;
}
