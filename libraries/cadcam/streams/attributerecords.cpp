/*
 * Stores the extra data of a move as a number for its kind, followed by the fields of that kind,
 * and builds the attribute again from them. Write lets the attribute call the Visit for its own
 * type, which puts the kind first; Read takes the kind and switches on it. Threads and arcs list
 * their fields through getters and setters, while kept parts and jaw changes pass through plain
 * structs, because their values go to constructors. The version checks in the lists serve older
 * files when reading.
 */
#include <cadcam/streams/attributerecords.h>

#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/posted/codes.h>
#include <cadcam/posted/vxAdditionalInfoAttribute.h>
#include <cadcam/posted/vxArcAttribute.h>
#include <cadcam/posted/vxChuckJawsStateChangeAttribute.h>
#include <cadcam/posted/vxCustomerMoveAttribute.h>
#include <cadcam/posted/vxExtendedMoveAttributeVisitor.h>
#include <cadcam/posted/vxKeepPartsAttribute.h>
#include <cadcam/posted/vxShortestPathRotationAttribute.h>
#include <cadcam/posted/vxThreadAttribute.h>

namespace cadcam
{
namespace
{

// These numbers stand in the files. Changing one makes Read take existing records for another
// kind.
enum class AttributeKind : std::int32_t
{
    KeepParts = 0,
    Thread = 1,
    AdditionalInfo = 2,
    KeepPartsOnLines = 3, ///< only in old files
    Arc = 4,
    ChuckJaws = 5,
    Customer = 6,
    ShortestPath = 7
};

// The initial values are what remains when a file lacks the fields: before version 427, no stock
// id and not persistent.
struct KeptParts
{
    using Point = vxTPoint3d<float>;

    bool isPersistent = false;
    misc::vxstring stockId;
    std::vector<Point> points;
    std::vector<std::pair<Point, Point>> lines;
};

struct JawsChange
{
    using Attribute = vxChuckJawsStateChangeAttribute;

    std::vector<misc::vxstring> jawObjects;
    Attribute::ClampState state = Attribute::Clamp;
    misc::vxstring clampTargetId;
    misc::vxstring revolvingSetId;
    std::int32_t unclampOffset = 0;
};

void ListFields(auto& archive, Record<KeptParts> auto& parts)
{
    // The order is that of the bytes in the file. Version 426 holds only the points, 450 also the
    // two fields before them, and 477 the lines as well.
    archive.Since(427, parts.isPersistent, parts.stockId);
    archive(parts.points);
    archive.Since(477, parts.lines);
}

void ListFields(auto& archive, Record<JawsChange> auto& change)
{
    archive(change.jawObjects, change.state, change.clampTargetId);
    // In files before 905 the set's id stays empty, which makes MakeJawsChange build the attribute
    // from the jaw objects.
    archive.Since(905, change.revolvingSetId, change.unclampOffset);
}

void ListAttribute(auto& archive, Record<vxThreadAttribute> auto& thread)
{
    using Thread = vxThreadAttribute;
    archive(Property(thread, &Thread::GetFirstValue, &Thread::SetFirstValue),
            Property(thread, &Thread::GetSecondValue, &Thread::SetSecondValue));
    // The reader has to pass over this bool in versions 370 to 474, or whatever follows would be
    // read from the wrong place.
    archive.template Drop<bool>(370, 474);
}

void ListAttribute(auto& archive, Record<vxArcAttribute> auto& arc)
{
    using Arc = vxArcAttribute;
    archive(Property(arc, &Arc::GetCenter, &Arc::SetCenter), Property(arc, &Arc::GetAxis, &Arc::SetAxis));
    // Fields that a file lacks keep what the new attribute was made with. Version 500 holds the
    // first two of these four, but neither the reversal nor the host value.
    archive.Since(458, Property(arc, &Arc::IsSubMove, &Arc::SetSubMove));
    archive.Since(498, Property(arc, &Arc::GetTotalTime, &Arc::SetTotalTime));
    archive.Since(645, Property(arc, &Arc::IsReversed, &Arc::SetReversed));
    archive.Since(773, Property(arc, &Arc::GetHostValue, &Arc::SetHostValue));
}

class AttributeWriter final : public vxExtendedMoveAttributeVisitor
{
public:
    explicit AttributeWriter(RecordWriter& writer) noexcept : m_writer(writer) {}

