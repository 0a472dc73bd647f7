/*
 * Stores an arena's camera in the settings and brings it back. Saving and loading open the same
 * section through OpenStorage and must agree on the names of the values. Loading builds a changed
 * copy of the present camera, checks it with IsPossible, adapts it to today's viewport and only
 * then gives it to the arena. A stored far distance of 0 means that there is nothing to load.
 */
#include <mmedia/arena/viewersettings.h>

#include <mmedia/arena/vxOpenGLInteractiveArena.h>

#include <cadcam/values/vectors.h>

#include <misc/settings/vxWinRegParamStorage.h>

namespace mmedia
{

namespace
{

using misc::vxParamStorage;
using Point = vxOpenGLCamera::Point;

misc::vxWinRegParamStorage OpenStorage(const vxOpenGLInteractiveArena& arena)
{
    // A digit held down during the call picks a section of its own, such as "ViewerSettings3", so
    // several views can be kept side by side. The same digit must be held to load one again. An
    // arena without a window uses the plain section.
    misc::vxstring section = u"ViewerSettings";
    if (const std::optional<int> digit = arena.GetWindow() ? arena.GetWindow()->GetHeldDigit() : std::nullopt)
        section += static_cast<char16_t>(u'0' + *digit);
    // The cast above matters: u'0' + 3 is an int, and the section needs the character.
    return {u"VX", u"Devavovazuzurarev", section};
}

void WritePoint(vxParamStorage& storage, const misc::vxstring& name, const Point& point)
{
    storage.WriteFloat(name + u"X", point.x);
    storage.WriteFloat(name + u"Y", point.y);
    storage.WriteFloat(name + u"Z", point.z);
}

Point ReadPoint(const vxParamStorage& storage, const misc::vxstring& name)
{
    return {storage.ReadFloat(name + u"X"), storage.ReadFloat(name + u"Y"), storage.ReadFloat(name + u"Z")};
}

/// Whoever edits the settings can write anything. Such a view would show nothing, and the user couldn't leave it.
bool IsPossible(const vxOpenGLCamera& camera)
{
    const vxOpenGLCamera::LookAt& view = camera.GetLookAt();
    const vxOpenGLCamera::Matrix& projection = camera.GetProjectionMatrix();
    // NaN fails the first comparison, so this refuses it along with zero, negative and infinite
    // sizes.
    const auto isSize = [](float size) { return size > 0 && std::isfinite(size); };
    const auto isFinite = [](const Point& point)
    { return std::isfinite(point.x) && std::isfinite(point.y) && std::isfinite(point.z); };
    // Far must lie beyond near, hence their difference is tested as a size. An up direction along
    // the line of sight is refused because it leaves no direction for the right of the screen, and
    // ScreenAxes would throw for it.
    return isSize(camera.GetOrthoRight()) && isSize(camera.GetOrthoTop()) && isSize(projection(0, 0)) &&
           isSize(projection(1, 1)) && isSize(camera.GetOrthoFar() - camera.GetOrthoNear()) && isFinite(view.eye) &&
           isFinite(view.center) && isFinite(view.up) &&
           !cadcam::AreParallel(view.eye - view.center, view.up, std::numeric_limits<float>::min());
}

} // namespace

void SaveViewerSettingsToRegistry(const vxOpenGLInteractiveArena& arena)
{
    misc::vxWinRegParamStorage storage = OpenStorage(arena);
    const vxOpenGLCamera camera = arena.GetCamera();
    // Left and bottom aren't stored: loading takes them as the negatives of right and top.
    storage.WriteFloat(u"Far", camera.GetOrthoFar());
    storage.WriteFloat(u"Near", camera.GetOrthoNear());
    storage.WriteFloat(u"Right", camera.GetOrthoRight());
    storage.WriteFloat(u"Top", camera.GetOrthoTop());
    storage.WriteFloat(u"ProjMatrix1", camera.GetProjectionMatrix()(0, 0));
    storage.WriteFloat(u"ProjMatrix2", camera.GetProjectionMatrix()(1, 1));
    WritePoint(storage, u"SceneCenter", camera.GetCenter());
    WritePoint(storage, u"EyePosition", camera.GetEyePosition());
    WritePoint(storage, u"UpDirection", camera.GetUpDirection());
}

void LoadViewerSettingsFromRegistry(vxOpenGLInteractiveArena& arena)
{
    const misc::vxWinRegParamStorage storage = OpenStorage(arena);
    // The default of 0 makes a missing value look like a stored 0, and both skip the loading.
    const float far = storage.ReadFloat(u"Far", 0);
    if (far != 0) // else nothing was stored
    {
        const float right = storage.ReadFloat(u"Right");
        const float top = storage.ReadFloat(u"Top");
        vxOpenGLCamera camera = arena.GetCamera();
        camera.SetOrtho(-right, right, -top, top, storage.ReadFloat(u"Near"), far);
        // Only the two scales are replaced. The other elements stay as they are after SetOrtho, so
        // this has to follow it.
        vxOpenGLCamera::Matrix projection = camera.GetProjectionMatrix();
        projection(0, 0) = storage.ReadFloat(u"ProjMatrix1");
        projection(1, 1) = storage.ReadFloat(u"ProjMatrix2");
        camera.SetProjectionMatrix(projection);
        camera.SetLookAt({ReadPoint(storage, u"EyePosition"),
                          ReadPoint(storage, u"SceneCenter"),
                          ReadPoint(storage, u"UpDirection")});
        // Throws before the arena has been touched, so it keeps the camera it had.
        if (!IsPossible(camera))
            throw misc::vxException(0, u"Unsupported model view matrix values");
        const ViewportRectangle& viewport = arena.GetViewport(); // the window may have had another size then
        camera.AdaptToViewport(static_cast<float>(viewport.width), static_cast<float>(viewport.height));
        arena.SetCamera(camera, false);
    }
    // Also reached when nothing was stored; the view is then drawn with its present camera.
    arena.Draw(true);
}

} // namespace mmedia
