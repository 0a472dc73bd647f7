/*
 * Describes the draw modes in one table, with a name, a kind of value, default colours and, where
 * needed, rotary axes and a source of colours for each. The colours are texts of four numbers per
 * entry: a value, then red, green and blue. GetDrawMode turns a mode into its row by using it as
 * an index, so the order of the rows is part of the contract.
 */
#include <rovan/toolpath/settings/drawmodes.h>

#include <rovan/toolpath/settings/vxRovanToolpathExceptionHandler.h>

namespace tpgraphic
{
namespace
{

// Twelve entries, shared by tool and operation numbers; a change here shows in both modes.
constexpr std::u16string_view numbers =
    u"1,0.368,0.572,0.690,2,0.502,0.561,0.459,3,0.561,0.596,0.615,4,0.576,0.604,0.219,"
    u"5,0.494,0.545,0.443,6,0.635,0.549,0.227,7,0.482,0.635,0.333,8,0.623,0.690,0.729,"
    u"9,0.670,0.572,0.110,10,0.502,0.502,0.502,11,0.486,0.588,0.388,12,0.768,0.541,0.0";

// Runs from -360 to 360 in steps of 60, from red through light tones at zero to blue.
constexpr std::u16string_view angles =
    u"-360.000,1.000,0.302,0.302,-300.000,1.000,0.459,0.459,-240.000,1.000,0.800,0.400,"
    u"-180.000,1.000,0.847,0.537,-120.000,0.800,1.000,0.400,-60.000,0.600,1.000,0.800,"
    u"-0.000,0.400,1.000,1.000,60.000,0.200,0.800,1.000,120.000,0.200,0.600,1.000,"
    u"180.000,0.000,0.400,1.000,240.000,0.000,0.200,1.000,300.000,0.000,0.100,1.000,"
    u"360.000,0.000,0.000,1.000";

// The entries at -0.001 and 0.001 set a narrow band around zero apart. Greens lie below it and
// blues above it, both stronger the further they are from zero.
constexpr std::u16string_view angleChanges =
    u"-360.000,0.220,0.820,0.220,-240.000,0.333,0.733,0.333,-120.000,0.443,0.643,0.443,"
    u"-0.001,0.631,0.631,0.631,0.001,0.443,0.443,0.643,120.000,0.333,0.333,0.733,"
    u"240.000,0.220,0.220,0.820,360.000,0.110,0.110,0.910";

constexpr std::u16string_view reversals = u"1,0.141,0.573,0.914,2,0.996,0.000,0.008,3,0.388,0.776,0.282";

// Eight equal steps of 0.625 up to 5, used by the changes of either rotary axis and of the tool
// axis.
constexpr std::u16string_view speeds =
    u"0.625,0.204,0.925,0.439,1.250,0.204,0.925,0.659,1.875,0.204,0.890,0.925,2.500,0.204,0.635,0.925,"
    u"3.125,0.204,0.420,0.925,3.750,0.298,0.204,0.925,4.375,0.549,0.204,0.925,5.000,0.855,0.204,0.925";

// Ten steps from red over yellow to blue.
constexpr std::u16string_view sequence =
    u"1,0.988,0.110,0.063,2,0.988,0.322,0.078,3,0.992,0.533,0.094,4,0.996,0.745,0.110,5,1,0.957,0.125,"
    u"6,0.8,0.784,0.278,7,0.6,0.608,0.427,8,0.4,0.435,0.580,9,0.2,0.259,0.729,10,0,0.086,0.882";

constexpr std::u16string_view returns = u"1,0.149,0.859,0.918,2,1.000,0.000,0.000";

// The steps are 20 but for the one from 60 to 90, so don't compute one value from the next.
constexpr std::u16string_view turns = u"20.000,0.204,0.925,0.659,40.000,0.204,0.890,0.925,60.000,0.204,0.635,0.925,"
                                      u"90.000,0.204,0.420,0.925,110.000,0.298,0.204,0.925,130.000,0.549,0.204,0.925,"
                                      u"150.000,0.188,0.231,0.890";

// Seven equal parts of 3, rounded to three places: 3 / 7 gives 0.429 and 6 / 7 gives 0.857.
constexpr std::u16string_view lengths =
    u"0.429,0.549,0.204,0.925,0.857,0.298,0.204,0.925,1.286,0.204,0.420,0.925,1.714,0.204,0.635,0.925,"
    u"2.143,0.204,0.890,0.925,2.571,0.204,0.925,0.659,3.000,0.855,0.204,0.925";

constexpr std::u16string_view interferences = u"1,0.0,1.0,0.0,2,1.0,0.0,0.0,3,1.0,1.0,0.0,4,0.5,0.5,0.5";

constexpr std::u16string_view heights =
    u"1,1.0,0.0,0.0,2,1.0,0.68,0.25,3,0.5,0.5,0.5,4,0.22,0.84,0.31,5,0.20,0.51,0.25";

// Eleven entries from 0 to 5 in steps of 0.5, with red at 0 and blue at the far end.
constexpr std::u16string_view poleAngles =
    u"0.0,1.0,0.0,0.0,0.5,1.0,0.459,0.459,1.0,1.0,0.8,0.4,1.5,1.0,0.847,0.537,2.0,0.8,1.0,0.4,"
    u"2.5,0.6,1.0,0.8,3.0,0.4,1.0,1.0,3.5,0.2,0.8,1.0,4.0,0.2,0.6,1.0,4.5,0.0,0.4,1.0,5.0,0.0,0.0,1.0";

using enum ValueKind;
using enum ColourSource;
// Columns are filled by position, so a row without axes must still write NoAxis to reach a later
// one, as ToolpathFeedScheme does for Feeds. Shorter rows leave the rest to the defaults.
constexpr RotaryAxes NoAxis = RotaryAxes::None;
constexpr RotaryAxes First = RotaryAxes::First;
constexpr RotaryAxes Second = RotaryAxes::Second;
constexpr RotaryAxes Both = RotaryAxes::Both;

} // namespace

// Rows must stand in the order of ToolpathDrawModes. The compiler rejects a surplus row, but fills
// up missing ones with defaults and doesn't notice two that are swapped.
const std::array<DrawMode, 22> drawModes{{
    {u"ToolpathNoneScheme", Integer, 20, u"1,0.,0.,0."},
    {u"ToolnumberScheme", Integer, 1, numbers},
    {u"OperationnumberScheme", Integer, 2, numbers},
    {u"OperationHighlightScheme", Name, 80, u"1,0.769,0.542,0.000,2,0.369,0.573,0.691"},
    {u"ToolpathsequenceScheme", Integer, 5, sequence},
    {u"ToolpathFirstRotaryAxisScheme", Real, 10, angles, First},
    {u"ToolpathSecondRotaryAxisScheme", Real, 10, angles, Second},
    {u"ToolpathFirstRotaryAxisValueChangeScheme", Real, 83, angleChanges, First},
    {u"ToolpathSecondRotaryAxisValueChangeScheme", Real, 83, angleChanges, Second},
    {u"ToolpathFirstRotaryAxisReversalScheme", Name, 16, reversals, First, Colouring, true},
    {u"ToolpathSecondRotaryAxisReversalScheme", Name, 16, reversals, Second, Colouring, true},
    {u"ToolpathFirstRotaryAxisChangeScheme", Real, 19, speeds, First},
    {u"ToolpathSecondRotaryAxisChangeScheme", Real, 19, speeds, Second},
    {u"ToolpathToolAxisChangeScheme", Real, 19, speeds, Both},
    {u"ToolpathLiniarAxisReversalScheme", Name, 31, returns, NoAxis, Colouring, true},
    {u"ToolpathLiniarAxisOrientationChangeScheme", Real, 32, turns},
    {u"ToolpathSegmentLengthScheme", Real, 47, lengths},
    {u"ToolpathObjectInterferenceScheme", Name, 51, interferences, NoAxis, Interferences, true},
    {u"ToolpathFeedScheme", Name, 53, u"1,0.0,0.502,1.0,2,1.0,1.0,0.0", NoAxis, Feeds},
    {u"ToolpathHeightScheme", Name, 54, heights, NoAxis, Colouring, true},
    {u"ToolpathAxisPoleScheme", Real, 55, poleAngles, Both},
    {u"ToolpathRemovedMaterialScheme", Name, 77, u"1,0.0,0.765625,0.765625"},
}};

// Mode 3 gives the fourth row, OperationHighlightScheme. The check comes first because the
// subscript of the array has none of its own.
const DrawMode& GetDrawMode(vxToolpathColorScheme::ToolpathDrawModes mode)
{
    if (!IsDrawMode(mode))
        throw vxRovanToolpathExceptionHandler(0, u"Draw mode not defined");
    return drawModes[static_cast<std::size_t>(mode)];
}

} // namespace tpgraphic
