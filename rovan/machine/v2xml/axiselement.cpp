/*
 * Turns an element into an axis and back. ReadAxis makes the axis, then sets its limits, gathers
 * warnings, adds the validator and takes the start value last. This order matters, since the
 * validator and the check of the start get the limits from the axis. An unknown type or reversed
 * limits only lead to warnings, which also go to the log, while a number that can't be read raises
 * an exception. WriteAxis leaves the kind of validator to ValidatorWriter.
 */
#include <rovan/machine/v2xml/axiselement.h>

#include <rovan/machine/model/mkdRotationalAxis.h>
#include <rovan/machine/model/mkdTranslationalAxis.h>
#include <rovan/machine/v2xml/attributes.h>
#include <rovan/messages/applicationlog.h>

#include <cmath>

namespace rovan
{
namespace
{

// Reading and writing share these words, so a changed one would no longer match the files written
// before.
constexpr char16_t Rotation[] = u"rotation";
constexpr char16_t Translation[] = u"translation";

constexpr char16_t Continuous[] = u"cont";
constexpr char16_t Stepped[] = u"discrete_stepped";
constexpr char16_t Listed[] = u"discrete_list";

// The names of the three attributes that make up one point, so that the same two functions serve
// the direction and the centre.
struct PointAttributes
{
    const char* x;
    const char* y;
    const char* z;
};
constexpr PointAttributes Direction = {"x", "y", "z"};
constexpr PointAttributes Centre = {"rzx", "rzy", "rzz"};

mkdAxis::Point ReadPoint(const TiXmlElement& element, const PointAttributes& names)
{
    const auto x = GetNumber<float>(element, names.x);
    const auto y = GetNumber<float>(element, names.y);
    const auto z = GetNumber<float>(element, names.z);
    return {x, y, z};
}

void WritePoint(TiXmlElement& element, const PointAttributes& names, const mkdAxis::Point& point)
{
    SetNumber(element, names.x, point.x, PlaceDecimals);
    SetNumber(element, names.y, point.y, PlaceDecimals);
    SetNumber(element, names.z, point.z, PlaceDecimals);
}

misc::vxAutoPointer<mkdAxis> MakeAxis(const TiXmlElement& element, const misc::vxstring& name, mkdAxis::Units units)
{
    const mkdAxis::Point direction = ReadPoint(element, Direction);
    const misc::vxstring type = GetText(element, "type");
    // Only this exact word makes an axis that turns; anything else, even an empty type, gives one
    // that slides. The centre is read in the first case alone, and then all three of its numbers
    // must be there.
    if (type == Rotation)
        return misc::MakeAutoPointer<mkdRotationalAxis>(name, direction, ReadPoint(element, Centre), units);
    return misc::MakeAutoPointer<mkdTranslationalAxis>(name, direction, units);
}

/// Files may leave out the type of an axis that slides, but such an axis has no centre.
std::vector<misc::vxstring> FindFaults(const TiXmlElement& element, const mkdAxis& axis)
{
    std::vector<misc::vxstring> faults;
    const misc::vxstring type = GetText(element, "type");
    const bool hasCentre = !GetText(element, Centre.x).empty();
    if (type != Rotation && type != Translation && (!type.empty() || hasCentre))
        faults.push_back(u"The axis " + axis.GetName() + u" slides, for its type \"" + type + u"\" is neither \"" +
                         Rotation + u"\" nor \"" + Translation + u"\".");
    // Equal limits are no fault: such an axis has just one place.
    if (axis.GetMinValue() > axis.GetMaxValue())
        faults.push_back(u"The axis " + axis.GetName() +
                         u" can't go anywhere, for its minvalue is above its maxvalue.");
    return faults;
}

/// 0 if the limits allow it, else a value between them. Either may be infinite.
double FindStart(double minimum, double maximum)
{
    if (minimum <= 0 && maximum >= 0)
        return 0;
    // Limits of 10 and 30 give 20. From 10 to infinity the middle is infinite, so it is 10, and
    // from minus infinity to -5 only the maximum is left. A sum that overflows also falls back to
    // the minimum.
    for (const double start : {(minimum + maximum) * 0.5, minimum, maximum})
        if (std::isfinite(start))
            return start;
    return 0;
}

void ReadLimits(const TiXmlElement& element, mkdAxis& axis)
{
    // Without either limit the axis keeps those it was made with. If just one is missing, GetLimit
    // raises an error for its empty text.
    if (GetText(element, "minvalue").empty() && GetText(element, "maxvalue").empty())
        return;
    const double minimum = GetLimit(element, "minvalue");
    const double maximum = GetLimit(element, "maxvalue");
    axis.SetMinValue(minimum);
    axis.SetMaxValue(maximum);

    const double start = FindStart(minimum, maximum);
    axis.SetInitialValue(start);
    // Reversed limits allow no value at all, so the current one is left alone and only the initial
    // value is set.
    if (minimum <= maximum)
        axis.SetValue(start);
}

mkdAxis::Validator ReadValidator(const TiXmlElement& element, const mkdAxis& axis)
{
    const misc::vxstring type = GetText(element, "valuetype");
    if (type == Continuous)
        return {};
    if (type == Stepped)
    {
        // A step of 0 would never leave the first value, so 1 takes its place. A missing step is
        // an error, not 0.
        const auto step = GetNumber<double>(element, "step");
        return misc::MakeAutoPointer<misc::vxSteppingBasedDiscreteValueValidator<double>>(
            axis.GetMinValue(), axis.GetMaxValue(), step == 0 ? 1 : step);
    }
    // Some files have the list itself in place of the word for it.
    const std::vector<double> values = GetNumbers<double>(element, type == Listed ? "values" : "valuetype");
    // An absent valuetype ends here, too, and means that every value will do. A valuetype of
    // "0,90,180" gives three values, while an unknown word has already raised an error because it
    // is no number.
    if (values.empty())
        return {};
    return misc::MakeAutoPointer<misc::vxListBasedDiscreteValueValidator<double>>(
        std::list(values.begin(), values.end()));
}

// Lets the validator itself tell its kind through AcceptVisitor. A further kind needs a Visit here
// and a matching branch in ReadValidator.
class ValidatorWriter final : public misc::vxValueValidatorVisitor<double>
{
public:
    explicit ValidatorWriter(TiXmlElement& element) noexcept : m_element(element) {}

