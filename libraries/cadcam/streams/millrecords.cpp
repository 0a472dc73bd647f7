/*
 * Exchanges mills, drills and other revolved tools with files, with the same functions for writing
 * and reading. ListMill takes the units, VisitRevolvedTool finds the concrete type, and its
 * ListKind exchanges what is particular to the kind and, through ExchangeBody, what all have in
 * common. The order of the statements is the order of the file. What a version lacks comes from
 * fixed values, from other values of the tool or from the given mill. Some values of early files
 * are changed to fit each other, and NoteLostData records that.
 */
#include <cadcam/streams/partrecords.h>
#include <cadcam/streams/toolkindrecords.h>
#include <cadcam/tools/revolved/visitrevolvedtool.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>

namespace cadcam
{
namespace
{

using ToolPointer = misc::vxAutoPointer<vxTool>;
using Units = measures::vxMeasurable::Units;

/// Up to this version the shoulder follows from the other values where the kind has one of its own.
constexpr std::uint32_t LastVersionWithUsualShoulders = 153;

// With one overload for each archive, the functions that mend old tools needn't know whether they
// read or write. Only reading keeps the notes, one for each change, so the same one can occur many
// times.
void NoteLostData(const RecordReader& reader, LostData lost)
{
    reader.GetLostData().push_back(lost);
}
void NoteLostData(const RecordWriter& /*writer*/, LostData /*lost*/) {}

// For kinds that have radius and type next to each other. Where something stands between the two,
// ListKind takes them itself.
MillCorner ExchangeCorner(auto& archive, const auto& mill)
{
    const double radius = Exchange(archive, mill.GetCornerRadius());
    const auto type = Exchange(archive, mill.GetCornerRadiusType());
    return {radius, type};
}

/// The arbors and holders of the first files were cylinders.
/// @param bottom from where the file measures the height
template <class Part>
Part ExchangeCylinder(auto& archive, double bottom)
{
    // The file has the height of the top, not the length. With a shoulder length of 50 and a top
    // at 80, the arbor is 30 long; holders are measured from 0, so their top is their length. The
    // zeros are only what a writer would put there.
    const double diameter = Exchange(archive, 0.0);
    const double top = Exchange(archive, 0.0);
    return {diameter, top - bottom, measures::vxUnitsFactory::Metric};
}

vxShoulderDefinitionExtender ExchangeShoulder(auto& archive, const vxShoulderDefinitionExtender& shoulder)
{
    // Shoulders came with version 130 and their units with 131, so version 130 alone has a
    // shoulder whose units are taken as metric.
    const Units units =
        archive.IsSince(131) ? Exchange(archive, shoulder.GetUnits()) : measures::vxUnitsFactory::Metric;
    const double diameter = Exchange(archive, shoulder.GetShoulderDiameter());
    const double baseLength = Exchange(archive, shoulder.GetShoulderBaseLength());
    return {diameter, baseLength, units};
}

/// What all mills have, after what is particular to their kind.
MillBody ExchangeBody(auto& archive, const vxTypedRevolvedTool& mill, Units units)
{
    // The arbor stands before the holder but got its full record one version later: version 22 has
    // a cylinder as arbor and then a complete holder. The units come from the caller, who has
    // taken them before everything else.
    const double diameter = Exchange(archive, mill.GetDiameter());
    const double fluteLength = Exchange(archive, mill.GetCuttingPartLength());
    const double shoulderLength = Exchange(archive, mill.GetShaftLength());
    const auto arbor = archive.IsSince(23) ? Exchange(archive, mill.GetArbor())
                                           : ExchangeCylinder<vxArborDefinition>(archive, shoulderLength);
    const auto holder =
        archive.IsSince(22) ? Exchange(archive, mill.GetHolder()) : ExchangeCylinder<vxHolderDefinition>(archive, 0);
    // Without a shoulder in the file, it gets the diameter of the tool and begins where the flutes
    // end, in the units of the holder.
    const vxShoulderDefinitionExtender shoulder =
        archive.IsSince(130) ? ExchangeShoulder(archive, mill.GetShoulderDefinition())
                             : vxShoulderDefinitionExtender(diameter, fluteLength, holder.GetUnits());
    return {diameter, fluteLength, shoulderLength, holder, arbor, units, shoulder};
}

/// The same for kinds with a shoulder of their own, which the first files don't know.
MillBody ExchangeShoulderedBody(auto& archive, const vxTypedRevolvedTool& mill, Units units)
{
    // The shoulder is exchanged even if it is then discarded, since versions 130 to 153 have its
    // values in the file. The empty one leaves the choice to the constructor of the kind.
    MillBody body = ExchangeBody(archive, mill, units);
    if (archive.GetVersion() <= LastVersionWithUsualShoulders)
        body.shoulder.reset();
    return body;
}

// ---------------------------------------------------------------------------------------------------------------------

template <OneOf<vxCntrBore, vxEndMill, vxSpherMill> Kind>
ToolPointer ListKind(auto& archive, const Kind& mill, Units units)
{
    // These kinds have nothing beyond the common values.
    return Make<Kind>(archive, ExchangeBody(archive, mill, units));
}

template <OneOf<vxSpotDrill, vxDrill> Kind>
ToolPointer ListKind(auto& archive, const Kind& drill, Units units)
{
    // Taken before the call to Make, because the angle stands before the body and the order of
    // evaluation among arguments isn't fixed. The other kinds do the same.
    const double tipAngle = Exchange(archive, drill.GetTipAngle());
    return Make<Kind>(archive, ExchangeBody(archive, drill, units), tipAngle);
}

template <OneOf<vxRadMill, vxBullMill> Kind>
ToolPointer ListKind(auto& archive, const Kind& mill, Units units)
{
    const double cornerRadius = Exchange(archive, mill.GetCornerRadius());
    return Make<Kind>(archive, ExchangeBody(archive, mill, units), cornerRadius);
}

ToolPointer ListKind(auto& archive, const vxCtrDrill& drill, Units units)
{
    vxCtrDrill::Angles angles{};
    angles.tip = Exchange(archive, drill.GetTipAngle());
    angles.shoulder = Exchange(archive, drill.GetShoulderAngle());
    // Kept apart from the result because what replaces them depends on the diameter, which only
    // comes with the body further on.
    std::optional<double> pilotDiameter;
    std::optional<double> pilotLength;
    if (archive.IsSinceButNot921(729))
        pilotDiameter = Exchange(archive, drill.GetPilotDiameter());
    if (archive.IsSinceButNot921(832))
        pilotLength = Exchange(archive, drill.GetPilotLength());
    const MillBody body = ExchangeBody(archive, drill, units);
    // A diameter of 12 gives a pilot of diameter 8 and length 6. Each value is replaced by itself,
    // as the pilot's diameter came to files before its length.
    const vxCtrDrill::Pilot pilot{pilotDiameter.value_or(body.diameter * 2 / 3),
                                  pilotLength.value_or(body.diameter / 2)};
    return Make<vxCtrDrill>(archive, body, angles, pilot);
}

template <OneOf<vxTapRH, vxTapLH> Kind>
ToolPointer ListKind(auto& archive, const Kind& tap, Units units)
{
    vxTapTool::Values values{};
    values.corner = ExchangeCorner(archive, tap);
    values.tipAngle = Exchange(archive, tap.GetTipAngle());
    values.tapValue = Exchange(archive, tap.GetTapValue());
    return Make<Kind>(archive, ExchangeBody(archive, tap, units), values);
}

ToolPointer ListKind(auto& archive, const vxReamer& reamer, Units units)
{
    const MillBody body = ExchangeBody(archive, reamer, units);
    // The only value that stands behind the body. Older files get 0.
    const double tipChamferRatio = archive.IsSinceButNot921(823) ? Exchange(archive, reamer.GetTipChamferRatio()) : 0;
    return Make<vxReamer>(archive, body, tipChamferRatio);
}

ToolPointer ListKind(auto& archive, const vxCSink& sink, Units units)
{
    const MillCorner corner = ExchangeCorner(archive, sink);
    const double tipAngle = Exchange(archive, sink.GetTipAngle());
    return Make<vxCSink>(archive, ExchangeBody(archive, sink, units), corner, tipAngle);
}

ToolPointer ListKind(auto& archive, const vxChamferMill& mill, Units units)
{
    const MillCorner corner = ExchangeCorner(archive, mill);
    MillFlank flank{};
    flank.taperAngle = Exchange(archive, mill.GetTaperAngle());
    flank.outsideDiameter = Exchange(archive, mill.GetOutsideDiameter());
    // The shoulder of versions up to 153 is not used for this kind.
    return Make<vxChamferMill>(archive, ExchangeShoulderedBody(archive, mill, units), corner, flank);
}

ToolPointer ListKind(auto& archive, const vxFaceMill& mill, Units units)
{
    // Radius and type of the corner have the flank between them here, so ExchangeCorner doesn't
    // fit.
    MillCorner corner;
    MillFlank flank{};
    corner.radius = Exchange(archive, mill.GetCornerRadius());
    flank.outsideDiameter = Exchange(archive, mill.GetOutsideDiameter());
    flank.taperAngle = Exchange(archive, mill.GetTaperAngle());
    corner.type = Exchange(archive, mill.GetCornerRadiusType());
    return Make<vxFaceMill>(archive, ExchangeBody(archive, mill, units), corner, flank);
}

ToolPointer ListKind(auto& archive, const vxSlotMill& mill, Units units)
{
    const MillCorner corner = ExchangeCorner(archive, mill);
    MillBody body = ExchangeBody(archive, mill, units);
    // This kind has a later limit than ExchangeShoulderedBody: shoulders from files before version
    // 552 are read, but then left to the constructor.
    if (!archive.IsSince(552))
        body.shoulder.reset();
    return Make<vxSlotMill>(archive, body, corner);
}

/// The first files have taper mills that are narrower than their corner.
void WidenTaperMill(auto& archive, MillBody& body, const MillCorner& corner)
{
    // A corner radius of 5 needs a diameter of 10, so a mill of diameter 8 is widened to 10 and
    // noted. One that is too narrow by no more than DimensionSlack stays as it is.
    if (2 * corner.radius - DimensionSlack <= body.diameter)
        return;
    body.diameter = 2 * corner.radius;
    NoteLostData(archive, LostData::TaperMillWidened);
}

template <OneOf<vxBoreBar, vxDoveMill, vxTaperMill> Kind>
ToolPointer ListKind(auto& archive, const Kind& mill, Units units)
{
    MillCorner corner;
    corner.radius = Exchange(archive, mill.GetCornerRadius());
    const double taperAngle = Exchange(archive, mill.GetTaperAngle());
    corner.type = Exchange(archive, mill.GetCornerRadiusType());
    // Keeps the shoulder from ExchangeBody for all versions, unlike the other two kinds below.
    if constexpr (std::same_as<Kind, vxBoreBar>)
        return Make<Kind>(archive, ExchangeBody(archive, mill, units), corner, taperAngle);
    MillBody body = ExchangeShoulderedBody(archive, mill, units);
    // Needs the diameter from the body as well as the corner, so it can only come after both are
    // read.
    if (std::same_as<Kind, vxTaperMill> && !archive.IsSince(33))
        WidenTaperMill(archive, body, corner);
    return Make<Kind>(archive, body, corner, taperAngle);
}

/// Up to version 301 neck, shoulder and flutes need not fit each other.
void MendLolMill(auto& archive, MillBody& body, double& outsideDiameter)
{
    // The shoulder must be there; the caller checks that. With a diameter of 20, flutes of 8, a
    // neck of 14 and a shoulder of diameter 12 and base length 9, the shoulder is widened to 14,
    // the flutes grow to 10 and the base length follows to 10.
    double shoulderDiameter = body.shoulder->GetShoulderDiameter();
    double baseLength = body.shoulder->GetShoulderBaseLength();
    // Both are decided before the shoulder is widened. Afterwards neck and shoulder would be
    // equal, and the flutes below would no longer be looked at.
    const bool isWider = outsideDiameter > shoulderDiameter + Rounding;
    const bool isNarrower = outsideDiameter < shoulderDiameter - Rounding;
    if (isWider)
    {
        shoulderDiameter = outsideDiameter;
        NoteLostData(archive, LostData::LolMillShoulderWidened);
    }
    // Flutes shorter than half the diameter are only lengthened if neck and shoulder differed. The
    // base length may not end up below them, hence the maximum.
    if ((isWider || isNarrower) && body.diameter / 2 > body.fluteLength + Rounding)
    {
        body.fluteLength = body.diameter / 2;
        baseLength = std::max(baseLength, body.fluteLength);
        NoteLostData(archive, LostData::LolMillFlutesLengthened);
    }
    // A neck of about 0 gets the diameter of the shoulder. It counts as narrower above, so the
    // flutes may have been lengthened too. The caller gets the new diameter through the reference.
    if (std::abs(outsideDiameter) <= Rounding)
    {
        outsideDiameter = shoulderDiameter;
        NoteLostData(archive, LostData::LolMillNeckWidened);
    }
    body.shoulder = vxShoulderDefinitionExtender(shoulderDiameter, baseLength, body.shoulder->GetUnits());
}

ToolPointer ListKind(auto& archive, const vxLolMill& mill, Units units)
{
    // Stays empty for versions before 155, whose files have no such diameter. It can't be replaced
    // at once, as that takes the body.
    std::optional<double> outsideDiameter;
    if (archive.IsSince(155))
        outsideDiameter = Exchange(archive, mill.GetOutsideDiameter());
    MillBody body = ExchangeShoulderedBody(archive, mill, units);
    if (!outsideDiameter)
    {
        // A mill made from the common values alone tells the usual diameter. It is made from a
        // copy, because version 154 has a shoulder that must survive in the body.
        MillBody usual = body;
        usual.shoulder.reset();
        outsideDiameter = vxLolMill(usual).GetOutsideDiameter();
    }
    // Applies to versions 154 to 301, since the shoulder has been reset for those before.
    if (body.shoulder && !archive.IsSince(302))
        MendLolMill(archive, body, *outsideDiameter);
    return Make<vxLolMill>(archive, body, *outsideDiameter);
}

ToolPointer ListKind(auto& archive, const vxBarrelMill& mill, Units units)
{
    vxBarrelMill::Values values{};
    values.upperDiameter = Exchange(archive, mill.GetUpperDiameter());
    values.cornerRadius = Exchange(archive, mill.GetCornerRadius());
    values.profileRadius = Exchange(archive, mill.GetProfileRadius());
    // Together a double, three ints, a double, an int and a double. Types and order decide how far
    // the reader steps, so they have to stay like this although the values aren't used.
    archive.template Drop<double>(741, 753);
    for (int index = 0; index < 3; ++index)
        archive.template Drop<int>(741, 753);
    archive.template Drop<double>(741, 753);
    archive.template Drop<int>(741, 753);
    archive.template Drop<double>(741, 753);
    return Make<vxBarrelMill>(archive, ExchangeShoulderedBody(archive, mill, units), values);
}

ToolPointer ListKind(auto& archive, const vxConvexTipMill& mill, Units units)
{
    vxConvexTipMill::Values values{};
    values.cornerRadius = Exchange(archive, mill.GetCornerRadius());
    values.convexTipRadius = Exchange(archive, mill.GetConvexTipRadius());
    // Keeps its initial value for older versions.
    if (archive.IsSince(287))
        values.flatnessRadius = Exchange(archive, mill.GetFlatnessRadius());
    return Make<vxConvexTipMill>(archive, ExchangeBody(archive, mill, units), values);
}

template <class Meaning>
BarrelDefinition<Meaning> ExchangeDefinition(auto& archive, const BarrelDefinition<Meaning>& definition)
{
    // The file has the units first, while the constructor takes them last.
    const Units units = ExchangeUnits(archive, definition.GetUnits());
    const Meaning type = Exchange(archive, definition.GetType());
    const double value = Exchange(archive, definition.GetValue());
    return {type, value, units};
}

/// Also has what follows from its definitions, for programs that don't calculate it.
ToolPointer ListKind(auto& archive, const vxBarrelAdvancedMill& mill, Units units)
{
    MillCorner corner;
    const double profileRadius = Exchange(archive, mill.GetProfileRadius());
    corner.radius = Exchange(archive, mill.GetCornerRadius());
    // The result is ignored here and for the other derived values below. They are exchanged only
    // to be in the file and, when reading, to get past them.
    Exchange(archive, mill.GetReferenceDiameter());
    Exchange(archive, mill.GetUpperDiameter());
    corner.type = Exchange(archive, mill.GetCornerRadiusType());
    Exchange(archive, mill.GetAxialDistance());
    Exchange(archive, mill.GetRadialDistance());
    const auto fluteHeight = ExchangeDefinition(archive, mill.GetFluteHeightDefinition());
    const auto axialPosition = ExchangeDefinition(archive, mill.GetAxialPositionDefinition());
    const auto radialPosition = ExchangeDefinition(archive, mill.GetRadialPositionDefinition());
    // Diameter and flute length of the body are read but not passed on, as the definitions and
    // radii take their place. The rest of it is used.
    const MillBody body = ExchangeBody(archive, mill, units);
    return Make<vxBarrelAdvancedMill>(archive,
                                      vxBarrelAdvancedMill::Values{.fluteHeight = fluteHeight,
                                                                   .axialPosition = axialPosition,
                                                                   .radialPosition = radialPosition,
                                                                   .profileRadius = profileRadius,
                                                                   .corner = corner,
                                                                   .shoulderLength = body.shoulderLength,
                                                                   .holder = body.holder,
                                                                   .arbor = body.arbor,
                                                                   .units = units,
                                                                   .shoulder = body.shoulder});
}

ToolPointer ListKind(auto& archive, const vxBarrelTangentMill& mill, Units units)
{
    vxBarrelTangentMill::Values values{};
    const double upperDiameter = Exchange(archive, mill.GetUpperDiameter());
    values.profileRadius = Exchange(archive, mill.GetProfileRadius());
    values.cornerRadius = Exchange(archive, mill.GetCornerRadius());
    MillBody body = ExchangeBody(archive, mill, units);
    // Has to follow ExchangeBody, which takes the diameter that the file has among the common
    // values. The constructor gets the upper diameter instead.
    body.diameter = upperDiameter;
    return Make<vxBarrelTangentMill>(archive, body, values);
}

ToolPointer ListKind(auto& archive, const vxBarrelLensMill& mill, Units units)
{
    vxBarrelLensMill::Values values{};
    values.profileRadius = Exchange(archive, mill.GetProfileRadius());
    values.cornerRadius = Exchange(archive, mill.GetCornerRadius());
    return Make<vxBarrelLensMill>(archive, ExchangeBody(archive, mill, units), values);
}

ToolPointer ListKind(auto& archive, const vxBarrelTaperMill& mill, Units units)
{
    vxBarrelTaperMill::Values values{};
    values.taperAngle = Exchange(archive, mill.GetTaperAngle());
    values.cornerRadius = Exchange(archive, mill.GetCornerRadius());
    values.profileRadius = Exchange(archive, mill.GetProfileRadius());
    values.upperFilletRadius = Exchange(archive, mill.GetUpperFilletRadius());
    return Make<vxBarrelTaperMill>(archive, ExchangeBody(archive, mill, units), values);
}

/// Without the other fields of its kind, not even with its units.
bool IsMissing(const auto& archive, const vxTypedRevolvedTool& mill)
{
    return !archive.IsSince(1119) && mill.GetKindIndex() == ToolKinds::IndexOf<vxBarrelTaperMill>;
}

} // namespace

template <class Archive>
ToolPointer ListMill(Archive& archive, const vxTypedRevolvedTool& mill)
{
    // Comes before the units are taken, since these files have nothing of the mill but its kind.
    // Taking anything would use up values of the next record, so the given mill is copied instead.
    if (IsMissing(archive, mill))
        return mill.Copy();
    const Units units = ExchangeUnits(archive, mill.GetUnits());
    // The concrete type of the mill selects the ListKind. A kind that is visited but has no
    // overload doesn't compile, so a new one can't be forgotten here.
    return VisitRevolvedTool(
        mill,
        [](const vxGenericRevolvedTool&) { return ToolPointer(); }, // which is none of them
        [&](const auto& known) { return ListKind(archive, known, units); });
}

// ListMill is defined only here, so both archives need their instantiation for other sources to
// link to.
template ToolPointer ListMill(RecordWriter&, const vxTypedRevolvedTool&);
template ToolPointer ListMill(RecordReader&, const vxTypedRevolvedTool&);

} // namespace cadcam
