#pragma once

#include <mmedia/values/vxOpenGLCamera.h>

#include <cstdint>
#include <ctime>
#include <deque>
#include <optional>
#include <utility>

namespace mmedia
{

/// The views that a user had before, and one that is kept apart. Nothing is drawn here.
class vxViewHistory
{
public:
    /// The oldest view makes room for the twenty-first.
    static constexpr std::size_t Capacity = 20;

    /// @param camera is recorded and changed; it outlives the history
    /// @param clock whole seconds of the wall clock
    explicit vxViewHistory(
        vxOpenGLCamera& camera, std::time_t (*clock)() = [] { return std::time(nullptr); })
        : m_camera(camera), m_clock(clock), m_lastRecord(clock())
    {
    }

    /// Call it before the view changes. Of changes that follow each other closely only the view before the first is
    /// recorded, and none that is there already.
    void RecordView();

    /// The latest record, which is gone then.
    void PreviousView();
    /// @param index 0 for the latest; nothing for one that isn't there
    void LoadView(std::int32_t index);
    [[nodiscard]] std::uint32_t GetCount() const noexcept { return static_cast<std::uint32_t>(m_views.size()); }

    void SaveView() { m_savedView = m_camera; }
    /// Once for each SaveView.
    void RestoreSavedView();

    /// Call it as for the camera: a view that comes back into a window of another size is not to be stretched.
    void AdaptToViewport(float width, float height) noexcept;

private:
    void Load(const vxOpenGLCamera& view);

    vxOpenGLCamera& m_camera;
    std::time_t (*m_clock)();
    std::deque<vxOpenGLCamera> m_views; ///< the latest first
    std::optional<vxOpenGLCamera> m_savedView;
    std::time_t m_lastRecord; ///< or the last call that recorded nothing
};

} // namespace mmedia
