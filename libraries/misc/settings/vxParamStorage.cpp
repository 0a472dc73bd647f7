#include <misc/settings/vxParamStorage.h>

namespace misc
{

vxParamStorage::vxParamStorage(const vxstring& companyName, const vxstring& applicationName,
                               const vxstring& sectionName)
    : m_companyName(companyName), m_applicationName(applicationName), m_sectionName(sectionName)
{
}

vxParamStorage::~vxParamStorage() = default;

} // namespace misc
