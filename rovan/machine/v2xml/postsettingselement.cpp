/*
 * Turns a "post_settings" element into a vxGenericPostDef and back. Reading checks the version,
 * hands the children to ReadPart one by one in document order, and then lets Complete work out
 * what depends on several of them. The order in the file matters: an axis is read with those
 * before it at hand, and a saw direction needs its spindle and the "use" element first. Writing
 * puts spindles before axes and axes before the use of the tool, and leaves out optional parts
 * that aren't set.
 */
#include <rovan/machine/v2xml/postsettingselement.h>

#include <rovan/machine/v2xml/attributes.h>
#include <rovan/machine/v2xml/postaxiselement.h>
#include <rovan/machine/v2xml/postparameters.h>

#include <post/vxPostException.h>

#include <algorithm>
#include <string_view>
#include <tinyxml.h>

namespace rovan
{
namespace
{

using post::GenericAxis;
using post::vxPostException;
using DetectionMode = vxGenericPostDef::DetectionMode;
using MachineType = vxGenericPostDef::MachineType;

constexpr double ShortestDirection = 1e-8; ///< what is shorter has no digits left in the file

// The tree keeps a copy of the new element and owns it. The reference points to that copy, so it
// can be filled after the call and lives as long as the parent holds it.
TiXmlElement& AddElement(TiXmlElement& parent, const char* name)
{
    return *parent.InsertEndChild(TiXmlElement(name))->ToElement();
}

// Files from before hold the words "unknown..." for what was not given.

DetectionMode ReadDetectionMode(const TiXmlElement& element)
{
    // The mode is required: an empty word matches nothing below and ends in the exception, unlike
    // an empty machine type.
    const misc::vxstring word = GetText(element, "detection_mode");
    if (word == u"autodetect_full")
        return DetectionMode::AutodetectFull;
    if (word == u"autodetect_semiautomatic")
        return DetectionMode::AutodetectSemiautomatic;
    if (word == u"manual_mode")
        return DetectionMode::ManualMode;
    if (word == u"unknown_detection_mode")
        return DetectionMode::NotGiven;
    throw vxPostException(post::codes::UnknownDetectionMode);
}

const char16_t* GetWord(DetectionMode mode)
{
    switch (mode)
    {
    case DetectionMode::AutodetectSemiautomatic:
        return u"autodetect_semiautomatic";
    case DetectionMode::ManualMode:
        return u"manual_mode";
    // A mode that was not given is written as full detection, so it comes back as AutodetectFull
    // and not as NotGiven.
    default:
        return u"autodetect_full";
    }
}

MachineType ReadMachineType(const TiXmlElement& element)
{
    const misc::vxstring word = GetText(element, "machine_type");
    // No error, as the type can still be inferred from the axes in Complete.
    if (word.empty() || word == u"unknown_machine_definition_type")
        return MachineType::NotGiven;
    if (word == u"mill")
        return MachineType::Mill;
    if (word == u"turn")
        return MachineType::Turn;
    // Both words give the same type, and GetWord knows only "contour" for it. A file with
    // "chain_saw" therefore changes its word when it is written again.
    if (word == u"contour" || word == u"chain_saw")
        return MachineType::Contour;
    throw vxPostException(post::codes::UnknownMachineMode);
}

/// Empty when there is none.
const char16_t* GetWord(MachineType type)
{
    switch (type)
    {
    case MachineType::Mill:
        return u"mill";
    case MachineType::Turn:
        return u"turn";
    case MachineType::Contour:
        return u"contour";
    // WritePostSettings takes the empty word as a sign to leave the attribute out.
    default:
        return u"";
    }
}

post::vxMachDynamics ReadDynamics(const TiXmlElement& element, measures::vxMeasurable::Units units)
{
    // Rates and times may be left out and are then 0. GetLimit is asked only when there is text to
    // read.
    const auto read = [&](const char* name) { return GetText(element, name).empty() ? 0 : GetLimit(element, name); };
    post::vxMachDynamics dynamics(units);
    dynamics.feedRate = read("feed_rate");
    dynamics.rapidRate = read("rapid_rate");
    dynamics.toolChangeTime = read("tool_change_time");
    return dynamics;
}

void ReadUse(const TiXmlElement& element, vxGenericPostDef& definition)
{
    definition.toolName = GetText(element, "tool_name");
    definition.workpieceName = GetText(element, "workpiece_name");
    // The name goes first: when an element has both attributes, "workpiece" isn't looked at.
    // WritePostSettings likewise writes only one of the two.
    if (definition.workpieceName.empty())
        definition.workpiece = GetText(element, "workpiece");
}

/// Counts only after the spindle and the use of its tool.
void ReadSawDirection(const TiXmlElement& element, vxGenericPostDef& definition)
{
    const vxGenericPostDef::Direction direction = ReadPostDirection(element);
    const auto spindle = definition.spindles.find(definition.toolName);
    // Without a spindle of the tool's name the direction is dropped without an error. One equal to
    // the default Direction counts as not given and leaves the spindle as it was read.
    if (spindle != definition.spindles.end() && direction != vxGenericPostDef::Direction())
        spindle->second.secondDirection = direction;
}

// The parameters come by value, so a read that fails halfway spoils only this copy and the
// defaults stay usable.
post::vxQDLParam ReadParameters(const TiXmlElement& element, post::vxQDLParam parameters)
{
    try
    {
        ReadPostParameters(element, parameters);
        return parameters;
    }
    catch (const misc::vxException& error)
    {
        // The caller gets a post exception here too, with the first error passed along as the
        // cause.
        throw vxPostException(post::codes::InvalidParameters, &error);
    }
}

// Elements with other names are skipped. Spindles are told from axes by their type, so that test
// must come before the general one for "axis"; a second spindle with the same id replaces the
// first. Each "qdlParam" starts again from the defaults, so a second one replaces the first and
// doesn't add to it.
void ReadPart(const TiXmlElement& element, const post::vxQDLParam& defaults, vxGenericPostDef& definition)
{
    const std::string_view name = element.ValueStr();
    if (name == "post_data")
    {
        definition.detectionMode = ReadDetectionMode(element);
        // A missing type doesn't overwrite one that an earlier "post_data" has set.
        if (const MachineType type = ReadMachineType(element); type != MachineType::NotGiven)
            definition.machineType = type;
    }
    else if (name == "machine_dynamics")
        definition.machineDynamics = ReadDynamics(element, definition.GetUnits());
    else if (name == "axis" && GetText(element, "type") == u"spindle")
        definition.spindles.insert_or_assign(GetText(element, "id"), ReadPostSpindle(element));
    else if (name == "axis")
        definition.axes.push_back(ReadPostAxis(element, definition.axes));
    else if (name == "use")
        ReadUse(element, definition);
    else if (name == "dynamic_direction")
    {
        if (const auto direction = ReadPostDirection(element); direction != vxGenericPostDef::Direction())
            definition.dynamicDirection = direction;
    }
    else if (name == "saw_direction")
        ReadSawDirection(element, definition);
    else if (name == "qdlParam")
        definition.parameters = ReadParameters(element, defaults);
}

// Lists the translations from first to third, then the rotations in the same way, whatever their
// order in the file. Axes read as C, Z, X, Y, with X, Y and Z as first to third translation, give
// X, Y, Z, C.
std::vector<misc::vxstring> OrderNames(const vxGenericPostDef& definition)
{
    using enum GenericAxis::Order;
    std::vector<misc::vxstring> names;
    for (const GenericAxis::Order order : {First, Second, Third})
    {
        const GenericAxis* const axis = definition.FindAxis(GenericAxis::Type::Translation, order);
        // All three translations are needed, each with a name.
        if (axis == nullptr || axis->name.empty())
            throw vxPostException(post::codes::InvalidAxisNames);
        names.push_back(axis->name);
    }
    // A rotation that is missing or has no name leaves no gap. The fourth name can thus belong to
    // the second rotation.
    for (const GenericAxis::Order order : {First, Second, Third})
        if (const GenericAxis* const axis = definition.FindAxis(GenericAxis::Type::Rotation, order);
            axis != nullptr && !axis->name.empty())
            names.push_back(axis->name);
    return names;
}

/// What a machine with these axes is taken for when the file doesn't say it.
MachineType InferMachineType(const vxGenericPostDef& definition)
{
    const auto isLocked = [&](GenericAxis::Order order)
    {
        const GenericAxis* const axis = definition.FindAxis(GenericAxis::Type::Rotation, order);
        // Equal limits, such as 0 and 0, leave no room to turn. A rotation that doesn't exist
        // isn't locked.
        return axis != nullptr && axis->minimum == axis->maximum;
    };
    const auto spindle = definition.spindles.find(definition.toolName);
    const bool hasSaw = spindle != definition.spindles.end() && spindle->second.secondDirection;
    // Locked axes count as well. Five axes whose first rotation goes from 0 to 0 make a Turn,
    // while five with both rotations free make a Mill. A saw, known by the second direction of the
    // tool's spindle, matters only with six.
    switch (definition.axes.size())
    {
    case 3:
    case 4:
        return MachineType::Mill;
    case 5:
        return isLocked(GenericAxis::Order::First) || isLocked(GenericAxis::Order::Second) ? MachineType::Turn
                                                                                           : MachineType::Mill;
    case 6:
        return hasSaw ? MachineType::Contour : MachineType::Mill;
    // One, two or more than six axes. None at all doesn't get here, since Complete asks only when
    // there are axes.
    default:
        throw vxPostException(post::codes::UnknownMachineMode);
    }
}

/// Works out what follows from the parts.
void Complete(vxGenericPostDef& definition)
{
    // With fewer axes the names stay empty, and a definition without axes passes.
    if (definition.axes.size() >= 3)
        definition.axisOrderNames = OrderNames(definition);
    const auto spindle = definition.spindles.find(definition.toolName);
    // Without such a spindle the direction keeps the value it had.
    if (spindle != definition.spindles.end())
        definition.toolSpindleDirection = spindle->second.direction;
    // A type given in the file is kept, even if the axes would suggest another.
    if (!definition.axes.empty() && definition.machineType == MachineType::NotGiven)
        definition.machineType = InferMachineType(definition);

    // In these two modes a named tool must have its spindle. Full detection does without, and so
    // does a mode that was not given.
    const bool needsSpindle = definition.detectionMode == DetectionMode::ManualMode ||
                              definition.detectionMode == DetectionMode::AutodetectSemiautomatic;
    if (needsSpindle && !definition.toolName.empty() && spindle == definition.spindles.end())
        throw vxPostException(post::codes::UnknownTool);
}

void WriteDynamics(TiXmlElement& settings, const post::vxMachDynamics& dynamics)
{
    TiXmlElement& element = AddElement(settings, "machine_dynamics");
    SetNumber(element, "feed_rate", dynamics.feedRate, PlaceDecimals);
    SetNumber(element, "rapid_rate", dynamics.rapidRate, PlaceDecimals);
    SetNumber(element, "tool_change_time", dynamics.toolChangeTime, PlaceDecimals);
}

void WriteSpindles(TiXmlElement& settings, const vxGenericPostDef& definition)
{
    for (const auto& [name, spindle] : definition.spindles)
        WritePostSpindle(AddElement(settings, "axis"), name, spindle);
    // The direction of the tool would be lost without a spindle to hold it, so one is made up
    // under the tool's name, without a second direction.
    if (definition.spindles.empty())
        WritePostSpindle(AddElement(settings, "axis"), definition.toolName, {definition.toolSpindleDirection, {}});
}

} // namespace

vxGenericPostDef ReadPostSettings(const TiXmlElement& element, float version, const post::vxQDLParam& defaults)
{
    // Comes before anything is read, so an old file fails for its version and not for some element
    // in it.
    if (version < FirstPostSettingsVersion)
        throw vxPostException(post::codes::VersionTooOld);
    vxGenericPostDef definition(defaults.GetUnits());
    definition.version = version;
    definition.id = GetText(element, "id");
    // The file has one attribute for both. On writing it is filled from the name, so a changed id
    // alone isn't saved.
    definition.name = definition.id;
    for (const TiXmlElement* part = element.FirstChildElement(); part != nullptr; part = part->NextSiblingElement())
        ReadPart(*part, defaults, definition);
    // Has to wait for the last part, as spindle, tool name and axes may come in any order.
    Complete(definition);
    return definition;
}

void WritePostSettings(TiXmlElement& postDefinition, const vxGenericPostDef& definition)
{
    TiXmlElement& settings = AddElement(postDefinition, "post_settings");
    SetText(settings, "id", definition.name);
    TiXmlElement& data = AddElement(settings, "post_data");
    SetText(data, "detection_mode", GetWord(definition.detectionMode));
    if (const misc::vxstring type = GetWord(definition.machineType); !type.empty())
        SetText(data, "machine_type", type);
    if (definition.machineDynamics)
        WriteDynamics(settings, *definition.machineDynamics);

    WriteSpindles(settings, definition);
    // The stored order must be kept, because ReadPostAxis judges an axis with those before it.
    for (const GenericAxis& axis : definition.axes)
        WritePostAxis(AddElement(settings, "axis"), axis);
    TiXmlElement& use = AddElement(settings, "use");
    SetText(use, "tool_name", definition.toolName);
    if (definition.workpiece.empty())
        SetText(use, "workpiece_name", definition.workpieceName);
    else
        SetText(use, "workpiece", definition.workpiece);
    // A direction too short for the file is left out; reading then finds none instead of one made
    // of zeros.
    if (definition.dynamicDirection && GetLength(*definition.dynamicDirection) > ShortestDirection)
        WritePostDirection(AddElement(settings, "dynamic_direction"), *definition.dynamicDirection);
    if (definition.parameters)
        WritePostParameters(settings, *definition.parameters);
}

} // namespace rovan