    void Visit(const misc::vxSteppingBasedDiscreteValueValidator<double>& validator) override
    {
        SetText(m_element, "valuetype", Stepped);
        SetNumber(m_element, "step", validator.GetStep(), LimitDecimals);
    }
    void Visit(const misc::vxListBasedDiscreteValueValidator<double>& validator) override
    {
        SetText(m_element, "valuetype", Listed);
        // A span needs its numbers side by side in memory, hence the vector. Being const, it gives
        // a span of const double, from which SetNumbers can deduce its type.
        const std::vector<double> values(validator.GetValues().begin(), validator.GetValues().end());
        SetNumbers(m_element, "values", std::span(values));
    }

private:
    TiXmlElement& m_element;
};

} // namespace

AxisFromFile ReadAxis(const TiXmlElement& element, const misc::vxstring& name, mkdAxis::Units units,
                      bool acceptsAnyStart)
{
    AxisFromFile result;
    result.axis = MakeAxis(element, name, units);
    mkdAxis& axis = *result.axis;
    ReadLimits(element, axis);
    result.warnings = FindFaults(element, axis);
    std::ranges::for_each(result.warnings, WriteToLog);
    axis.SetValueValidator(ReadValidator(element, axis));

    const misc::vxstring slider = GetText(element, "show_slider");
    // The slider is shown unless the file says otherwise, which is why WriteAxis writes this
    // attribute only for a hidden one.
    axis.SetShowSlider(slider.empty() || slider == u"true");

    // Without this attribute the start that ReadLimits chose remains.
    if (GetText(element, "initial_value").empty())
        return result;
    const auto start = GetNumber<double>(element, "initial_value");
    // Handed over as the file has it, even from outside the limits; the checks below concern only
    // the current value.
    axis.SetInitialValue(start);
    // Nothing lies inside reversed limits, and FindFaults has already warned of them.
    if (axis.GetMinValue() > axis.GetMaxValue())
        return result;
    // With limits of 0 and 90, a start of 120 becomes the current value only if any start is
    // accepted. Otherwise the value stays at the 0 from ReadLimits, and the result tells the
    // caller.
    const bool isInside = axis.GetMinValue() <= start && start <= axis.GetMaxValue();
    if (isInside || acceptsAnyStart)
        axis.SetValue(start);
    else
        result.startsOutsideLimits = true;
    return result;
}

void WriteAxis(TiXmlElement& element, const mkdAxis& axis)
{
    // Null for an axis that doesn't turn. It is needed again at the end, since only a turning axis
    // has a centre to write.
    const auto* const rotational = dynamic_cast<const mkdRotationalAxis*>(&axis);
    SetText(element, "type", rotational != nullptr ? Rotation : Translation);
    WritePoint(element, Direction, axis.GetDirection());
    SetNumber(element, "minvalue", axis.GetMinValue(), LimitDecimals);
    SetNumber(element, "maxvalue", axis.GetMaxValue(), LimitDecimals);

    // No validator means that every value will do. ReadValidator turns the word for it into an
    // empty validator again.
    if (ValidatorWriter writer(element); const mkdAxis::Validator& validator = axis.GetValueValidator())
        validator->AcceptVisitor(writer);
    else
        SetText(element, "valuetype", Continuous);

    if (!axis.GetShowSlider())
        SetBool(element, "show_slider", false);
    SetNumber(element, "initial_value", axis.GetInitialValue(), LimitDecimals);
    if (rotational != nullptr)
        WritePoint(element, Centre, rotational->GetRotationCenter());
}

} // namespace rovan