    using vxExtendedMoveAttributeVisitor::Visit;
    void Visit(const vxShortestPathRotationAttribute& attribute) override
    {
        m_writer(AttributeKind::ShortestPath, attribute.GetAxisNames());
    }
    // The kind is the whole record; Read makes a default object for it.
    void Visit(const vxCustomerMoveAttribute&) override { m_writer(AttributeKind::Customer); }
    void Visit(const vxChuckJawsStateChangeAttribute& attribute) override
    {
        // These values must follow the order in which JawsChange declares its members.
        m_writer(AttributeKind::ChuckJaws,
                 JawsChange{attribute.GetJawObjects(),
                            attribute.GetClampState(),
                            attribute.GetClampTargetId(),
                            attribute.GetRevolvingSetId(),
                            attribute.GetUnclampOffset()});
    }
    void Visit(const vxArcAttribute& attribute) override
    {
        m_writer(AttributeKind::Arc);
        ListAttribute(m_writer, attribute);
    }
    void Visit(const vxThreadAttribute& attribute) override
    {
        m_writer(AttributeKind::Thread);
        ListAttribute(m_writer, attribute);
    }
    void Visit(const vxAdditionalInfoAttribute& attribute) override
    {
        m_writer(AttributeKind::AdditionalInfo, attribute.GetInformation());
    }
    void Visit(const vxKeepPartsAttribute& attribute) override
    {
        KeptParts parts{attribute.IsPersistent(), attribute.GetStockId(), attribute.GetPoints(), {}};
        // Lines become pairs of points, a form that both RecordWriter and RecordReader can handle.
        // MakeKeepParts turns them back into lines.
        for (const vx3dLine<float>& line : attribute.GetLines())
            parts.lines.emplace_back(line.GetStartPoint(), line.GetEndPoint());
        // Attributes that have only lines are written under this kind too, with an empty list of
        // points.
        m_writer(AttributeKind::KeepParts, parts);
    }

private:
    RecordWriter& m_writer;
};

misc::vxAutoPointer<vxExtendedMoveAttribute> MakeKeepParts(const KeptParts& parts)
{
    vxKeepPartsAttribute::Lines lines;
    lines.reserve(parts.lines.size());
    for (const auto& [start, end] : parts.lines)
        lines.emplace_back(start, end);
    return misc::MakeAutoPointer<vxKeepPartsAttribute>(parts.points, lines, parts.stockId, parts.isPersistent);
}

misc::vxAutoPointer<vxExtendedMoveAttribute> MakeJawsChange(const JawsChange& change)
{
    using Attribute = vxChuckJawsStateChangeAttribute;
    // The id decides which constructor is used: an empty one means single jaw objects, any other a
    // revolving set with its offset.
    const auto attribute =
        change.revolvingSetId.empty()
            ? misc::MakeAutoPointer<Attribute>(change.jawObjects, change.state)
            : misc::MakeAutoPointer<Attribute>(change.revolvingSetId, change.state, change.unclampOffset);
    // Neither constructor is given the target, so it is set afterwards.
    attribute->SetClampTargetId(change.clampTargetId);
    return attribute;
}

template <class Attribute>
misc::vxAutoPointer<vxExtendedMoveAttribute> TakeAttribute(RecordReader& reader)
{
    auto attribute = misc::MakeAutoPointer<Attribute>();
    // The attribute is filled through the same list that wrote it, here with the setters.
    ListAttribute(reader, *attribute);
    return attribute;
}

misc::vxAutoPointer<vxExtendedMoveAttribute> TakeAdditionalInfo(RecordReader& reader)
{
    auto attribute = misc::MakeAutoPointer<vxAdditionalInfoAttribute>();
    for (const auto& texts : reader.Take<std::vector<vxAdditionalInfoAttribute::Texts>>())
        attribute->AddInformation(texts);
    return attribute;
}

} // namespace

void Write(RecordWriter& writer, const misc::vxAutoPointer<vxExtendedMoveAttribute>& attribute)
{
    AttributeWriter visitor(writer);
    // The pointer must not be null, since the attribute itself picks the Visit that writes it.
    attribute->AcceptVisitor(visitor);
}

void Read(RecordReader& reader, misc::vxAutoPointer<vxExtendedMoveAttribute>& attribute)
{
    // Each case assigns the attribute only once its record has been read, so an error on the way
    // leaves the old one in place.
    switch (reader.Take<AttributeKind>())
    {
    case AttributeKind::KeepParts:
        attribute = MakeKeepParts(reader.Take<KeptParts>());
        return;
    case AttributeKind::KeepPartsOnLines:
    {
        KeptParts parts;
        // This kind has no points, and its fields are the same in each version that is read.
        reader(parts.isPersistent, parts.stockId, parts.lines);
        attribute = MakeKeepParts(parts);
        return;
    }
    case AttributeKind::Thread:
        attribute = TakeAttribute<vxThreadAttribute>(reader);
        return;
    case AttributeKind::AdditionalInfo:
        attribute = TakeAdditionalInfo(reader);
        return;
    case AttributeKind::Arc:
        attribute = TakeAttribute<vxArcAttribute>(reader);
        return;
    case AttributeKind::ChuckJaws:
        attribute = MakeJawsChange(reader.Take<JawsChange>());
        return;
    case AttributeKind::Customer:
        attribute = misc::MakeAutoPointer<vxCustomerMoveAttribute>();
        return;
    case AttributeKind::ShortestPath:
    {
        std::vector<misc::vxstring> axisNames;
        // Before version 793 the kind stands alone, so the list of names stays empty.
        reader.Since(793, axisNames);
        attribute = misc::MakeAutoPointer<vxShortestPathRotationAttribute>(axisNames);
        return;
    }
    }
    // Reached by a number without a case. Records don't hold their length, so one of an unknown
    // kind can't be passed over.
    throw vxcadcamException(codes::UnknownMoveType);
}

} // namespace cadcam
