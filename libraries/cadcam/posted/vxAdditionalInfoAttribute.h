/*
 * Collects groups of texts for a move and compares them by content, order included.
 */
#pragma once

#include <cadcam/posted/MoveAttributeOf.h>

#include <misc/core/vxstring.h>

#include <cstddef>
#include <vector>

/// Texts about the move, in groups.
class ROVAN_API vxAdditionalInfoAttribute final : public opCollection::MoveAttributeOf<vxAdditionalInfoAttribute>
{
public:
    using Texts = std::vector<misc::vxstring>;

    // Each call appends a copy as a group of its own, so even an empty list raises
    // GetInformationCount by one.
    void AddInformation(const Texts& texts) { m_information.push_back(texts); }
    [[nodiscard]] std::size_t GetInformationCount() const noexcept { return m_information.size(); }
    [[nodiscard]] const std::vector<Texts>& GetInformation() const noexcept { return m_information; }

    bool operator==(const vxAdditionalInfoAttribute& other) const noexcept
    {
        return m_information == other.m_information;
    }

private:
    std::vector<Texts> m_information;
};
