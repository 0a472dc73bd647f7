/*
 * Gives each error of posting its text and builds the exception that carries it. A thrower passes
 * only a number, mostly by its name from post::codes; the constructor looks the text up in a table
 * that is fixed at compile time and hands both to the base class. The record of left limits goes
 * along beside the text and doesn't influence it, so the two agree only if the thrower picks a
 * code that fits the record.
 */
#include <post/vxPostException.h>

#include <misc/core/CodeTable.h>

namespace post
{
namespace
{

using namespace post::codes;

// Pairs of a code and its text. Rows with a bare number ascend from 5001 to 5303, and a new row
// belongs at its place among them. From 5010 to 5014 the minimum is reached, by x, y, z, the first
// and the second rotary axis; the same axes follow for the maximum, so that adding 5 leads from
// one to the other: 5012 is z at its minimum, 5017 is z at its maximum. Long texts are split into
// literals that the compiler joins with nothing between them, so the space at a split has to stand
// inside one of the quotes.
constexpr misc::CodeText Texts[] = {
    {UnsupportedMovement,
     u"Due to its physical limits, the current machine does not support one or more of the tool movements."},
    {5001, u"Null vector passed."},
    {EqualRotationDirections, u"Equal rotation axis direction passed."},
    {WrongAxisNames, u"The number of axes names is invalid."},
    {5005, u"Only alphabetic characters are allowed in axes names."},
    {LimitsExceeded, u"The posted tool path exceeds one of the limits."},
    {PoleAngleToleranceOutOfLimits, u"Pole Angle Tolerance out of limits"},
    {5010,
     u"The posted tool path exceeds one of the limits (The x axis exceeds the limit (The minimum limit is reached))."},
    {5011,
     u"The posted tool path exceeds one of the limits (The y axis exceeds the limit (The minimum limit is reached))."},
    {5012,
     u"The posted tool path exceeds one of the limits (The z axis exceeds the limit (The minimum limit is reached))."},
    {5013,
     u"The posted tool path exceeds one of the limits (The first rotary axis exceeds the limit (The minimum "
     u"limit is reached))."},
    {5014,
     u"The posted tool path exceeds one of the limits (The second rotary axis exceeds the limit (The minimum "
     u"limit is reached))."},
    {5015,
     u"The posted tool path exceeds one of the limits (The x axis exceeds the limit (The maximum limit is reached))."},
    {5016,
     u"The posted tool path exceeds one of the limits (The y axis exceeds the limit (The maximum limit is reached))."},
    {5017,
     u"The posted tool path exceeds one of the limits (The z axis exceeds the limit (The maximum limit is reached))."},
    {5018,
     u"The posted tool path exceeds one of the limits (The first rotary axis exceeds the limit (The maximum "
     u"limit is reached))."},
    {5019,
     u"The posted tool path exceeds one of the limits (The second rotary axis exceeds the limit (The maximum "
     u"limit is reached))."},
    {5020, u"The posted tool path exceeds the circular limit."},
    {NoRewinding,
     u"Exception in Quadrel in rewinding algorithm. Due to machine kinematic is not possible to generate a "
     u"retract move at some limit. There is maybe an workaroud if the post parameters are changed."},
    {5022, u"HeapCompact function failed while trying to allcoate memory for a vector."},
    {5023, u"Rewindind algorithm is not possible for 3 axis machine."},
    {NullSpindleDirection, u"Spindle direction vector with length 0 passed."},
    {NullRotationDirection, u"Rotation axis direction with length 0 passed."},
    {NullFirstRotationDirection, u"First rotation axis direction with length 0 passed."},
    {NullSecondRotationDirection, u"Second rotation axis direction with length 0 passed."},
    {NullThirdRotationDirection, u"Third rotation axis direction with length 0 passed."},
    {ToolTilts, u"Current toolpath is not for 3-axis machine. Posting process exception."},
    {Not4axToolpath, u"Current toolpath is not for 4-axis machine. Posting process exception."},
    {UnknownMachineType, u"Machine type is unknown."},
    {MetricToolpath, u"Toolpath is in metric and machine definition is in inch."},
    {InchToolpath, u"Toolpath is in inch and machine definition is in metric."},
    {5034, u"Null pointer passed to class vxMachDefBuilder."},
    {5035, u"Vector passed to class vxMachDefBuilder is too short."},
    {DuplicateAxis, u"A duplicate axis has been found in xml."},
    {MissingTranslationAxis, u"A translation axis is missing in xml."},
    {TooManyTranslationAxes, u"Too many translation axes were found in xml."},
    {InvalidVector, u"Invalid vector was passed."},
    {TooManyRotationAxes, u"Too many rotation axes were found in xml."},
    {5041, u"XML file contains axes of rotary, different from vector passed to vxXMLInput(vxXMLInterpreter)."},
    {5042, u"Synchronization between machine definition and xml passed to vxXMLOutputInterpreter failed!"},
    {WrongKind, u"Wrong static method called."},
    {NoAlignment, u"Toolpath can not be aligned with machine definition."},
    {SecondRotationAlongSpindle,
     u"If machine definition contains an axis of rotation parallel with the spindle, then it must be defined as "
     u"first rotation axis.(If the axis is well defined, then please correct the spindle direction.)"},
    {UnknownMachineLimits, u"Unknown machine limits"},
    {5047, u"Null autopointer passed. (The list must be initialized before this method.)"},
    {NoExtendedData,
     u"param vxExtendedPostedMove is VX_NULL. This can be because post-kernel creates a list of smaller vxPostedMove."},
    {5049, u"Unknown definition for VX_RELMOVE"},
    {5050, u"Unknown definition for rapid move"},
    {5051,
     u"Rewind algorithm faild to create first move. This can happen because of machine limitations. One reason "
     u"may be the angle between axes of rotation which is different from 90 degrees."},
    {5052, u"Unknown definition for VX_MACHMOVE"},
    {5053, u"Unknown definition of RetractToMachineLimits move"},
    {5054, u"RetractToMachineLimits command requires at least one regular previous move to be available"},
    {UnknownMoveType, u"Unknown move type"},
    {NegativeOffset, u"Offset is negative"},
    {5057, u"Offset is too big"},
    {5058, u"Error parsing xml file: The version is missing"},
    {VersionTooOld, u"Error parsing xml file: Version is to old"},
    {NoUnits, u"Error parsing xml file: No units found"},
    {UnknownUnits, u"Error parsing xml file: Unknown units"},
    {UnknownDetectionMode, u"Error parsing xml file: Unknown detection mode"},
    {UnknownAxisOrder, u"Error parsing xml file: Unknown axis order"},
    {UnknownAxisPosition, u"Error parsing xml file: Unknown axis position"},
    {InvalidAxisCount, u"vxGenericPostDef object: Invalid number of axis"},
    {MissingRotationAxis, u"A rotation axis is missing."},
    {5067, u"Error parsing xml file: Transformation matrix is not 4x4"},
    {5068, u"Error parsing xml file: Transformation matrix is not isometric"},
    {5069, u"Error parsing xml file: Unknown transformation matrix id"},
    {InvalidAxisNames, u"Error parsing xml file: Invalid axis names"},
    {UnknownPostSettings, u"Error parsing xml file: Post Settings ID is missing"},
    {5072, u"Error reading xml file: A duplicate tool name was found"},
    {5073, u"Error reading xml file: A duplicate workpiece name was found"},
    {UnknownTool, u"Error parsing xml file: Tool does not exist"},
    {5075, u"Error parsing xml file: Workpiece does not exist"},
    {5076,
     u"Error parsing xml file: The third axis with unknown fixed angle(fixed angle must be equal with min and max)"},
    {5077, u"Error parsing xml file: Only manual_mode is possible in short-xml file"},
    {5078, u"Toolpath tolerance is exceeding max limit."},
    {5079, u"Post error: retract failed to create a move (the command: VX_RELMOVE_ALONG_TOOLAXIS_TO_MACHINE_LIMITS)"},
    {SingularTranslations,
     u"Can't create a machine with current axes of translation. (These axes of translation defines a singular "
     u"matrix (with Det = 0))."},
    {TooFewAxisNames, u"Axis name passed is too short"},
    {MissingLimitedAxis, u"Excetion for rotation axis it is not correlated with type of machine definition."},
    {5083, u"Excetion in class vxMachDef2XML. Unknown 5 axis machine type."},
    {5084, u"Excetion in class vxMachDef2XML. Axis name invalid."},
    {5085, u"DISPLAY_ABSOLUTE_WITH_TLC used with null machine definition."},
    {NoTransformAbove, u"An error occurred while trying to extract a parent from a xml file."},
    {OppositeOrientations, u"Quadrel can not interpolate between two moves with opposite orientations."},
    {5088, u"Missing feed rate"},
    {5089, u"Missing block ID"},
    {NoNewLink, u"Exception in Quadrel. Can't find a new link."},
    {5091, u"Too many axes provided for given move"},
    {5092, u"Quadrel can not create a retracted move because the input used is out of machine limits."},
    {5093, u"Exception parsing the toolpath: Unknown toolpath section type."},
    {5094, u"Exception parsing the toolpath: Unable to get coordinates from an abstract class."},
    {5095, u"Exception parsing the toolpath: Unable to get Helix coordinates from a vxTCoordSystem3d."},
    {5096, u"Exception parsing the toolpath: Unable to get Helix coordinates from a vxTiCoordSystem3d."},
    {5097, u"Arc or Helix normal is not supported. The normal must be parallel with X-, Y- or Z- axis."},
    {TooFewArcPoints,
     u"Arc or Helix with insufficient points. The arc/helix has too few points and the direction can't be determined."},
    {NoSolutionForAngles, u"Exeption in Quadrel. Can not find solutions for angles."},
    {InvalidSawOrientation, u"Exeption in Quadrel. The orientation for saw is invalid."},
    {5101, u"Exeption in Quadrel. The 3rd rotary axis for 6-axis machine is not fixed."},
    {5102, u"Invalid Toolpath. 6 Axis Chain Saw machine can post only 6 Axis toolpath."},
    {SixAxisToolpath,
     u"Invalid Toolpath. 6 Axis toolpath can be posted only with 6 Axis Chain Saw machine, or on 5 Axis machine "
     u"with some limitations (first rotation, spindle direction, and move orientation are parallel, and tool "
     u"cuting direction is hardcoded as (1,0,0))."},
    {NotInTurningPlane,
     u"Invalid toolpath for turning tool. For a turning tool the toolpath must belong to a plane, machine table "
     u"direction must be contained in this plan, and all orientations of the toolpath must belong to this plane."},
    {UnfitToolpath,
     u"The toolpath is not compatible with the machine definition. (If machine definition contains a turret then "
     u"one reason can be because the turret has an angle that is not well synchronized with machine "
     u"holder-transform matrix)."},
    {NullXDirection, u"First translation(X) for machine definition is invalid. The translation vector cannot be null."},
    {NullYDirection,
     u"Second translation(Y) for machine definition is invalid. The translation vector cannot be null."},
    {NullZDirection, u"Third translation(Z) for machine definition is invalid. The translation vector cannot be null."},
    {UnknownTurningMachine, u"Unknown turning machine definition"},
    {5110, u"Unknown 4-axis turning machine definition. (Machine table rotation is missing)"},
    {5111, u"Post Definition ID does not exist"},
    {DuplicatePostSettings, u"Duplicate Post Definition ID"},
    {NoMilling, u"Invalid Machine Type. This machine can not be set as Milling."},
    {NoTurning, u"Invalid Machine Type. This machine can not be set as Turning."},
    {NoContour, u"Invalid Machine Type. This machine can not be set as 6-axis Contour."},
    {UnknownMachineMode, u"Unknown Machine Definition Type (Machine Type must be Mill, Turning or Contour)."},
    {5117, u"5-axis machine definition with turret mounted on table detected (Turret must be mounted on Head)."},
    {NoLatheTool, u"Lathe tool cannot be used with this type of machine."},
    {AbstractMove, u"Abstract vxCNCMove class used (Must be used a derived class: vx3axMove, vx5axMove or vx6axMove)."},
    {TooManyAxesToDetect,
     u" autodetect_full flag used in post definition with more than 2 rotation or 3 translation axis detected "
     u"(can be used only manual_mode or autodetect_semiautomatic flags)."},
    {InvalidArc, u"Invalid Arc/Helix detected."},
    {DuplicateAxisName, u"Duplicate axis name found."},
    {InvalidParameters, u"Unknown definition of Quadrel Parameters in XML File."},
    {ThirdRotationAxisNotFixed,
     u"Unsupported 6axis machine (3rd rotation axis max value must be equal with min value)."},
    {UnsupportedTransform,
     u"Unsupported transformation matrix found in machine definition (to avoid this exception use a Post Section "
     u"in Manual Mode. we will add support for these transform later/contact support for more details...)."},
    {5303, u"Use of a member function of an abstract class."},
};
// Has to follow Texts, from which it is built. Being constexpr, it is complete before any code
// runs, so an exception that is thrown while other static objects are still being set up finds its
// text as well. For the same reason a row can't take a text that is put together at run time:
// whatever varies, such as the axis values of a failed move, has to travel in the limits record
// instead.
constexpr misc::CodeTable Table(Texts);

} // namespace

// The number is kept as it was passed, even if the table has no row for it; the lookup is given a
// general text for that case, so an unlisted code doesn't need a check by the thrower.
// DuplicateAxis, for example, comes with the text about a duplicate axis in xml, a null previous
// exception and an empty record when nothing else is passed. The record is copied into the member,
// which it must be: the default argument is a temporary that is gone once the throw expression has
// been evaluated, while the exception lives on until it has been handled. Nothing here compares
// the record with the code.
vxPostException::vxPostException(std::uint32_t errorCode, const misc::vxException* previous,
                                 const vxAxisLimitsRecord& limitsReport)
    : vxRaisable(errorCode, Table.GetText(errorCode, u"Unknown exception."), previous), m_limitsReport(limitsReport)
{
}

} // namespace post
