/*
 * Carries the settings of a vxQDLParam to and from the "param" children of a "qdlParam" element.
 * One constant table pairs each attribute name with a function that reads it and one that writes
 * it, so both directions rest on the same list. Reading goes by the elements of the file and looks
 * up the table for each; writing goes by the table and makes one element per entry. A new setting
 * therefore needs an entry in the table and no change to the two loops.
 */
#include <rovan/machine/v2xml/postparameters.h>

#include <rovan/machine/v2xml/attributes.h>

#include <post/vxQDLParam.h>

#include <algorithm>
#include <array>
#include <tinyxml.h>

namespace rovan
{
namespace
{

using post::vxQDLParam;

// Used by the numbers that don't bring a precision of their own. The toolpath tolerance asks for
// 13 instead, as a value like 0.0000001 would have no digit left at six.
constexpr unsigned short Decimals = 6;

/// How one parameter stands in the file: as the only attribute of an element.
struct Parameter
{
    const char* key;
    // Gets the key handed in with each call, because a plain function pointer can't hold it.
    void (*read)(const TiXmlElement& element, const char* key, vxQDLParam& parameters);
    void (*write)(TiXmlElement& element, const char* key, const vxQDLParam& parameters);
};

// The member is a template argument so that the lambdas capture nothing. Only then do they turn
// into plain function pointers, and the table can be a constant.
template <bool vxQDLParam::* Member>
constexpr Parameter Flag(const char* key)
{
    return {key,
            [](const TiXmlElement& element, const char* name, vxQDLParam& parameters)
            { parameters.*Member = IsTrue(element, name); },
            [](TiXmlElement& element, const char* name, const vxQDLParam& parameters)
            { SetBool(element, name, parameters.*Member); }};
}

// Built like Flag. The precision counts for writing only; reading takes the number as GetLimit
// gives it, and what that throws goes on to the caller.
template <double vxQDLParam::* Member, unsigned short Precision = Decimals>
constexpr Parameter Number(const char* key)
{
    return {key,
            [](const TiXmlElement& element, const char* name, vxQDLParam& parameters)
            { parameters.*Member = GetLimit(element, name); },
            [](TiXmlElement& element, const char* name, const vxQDLParam& parameters)
            { SetNumber(element, name, parameters.*Member, Precision); }};
}

/// The words stand for 0, 1 and so on. Others change nothing, and the last one is written for all further numbers.
template <auto Member, const auto& Words>
constexpr Parameter Choice(const char* key)
{
    return {key,
            [](const TiXmlElement& element, const char* name, vxQDLParam& parameters)
            {
                using Value = std::remove_reference_t<decltype(parameters.*Member)>;
                // The text is a string object, so words are compared by content and not by
                // address. The position found is the value: "angles" stands at index 1 of
                // InterpolationTypes and is stored as 1.
                const auto* const word = std::ranges::find(Words, GetText(element, name));
                if (word != std::end(Words))
                    parameters.*Member = static_cast<Value>(word - std::begin(Words));
            },
            [](TiXmlElement& element, const char* name, const vxQDLParam& parameters)
            {
                // A negative number becomes a huge one here, so the limit below catches it too.
                // With the three interpolation types, 7 gives min(7, 2) = 2 and is written as
                // "axis".
                const auto value = static_cast<std::size_t>(parameters.*Member);
                SetText(element, name, Words[std::min(value, std::size(Words) - 1)]);
            }};
}

// In this list and those that follow, the position of a word is the number it stands for. Sorting
// a list or putting a word in the middle would change the meaning of existing files.
constexpr const char16_t* MachineLimits[] = {
    u"no_limits", u"translational_limits", u"rotational_limits", u"all_limits"};
// "third_solution" stands last and not beside the other two because its number is 4.
constexpr const char16_t* StartAngleTypes[] = {
    u"between_two_solutions", u"first_solution", u"second_solution", u"provide_translation", u"third_solution"};
constexpr const char16_t* StartAngleSolutions[] = {u"use_first_solution", u"use_second_solution"};
constexpr const char16_t* PoleHandlings[] = {u"freeze_angle_around_pole",
                                             u"use_rotation_angle_around_pole",
                                             u"linear_interpolation",
                                             u"smooth_interpolation",
                                             u"force_head_and_table_rotation"};
constexpr const char16_t* InterpolationTypes[] = {u"vectors", u"angles", u"axis"};
// "use_custom" has to stay last: numbers beyond the list are then written as custom too, which
// fits the test for the direction in StartTranslation.
constexpr const char16_t* StartTranslations[] = {
    u"use_x_plus", u"use_x_minus", u"use_y_plus", u"use_y_minus", u"use_z_plus", u"use_z_minus", u"use_custom"};

// This value is reached through a pair of methods and not as a member, so Number can't serve for
// it.
constexpr Parameter PoleAngleTolerance = {"pole_angle_tol_degree",
                                          [](const TiXmlElement& element, const char* key, vxQDLParam& parameters)
                                          { parameters.SetPoleAngleTolDegree(GetLimit(element, key)); },
                                          [](TiXmlElement& element, const char* key, const vxQDLParam& parameters)
                                          { SetNumber(element, key, parameters.GetPoleAngleTolDegree(), Decimals); }};

/// The one flag that other words than "true" and "false" leave alone.
constexpr Parameter LimitedTravel = {"limit_linear_axis_travel",
                                     [](const TiXmlElement& element, const char* key, vxQDLParam& parameters)
                                     {
                                         const misc::vxstring word = GetText(element, key);
                                         // Flag would store what IsTrue answers for any word. Here
                                         // a word like "yes" keeps the value that was there
                                         // before.
                                         if (word == u"true" || word == u"false")
                                             parameters.limitLinearAxisTravel = word == u"true";
                                     },
                                     Flag<&vxQDLParam::limitLinearAxisTravel>("").write};

/// A direction of the file's own stands beside the word for it.
constexpr Parameter StartTranslation = {
    "solution_for_start_translation",
    [](const TiXmlElement& element, const char* key, vxQDLParam& parameters)
    {
        // Only the function is borrowed from Choice; it gets the key as an argument like those
        // called from the table.
        Choice<&vxQDLParam::solutionForStartTranslation, StartTranslations>(key).read(element, key, parameters);
        // Two coordinates make no direction: if one is missing or empty, the previous direction
        // stays whole.
        const bool isWhole =
            !GetText(element, "x").empty() && !GetText(element, "y").empty() && !GetText(element, "z").empty();
        // The coordinates count only beside "use_custom". With "use_x_plus" they are passed over,
        // even when all three are there.
        if (GetText(element, key) == u"use_custom" && isWhole)
            parameters.customStartTranslation = {
                GetNumber<double>(element, "x"), GetNumber<double>(element, "y"), GetNumber<double>(element, "z")};
    },
    [](TiXmlElement& element, const char* key, const vxQDLParam& parameters)
    {
        Choice<&vxQDLParam::solutionForStartTranslation, StartTranslations>(key).write(element, key, parameters);
        // The fixed directions are fully told by their word, so they get no coordinates.
        if (parameters.solutionForStartTranslation < vxQDLParam::UseCustom)
            return;
        SetNumber(element, "x", parameters.customStartTranslation.x, Decimals);
        SetNumber(element, "y", parameters.customStartTranslation.y, Decimals);
        SetNumber(element, "z", parameters.customStartTranslation.z, Decimals);
    }};

/// In the order in which they are written, and looked for in an element that has several.
constexpr Parameter Parameters[] = {
    Flag<&vxQDLParam::autoAnglePair>("auto_angle_pair"),
    Flag<&vxQDLParam::angleSelectOtherPair>("angle_select_other_pair"),
    Number<&vxQDLParam::angleChangeLimit>("angle_change_limit"),
    Number<&vxQDLParam::interpolationStep>("interpolation_step"),
    Number<&vxQDLParam::interpolationRapidRateStep>("interpolation_rapid_rate_step"),
    Number<&vxQDLParam::interpolationDist>("interpolation_dist"),
    Number<&vxQDLParam::interpolationRapidRateDist>("interpolation_rapid_rate_dist"),
    Flag<&vxQDLParam::interpolationDistEnable>("interpolation_dist_enable"),
    Flag<&vxQDLParam::interpolationRapidRateDistEnable>("interpolation_rapid_rate_dist_enable"),
    Flag<&vxQDLParam::interpolationStepEnable>("interpolation_step_enable"),
    Flag<&vxQDLParam::interpolationRapidRateStepEnable>("interpolation_rapid_rate_step_enable"),
    Number<&vxQDLParam::retractDistForLargeAngleChange>("retract_dist_for_large_angle_change"),
    PoleAngleTolerance,
    Number<&vxQDLParam::angleTolForMachineLimits>("angle_tol_degree_for_machine_limits"),
    Choice<&vxQDLParam::machineLimits, MachineLimits>("machine_limits"),
    Choice<&vxQDLParam::startAngleType, StartAngleTypes>("start_angle_type"),
    Choice<&vxQDLParam::solutionForStartAngleType, StartAngleSolutions>("solution_for_start_angle_type"),
    Number<&vxQDLParam::preferredStartAngle>("preferred_start_angle_val_degree"),
    Flag<&vxQDLParam::startRotationAngleEnable>("start_rotation_angle_enable"),
    Choice<&vxQDLParam::poleHandling, PoleHandlings>("pole_handling"),
    Flag<&vxQDLParam::toolpathAlignmentEnable>("toolpath_alignment_enable"),
    Choice<&vxQDLParam::interpolationType, InterpolationTypes>("interpolation_type"),
    Flag<&vxQDLParam::retractToolAtMaxEnable>("retract_tool_at_max_enable"),
    Number<&vxQDLParam::toolpathTolerance, 13>("toolpath_tolerance"),
    Flag<&vxQDLParam::firstSolutionCloseTo0Enable>("first_solution_close_to_0_enable"),
    Flag<&vxQDLParam::filterDuplicateMoves>("filter_duplicate_moves"),
    Flag<&vxQDLParam::retractAndRewindEnable>("retract_and_rewind_enable"),
    Flag<&vxQDLParam::retractAndRewindAngleEnable>("retract_and_rewind_angle_enable"),
    Number<&vxQDLParam::retractAndRewindAngleStep>("retract_and_rewind_angle_step"),
    StartTranslation,
    LimitedTravel,
};

} // namespace

// Settings are stored one by one as they are read. When a number throws, those before it have
// already changed, so a caller that needs all or nothing must pass a copy.
void ReadPostParameters(const TiXmlElement& element, vxQDLParam& parameters)
{
    // Elements are taken in document order, so of two with the same key the later one wins.
    for (const TiXmlElement* child = element.FirstChildElement("param"); child != nullptr;
         child = child->NextSiblingElement("param"))
    {
        // An attribute without text counts as missing and so can't reset a setting.
        const auto isThere = [&](const Parameter& parameter) { return !GetText(*child, parameter.key).empty(); };
        // Just one setting is taken per element. If "pole_handling" and "auto_angle_pair" share
        // one, only the latter is read, as it comes first in the table. An element without a known
        // key is skipped.
        const auto* const parameter = std::ranges::find_if(Parameters, isThere);
        if (parameter != std::end(Parameters))
            parameter->read(*child, parameter->key, parameters);
    }
}

// Writes the settings whatever their values, also those that equal a default, so the result
// doesn't depend on the defaults of whoever reads it.
void WritePostParameters(TiXmlElement& postSettings, const vxQDLParam& parameters)
{
    // InsertEndChild stores a copy and returns it. Attributes must go to that copy, since the
    // temporary is gone after this line.
    TiXmlElement& all = *postSettings.InsertEndChild(TiXmlElement("qdlParam"))->ToElement();
    for (const Parameter& parameter : Parameters)
        parameter.write(*all.InsertEndChild(TiXmlElement("param"))->ToElement(), parameter.key, parameters);
}

} // namespace rovan
