#pragma once

#include <mmedia/overlays/OverlayTools.h>
#include <mmedia/values/vxLabelAppearance.h>
#include <mmedia/values/vxLabelData.h>

namespace mmedia
{

/// Text boxes that are pinned to points of the scene. Each belongs to an object and is drawn together with it.
class LabelOverlay
{
public:
    explicit LabelOverlay(const OverlayTools& tools) : m_tools(tools) {}

    /// Labels of one name and one object form a set, which the first of them shows or hides.
    void AddLabel(const misc::vxstring& labelName, const vxLabelData& label, bool isVisible,
                  const misc::vxstring& objectName);
    /// The look counts for all labels whose name contains this one. Of several that fit, the first in alphabetical
    /// order counts.
    void AddLabelAppearance(const misc::vxstring& name, const vxLabelAppearance& appearance);

    /// Shows or hides the labels of an object whose name contains both texts.
    void EnableLabels(const misc::vxstring& part, const misc::vxstring& otherPart, bool areVisible,
                      const misc::vxstring& objectName);
    void EnableLabels(const misc::vxstring& part, bool areVisible, const misc::vxstring& objectName)
    {
        EnableLabels(part, {}, areVisible, objectName);
    }
    /// @returns whether there were any
    bool RemoveLabels(const misc::vxstring& part, const misc::vxstring& objectName);
    void ClearAllLabels() noexcept { m_sets.clear(); }
    void ClearAppearances() noexcept { m_appearances.clear(); }

    /// Nothing unless the object is in the scene and its state allows labels.
    void Draw(const misc::vxstring& objectName);

private:
    struct LabelSet
    {
        misc::vxstring labelName;
        misc::vxstring objectName;
        std::vector<vxLabelData> labels;
        bool isVisible = true;
    };

    [[nodiscard]] vxLabelAppearance GetAppearance(const misc::vxstring& labelName) const;

    OverlayTools m_tools;
    std::vector<LabelSet> m_sets;
    std::map<misc::vxstring, vxLabelAppearance> m_appearances;
};

} // namespace mmedia
