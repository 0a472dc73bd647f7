#include <rovan/verification/plugin/presentationfiles.h>

#include <rovan/verification/precision/vxRovanVerificationPrecisionAutoAdjuster.h>
#include <rovan/verification/stack/vxRovanVerifierLibrary.h>

#include <misc/files/filesystem.h>
#include <misc/files/inifile.h>
#include <misc/files/vxFileName.h>

namespace rovan
{

std::vector<vxRovanDependence> FindPresentationFiles(const CutStocks::Settings& settings)
{
    const misc::vxstring verifierSettings = u"VerifierEngine.ini";
    std::vector<vxRovanDependence> files;
    const auto add = [&](const misc::vxstring& path, const misc::vxstring& name)
    {
        if (misc::FileExists(path))
            files.push_back({.path = path, .name = name});
    };

    const misc::vxstring iniFile =
        misc::GetIniFilePath(vxRovanVerificationPrecisionAutoAdjuster::GetIniFile(settings.iniFile));
    add(iniFile, misc::vxFileName(iniFile, false).GetFileName());
    if (!settings.hostString.empty())
        add(settings.hostString, verifierSettings);
    else if (const misc::vxstring folder = vxRovanVerifierLibrary::GetFolder(); !folder.empty())
        add(folder + verifierSettings, verifierSettings);
    return files;
}

} // namespace rovan
