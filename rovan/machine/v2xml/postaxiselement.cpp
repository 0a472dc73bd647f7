/*
 * Converts axes and spindles of a post definition to and from the attributes of XML elements.
 * Words for order and position go through tables indexed by the enum values, and vectors through
 * sets of three attribute names. Reading an axis depends on the axes read before it, because a
 * locked one may leave out its order. Directions of translation axes on the table change their
 * sign on the way in and again on the way out.
 */
#include <rovan/machine/v2xml/postaxiselement.h>

#include <rovan/machine/v2xml/attributes.h>

#include <post/vxPostException.h>

#include <array>
#include <tinyxml.h>

namespace rovan
{
namespace
{

using post::GenericAxis;
using post::vxPostException;
using Type = GenericAxis::Type;
using Order = GenericAxis::Order;
using Position = GenericAxis::Position;
using AxisDirection = vxGenericPostDef::Direction;

using VectorNames = std::array<const char*, 3>;
constexpr VectorNames DirectionNames = {"x", "y", "z"};
constexpr VectorNames SecondDirectionNames = {"dx", "dy", "dz"};
constexpr VectorNames PointNames = {"rzx", "rzy", "rzz"};

// The index of a word is the value of its enumerator, so these tables must keep the order of the
// enums.
constexpr const char16_t* OrderWords[] = {u"first", u"second", u"third"};
constexpr const char16_t* PositionWords[] = {u"head", u"table"};

// T sets the precision in which the text is read: double for directions, float for points.
template <std::floating_point T>
AxisDirection ReadVector(const TiXmlElement& element, const VectorNames& names)
{
    return {GetNumber<T>(element, names[0]), GetNumber<T>(element, names[1]), GetNumber<T>(element, names[2])};
}

void WriteVector(TiXmlElement& element, const VectorNames& names, const AxisDirection& vector)
{
    SetNumber(element, names[0], vector.x, PlaceDecimals);
    SetNumber(element, names[1], vector.y, PlaceDecimals);
    SetNumber(element, names[2], vector.z, PlaceDecimals);
}

/// Nothing for another word.
template <class Value, std::size_t Count>
std::optional<Value> Find(const char16_t* const (&words)[Count], const misc::vxstring& word)
{
    for (std::uint32_t index = 0; index < Count; ++index)
        if (word == words[index])
            return static_cast<Value>(index);
    return std::nullopt;
}

template <class Value, std::size_t Count>
const char16_t* GetWord(const char16_t* const (&words)[Count], Value value, const char16_t* otherwise)
{
    const auto index = static_cast<std::size_t>(value);
    // A value outside the table gets the substitute word instead of reading past the end. A
    // negative one becomes a huge index and ends there too.
    return index < Count ? words[index] : otherwise;
}

/// The place of a locked axis without one is behind the last rotation axis.
Order GetNextOrder(const std::vector<GenericAxis>& before)
{
    // Without rotation axes before it, the axis is First. After First comes Second, after Second
    // comes Third, and there is no place left once a rotation axis is Third. Translation axes
    // don't count, and the last rotation axis in the list decides.
    Order order = Order::First;
    for (const GenericAxis& axis : before)
    {
        if (axis.type != Type::Rotation)
            continue;
        if (axis.order == Order::Third)
            throw vxPostException(post::codes::UnknownAxisOrder);
        order = axis.order == Order::First ? Order::Second : Order::Third;
    }
    return order;
}

Order ReadOrder(const TiXmlElement& element, bool isLocked, const std::vector<GenericAxis>& before)
{
    // A known word counts even for a locked axis; the place is only worked out when there is none.
    if (const auto order = Find<Order>(OrderWords, GetText(element, "order")))
        return *order;
    if (!isLocked)
        throw vxPostException(post::codes::UnknownAxisOrder);
    return GetNextOrder(before);
}

Position ReadPosition(const TiXmlElement& element, bool mayBeMissing)
{
    if (const auto position = Find<Position>(PositionWords, GetText(element, "pos")))
        return *position;
    if (!mayBeMissing)
        throw vxPostException(post::codes::UnknownAxisPosition);
    // Reached only by locked rotation axes, whose direction doesn't depend on the position.
    return Position::Head;
}

/// Definitions hold the direction in which the tool moves along the workpiece. Files hold that of the axis itself,
/// which for a table is the opposite one.
bool IsReversed(const GenericAxis& axis)
{
    return axis.type == Type::Translation && axis.position == Position::Table;
}

} // namespace

GenericAxis ReadPostAxis(const TiXmlElement& element, const std::vector<GenericAxis>& before)
{
    GenericAxis axis;
    axis.name = GetText(element, "id");
    // Any other word, or none, makes a translation axis.
    axis.type = GetText(element, "type") == u"rotation" ? Type::Rotation : Type::Translation;
    axis.direction = ReadPostDirection(element);
    // One of the two attributes is enough for both limits to be read. Without either, the axis
    // keeps the limits it was created with.
    if (!GetText(element, "minvalue").empty() || !GetText(element, "maxvalue").empty())
    {
        axis.minimum = GetLimit(element, "minvalue");
        axis.maximum = GetLimit(element, "maxvalue");
    }
    // Equal limits, such as 0 and 0, leave no room to move. The limits must be set before this
    // line, since the order and the position below may be missing only for locked axes.
    const bool isLocked = axis.minimum == axis.maximum;
    axis.order = ReadOrder(element, isLocked, before);
    if (axis.type == Type::Rotation)
        axis.point = ReadVector<float>(element, PointNames);
    // A locked translation axis still needs its position, because the sign of its direction
    // depends on it.
    axis.position = ReadPosition(element, isLocked && axis.type == Type::Rotation);
    // Type, position and direction must all be set by now. A table axis with x = 1 in the file
    // gets x = -1 here.
    if (IsReversed(axis))
        axis.direction = -1.0 * axis.direction;
    return axis;
}

vxGenericPostDef::Spindle ReadPostSpindle(const TiXmlElement& element)
{
    vxGenericPostDef::Spindle spindle{ReadPostDirection(element), std::nullopt};
    const auto isThere = [&](const char* name) { return !GetText(element, name).empty(); };
    // The second direction counts only when its three attributes all have text; with "dx" and "dy"
    // alone the spindle has just one direction.
    if (std::ranges::all_of(SecondDirectionNames, isThere))
        spindle.secondDirection = ReadVector<double>(element, SecondDirectionNames);
    return spindle;
}

AxisDirection ReadPostDirection(const TiXmlElement& element)
{
    return ReadVector<double>(element, DirectionNames);
}

void WritePostAxis(TiXmlElement& element, const GenericAxis& axis)
{
    const bool isRotation = axis.type == Type::Rotation;
    SetText(element, "id", axis.name);
    SetText(element,
            "type",
            isRotation                       ? u"rotation"
            : axis.type == Type::Translation ? u"translation"
                                             : u"unknown_axis_type");
    // ReadOrder doesn't know the substitute word: it then throws, or works out the place if the
    // axis is locked.
    SetText(element, "order", GetWord(OrderWords, axis.order, u"unknown_order"));
    SetText(element, "pos", GetWord(PositionWords, axis.position, u"unknown_position"));
    // Undoes the change of sign in ReadPostAxis, so that reading and writing an axis leaves its
    // direction as it was. Both must go by IsReversed.
    WritePostDirection(element, IsReversed(axis) ? -1.0 * axis.direction : axis.direction);
    SetNumber(element, "minvalue", axis.minimum, PlaceDecimals);
    SetNumber(element, "maxvalue", axis.maximum, PlaceDecimals);
    // Only rotation axes have their point read back, so the others don't write one.
    if (isRotation)
        WriteVector(element, PointNames, axis.point);
}

void WritePostSpindle(TiXmlElement& element, const misc::vxstring& name, const vxGenericPostDef::Spindle& spindle)
{
    SetText(element, "id", name);
    SetText(element, "type", u"spindle");
    WritePostDirection(element, spindle.direction);
    // Without a second direction its attributes aren't written, which ReadPostSpindle takes as
    // none. Those that the element already has are not removed.
    if (spindle.secondDirection)
        WriteVector(element, SecondDirectionNames, *spindle.secondDirection);
}

void WritePostDirection(TiXmlElement& element, const AxisDirection& direction)
{
    WriteVector(element, DirectionNames, direction);
}

} // namespace rovan
