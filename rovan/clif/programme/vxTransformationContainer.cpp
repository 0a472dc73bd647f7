#include <rovan/clif/programme/vxTransformationContainer.h>

bool vxTransformationContainer::operator==(const vxTransformationContainer& other) const noexcept
{
    return this == &other ||
           (m_name == other.m_name && m_matrix == other.m_matrix && m_drivesToolpath == other.m_drivesToolpath &&
            m_maintainAcrossOperations == other.m_maintainAcrossOperations);
}

std::vector<std::pair<misc::vxstring, vxTransformationContainer::Matrix>>
vxTransformationContainer::ExtractTransformsVector(const std::vector<vxTransformationContainer>& containers)
{
    std::vector<std::pair<misc::vxstring, Matrix>> transforms;
    transforms.reserve(containers.size());
    for (const vxTransformationContainer& container : containers)
        transforms.emplace_back(container.m_name, container.m_matrix);
    return transforms;
}
