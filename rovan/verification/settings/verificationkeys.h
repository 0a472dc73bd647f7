#pragma once

#include <rovan/verification/settings/VerificationSettings.h>

#include <optional>
#include <span>
#include <string_view>

/// The settings of the verification in an ini file. Names are as files have them, misspelt ones too.
namespace rovan
{

struct VerificationKey
{
    enum class Place
    {
        Common,
        Inherited, ///< what a section of its own lacks comes from the usual one
        OfProgram, ///< kept for one programme, if only for that it is read there
        BySession  ///< read like that, but a normal session writes it for all programmes
    };

    std::u16string_view name;
    const char16_t* whenMissing; ///< what a file without the key says; null when the setting then stays as it is
    /// Null for what can't be read by itself.
    void (*read)(VerificationSettings& settings, const misc::vxstring& text);
    /// No text leaves the key as it is, and an empty one takes it out. Null for what files can say and never get.
    std::optional<misc::vxstring> (*write)(const VerificationSettings& settings);
    Place place;
};

extern const std::span<const VerificationKey> verificationKeys;

/// Where a setting stands that needs care of its own.
template <class Value>
struct SpecialKey
{
    std::u16string_view name;
    Value VerificationSettings::* value;
};

inline constexpr SpecialKey<float> toleranceKeys[] = {
    {u"FluteCollisionTolerance", &VerificationSettings::fluteTolerance},
    {u"ShaftCollisionTolerance", &VerificationSettings::shaftTolerance},
    {u"ArborCollisionTolerance", &VerificationSettings::arborTolerance},
    {u"HolderCollisionTolerance", &VerificationSettings::holderTolerance},
    {u"RapidCollisionTolerance", &VerificationSettings::rapidTolerance},
};

inline constexpr SpecialKey<misc::vxstring> colorKeys[] = {
    {u"toolNumberColorScheme", &VerificationSettings::toolNumberColors},
    {u"operationNumberColorScheme", &VerificationSettings::operationNumberColors},
    {u"comparisonColorScheme", &VerificationSettings::comparisonColors},
    {u"gougeExcessColorScheme", &VerificationSettings::deviationColors},
    {u"markPartsColorScheme", &VerificationSettings::markPartsColors},
    {u"lengthColorScheme", &VerificationSettings::lengthColors},
    {u"heightchangeColorScheme", &VerificationSettings::heightChangeColors},
    {u"orientationchangeColorScheme", &VerificationSettings::orientationChangeColors},
    {u"removedmaterialColorScheme", &VerificationSettings::removedMaterialColors},
};

} // namespace rovan
