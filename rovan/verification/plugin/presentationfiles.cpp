/*
 * Carries the cutting settings of the stocks from one simulation to another by way of an INI file.
 * MakePresentationFiles copies the present user interface file into a temporary one, overwrites
 * the keys of the stocks in it and adds the engine's settings file if there is one.
 * ReadStockSettings is the way back, with the stock's present values as defaults. Both use
 * PartKeys and GetSection, so a changed key or section name changes writing and reading alike.
 */
#include <rovan/verification/plugin/presentationfiles.h>

#include <rovan/verification/precision/vxRovanVerificationPrecisionAutoAdjuster.h>
#include <rovan/verification/settings/verificationkeys.h>
#include <rovan/verification/stack/vxRovanVerifierLibrary.h>

#include <misc/core/numbertext.h>
#include <misc/files/filesystem.h>
#include <misc/files/inifile.h>
#include <misc/files/vxFileName.h>

#include <algorithm>

namespace rovan
{
namespace
{

struct PartKey
{
    const char16_t* cuts;
    const char16_t* isChecked;
    std::uint32_t part;
};

// Writing and reading both loop over these rows, so a part added here needs no further code in
// either.
constexpr PartKey PartKeys[] = {
    {u"cutEdge", u"checkEdge", vxRovanVerification::Edge},
    {u"cutNCEdge", u"checkNCEdge", vxRovanVerification::NonCuttingEdge},
    {u"cutArbor", u"checkArbor", vxRovanVerification::Arbor},
    {u"cutHolder", u"checkHolder", vxRovanVerification::Holder},
};

constexpr char16_t DrawMode[] = u"drawMode";
constexpr char16_t Precision[] = u"precision";
constexpr char16_t Accuracy[] = u"accuracy";

// verificationKeys must have an entry with this name; its write and read functions turn the mode
// into a word and back.
const VerificationKey& GetDrawModeKey()
{
    return *std::ranges::find(verificationKeys, std::u16string_view(DrawMode), &VerificationKey::name);
}

/// Each stock has a section of its own.
misc::vxstring GetSection(const vxRovanVerification& stock)
{
    // Index 0 gives "verifier", index 2 gives "verifier2".
    return u"verifier" + (stock.GetIndex() > 0 ? misc::ToString(stock.GetIndex()) : misc::vxstring());
}

void WriteStockSettings(const vxRovanVerification& stock, const misc::vxstring& file)
{
    const misc::vxstring section = GetSection(stock);
    for (const auto& [cuts, isChecked, part] : PartKeys)
    {
        misc::WriteIniBool(section, cuts, (stock.GetCutPartsMask() & part) != 0, file);
        misc::WriteIniBool(section, isChecked, (stock.GetCheckedPartsMask() & part) != 0, file);
    }
    VerificationSettings settings;
    settings.drawMode = static_cast<VerificationSettings::WorkpieceDrawModes>(stock.GetDrawMode());
    misc::WriteIniString(section, DrawMode, GetDrawModeKey().write(settings).value_or(u"solid"), file);
    // A chosen precision above zero is written and the accuracy key removed; otherwise it is the
    // other way round. The copied file may already hold either key, so the one that isn't written
    // has to go.
    const float precision = stock.GetPrecisionAdjuster()->GetChosenPrecision(stock.GetVerifier()->GetPrecision());
    if (precision > 0)
    {
        misc::WriteIniFloat(section, Precision, precision, file);
        misc::DeleteIniKey(section, Accuracy, file); // it would count more
        return;
    }
    misc::WriteIniString(section, Accuracy, u"50", file);
    misc::DeleteIniKey(section, Precision, file);
}

} // namespace

std::vector<vxRovanDependence> MakePresentationFiles(const CutStocks& stocks)
{
    const misc::vxstring verifierSettings = u"VerifierEngine.ini";
    const CutStocks::Settings& settings = stocks.GetSettings();
    std::vector<vxRovanDependence> files;

    const misc::vxstring iniFile =
        misc::GetIniFilePath(vxRovanVerificationPrecisionAutoAdjuster::GetIniFile(settings.iniFile));
    files.push_back({.isTemporary = true,
                     .path = misc::CreateSecretTempFile(),
                     .name = misc::vxFileName(iniFile, false).GetFileName()});
    // Copied before the stocks are written, since a later copy would overwrite their keys. Without
    // such a file, the temporary one holds only what the stocks write.
    if (misc::FileExists(iniFile))
        misc::CopyFile(iniFile, files.front().path, false);
    stocks.ForEach([&](const vxRovanVerification& stock) { WriteStockSettings(stock, files.front().path); });

    const misc::vxstring folder = vxRovanVerifierLibrary::GetFolder();
    // The host's path wins over the file in the verifier's folder; with neither, no engine
    // settings are handed on.
    const misc::vxstring engineSettings = !settings.hostString.empty() ? settings.hostString
                                          : !folder.empty()            ? folder + verifierSettings
                                                                       : misc::vxstring();
    if (!engineSettings.empty() && misc::FileExists(engineSettings))
        files.push_back({.path = engineSettings, .name = verifierSettings});
    return files;
}

void ReadStockSettings(const misc::vxstring& iniFile, vxRovanVerification& stock)
{
    const misc::vxstring section = GetSection(stock);
    // Both masks are built up from zero, part by part. A key missing from the file falls back on
    // the stock's present bit, so a part that is cut now and isn't mentioned stays cut.
    std::uint32_t cut = 0;
    std::uint32_t checked = 0;
    for (const auto& [cuts, isChecked, part] : PartKeys)
    {
        cut |= misc::ReadIniBool(section, cuts, (stock.GetCutPartsMask() & part) != 0, iniFile) ? part : 0;
        checked |= misc::ReadIniBool(section, isChecked, (stock.GetCheckedPartsMask() & part) != 0, iniFile) ? part : 0;
    }
    stock.SetCutPartsMask(cut);
    stock.SetCheckedPartsMask(checked);

    constexpr unsigned int LongestWord = 254;
    if (const misc::vxstring word = misc::ReadIniString(section, DrawMode, {}, iniFile, LongestWord); !word.empty())
    {
        VerificationSettings settings;
        GetDrawModeKey().read(settings, word);
        stock.SetDrawMode(static_cast<std::uint32_t>(settings.drawMode));
    }
    vxRovanVerifier& verifier = *stock.GetVerifier();
    verifier.SetPrecision(misc::ReadIniFloat(section, Precision, verifier.GetPrecision(), iniFile));
}

} // namespace rovan
