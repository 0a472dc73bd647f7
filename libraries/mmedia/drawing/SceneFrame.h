#pragma once

#include <mmedia/drawing/DepthPick.h>
#include <mmedia/drawing/vxOpenGLScene.h>

#include <set>

namespace mmedia
{

/// Draws the objects of a scene once, in two passes.
class SceneFrame
{
public:
    enum class Pass
    {
        Opaque,     ///< in the order in which the objects were added
        Transparent ///< what lies behind first
    };

    explicit SceneFrame(vxOpenGLScene& scene);

    /// @throws misc::vxException "Unsupported model view matrix values" in the transparent pass, when the view isn't
    /// one of turning, scaling and moving
    void Draw(Pass pass);

    /// Under which names the drawn objects were added.
    [[nodiscard]] const std::set<misc::vxstring>& GetDrawnNames() const noexcept { return m_drawnNames; }

private:
    using Object = vxOpenGLScene::Object;
    using Matrix = vxOpenGLScene::Matrix;
    using Point = vxOpenGLScene::Point;

    struct Record
    {
        Object object; ///< shared, since the drawing of another one may remove it
        std::uint32_t displayList;
        std::int32_t pickName; ///< the object's place in the scene, counted from 1
        float height;          ///< of its middle towards the viewer; what has no middle lies behind all
    };

    [[nodiscard]] std::vector<Record> GatherRecords(Pass pass, std::vector<Object>& hidden);
    [[nodiscard]] Matrix GetView() const;
    [[nodiscard]] bool IsThere(const vx3dGraphicObject& object) const;
    void DrawRecord(const Record& record);
    void DrawObject(const Record& record, const vxAppearance& appearance);
    void DrawTriad(vx3dGraphicObject& object, const misc::vxstring& letters);
    void DrawHidden(vx3dGraphicObject& object);
    [[nodiscard]] bool IsMoved(const vx3dGraphicObject& object) const;

    vxOpenGLScene& m_scene;
    std::size_t m_removalCount; ///< of the scene, when the frame began
    float m_lineScale = 1;
    std::optional<DepthPick> m_pick;
    std::set<misc::vxstring> m_drawnNames;
};

} // namespace mmedia
