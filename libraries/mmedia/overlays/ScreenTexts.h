#pragma once

#include <mmedia/overlays/DiscShape.h>
#include <mmedia/values/ScreenText.h>

namespace mmedia
{

/// Texts that stand somewhere in a view.
class ScreenTexts
{
public:
    explicit ScreenTexts(const OverlayTools& tools) : m_tools(tools) {}

    void Set(std::vector<ScreenText> texts) { m_texts = std::move(texts); }
    [[nodiscard]] const std::vector<ScreenText>& Get() const noexcept { return m_texts; }
    [[nodiscard]] bool Contains(const ScreenText& text) const;
    /// The first that is equal.
    void Remove(const ScreenText& text);

    void Draw();

private:
    OverlayTools m_tools;
    std::vector<ScreenText> m_texts;
};

} // namespace mmedia
