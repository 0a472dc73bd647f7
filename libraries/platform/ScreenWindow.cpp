/*
 * Shows a simple dialog with nothing but the X11 server's own fonts and drawing requests. Open
 * connects and finds a font; Show then makes the window, which drawing needs, and places it over
 * the main window of the process. Drawing only queues requests until Flush sends them.
 * WaitForEvent and TakeEvent both hand what they get to Read, which turns it into an Event, or
 * into nothing once the window is destroyed.
 */
#include <platform/ScreenWindow.h>

#include <platform/ScreenConnection.h>
#include <platform/text.h>

#include <X11/keysym.h>
#include <algorithm>
#include <array>
#include <iterator>

#include <unistd.h>

namespace platform
{
namespace
{

// The protocol has 16 bits for each number, signed for places and unsigned for sizes. Callers must
// stay within that, as the casts cut off the rest.
xcb_rectangle_t ToRectangle(const ScreenWindow::Area& area)
{
    return {static_cast<std::int16_t>(area.x),
            static_cast<std::int16_t>(area.y),
            static_cast<std::uint16_t>(area.width),
            static_cast<std::uint16_t>(area.height)};
}

} // namespace

// Opening a font has no answer of its own. Whether it worked shows in the query that follows,
// which gives null for a name that the server doesn't know.
std::optional<ScreenWindow::Font> ScreenWindow::OpenFont(const ScreenConnection& screen)
{
    xcb_connection_t* const connection = screen.Get();
    // Each server has the last one, but that knows no more than the letters of Western Europe.
    for (const std::string_view name : {"-misc-fixed-medium-r-normal--18-*-*-*-c-*-iso10646-1",
                                        "-*-fixed-medium-r-normal--*-*-*-*-c-*-iso10646-1",
                                        "fixed"})
    {
        const xcb_font_t id = xcb_generate_id(connection);
        xcb_open_font(connection, id, static_cast<std::uint16_t>(name.size()), name.data());
        const auto request = xcb_query_font(connection, id);
        const Owned<xcb_query_font_reply_t> font(xcb_query_font_reply(connection, request, nullptr));
        // The widest character stands for all of them, and is what the layout of text divides by
        // and multiplies with, so 0 won't do.
        if (font && font->max_bounds.character_width > 0)
            return Font{
                id, font->max_bounds.character_width, font->font_ascent + font->font_descent, font->font_ascent};
    }
    return std::nullopt;
}

std::unique_ptr<ScreenWindow> ScreenWindow::Open()
{
    auto connection = ScreenConnection::Open();
    if (!connection)
        return nullptr;
    const auto font = OpenFont(*connection);
    if (!font)
        return nullptr;
    // The constructor is private, which std::make_unique could not get past.
    return std::unique_ptr<ScreenWindow>(new ScreenWindow(std::move(connection), *font));
}

ScreenWindow::ScreenWindow(std::unique_ptr<ScreenConnection> connection, const Font& font) noexcept
    : m_connection(std::move(connection)), m_font(font)
{
}

// Stands here because the header only declares ScreenConnection, and the unique_ptr needs the
// whole type to delete it.
ScreenWindow::~ScreenWindow() = default;

int ScreenWindow::GetScreenWidth() const noexcept
{
    return m_connection->GetScreen().width_in_pixels;
}

int ScreenWindow::GetScreenHeight() const noexcept
{
    return m_connection->GetScreen().height_in_pixels;
}

/// Those of all programs, the oldest first.
std::vector<std::uint32_t> ScreenWindow::ListWindows()
{
    // A window manager puts them into frames of its own, and keeps this list instead.
    if (auto windows = m_connection->GetNumbers(m_connection->GetScreen().root, "_NET_CLIENT_LIST"); !windows.empty())
        return windows;
    // Without such a list the windows are taken as direct children of the root, in the server's
    // order from the bottom of the stack to the top.
    const auto request = xcb_query_tree(m_connection->Get(), m_connection->GetScreen().root);
    const Owned<xcb_query_tree_reply_t> tree(xcb_query_tree_reply(m_connection->Get(), request, nullptr));
    if (!tree)
        return {};
    const xcb_window_t* const first = xcb_query_tree_children(tree.get());
    // The children lie inside the reply, so they are copied before it is freed.
    return {first, first + tree->children_len};
}

std::optional<ScreenWindow::Area> ScreenWindow::FindVisibleArea(std::uint32_t window)
{
    xcb_connection_t* const connection = m_connection->Get();
    // All three requests go out before the first answer is awaited, which costs one trip to the
    // server instead of three.
    const auto stateRequest = xcb_get_window_attributes(connection, window);
    const auto sizeRequest = xcb_get_geometry(connection, window);
    // The geometry gives a place within the parent, which may be a frame of the window manager.
    // Translating the window's own corner gives the place on the screen.
    const auto placeRequest = xcb_translate_coordinates(connection, window, m_connection->GetScreen().root, 0, 0);
    const Owned<xcb_get_window_attributes_reply_t> state(
        xcb_get_window_attributes_reply(connection, stateRequest, nullptr));
    const Owned<xcb_get_geometry_reply_t> size(xcb_get_geometry_reply(connection, sizeRequest, nullptr));
    const Owned<xcb_translate_coordinates_reply_t> place(
        xcb_translate_coordinates_reply(connection, placeRequest, nullptr));
    // A window of the list may have gone in the meantime, which makes the answers null. Viewable
    // also asks that everything around it is mapped.
    if (!state || !size || !place || state->map_state != XCB_MAP_STATE_VIEWABLE)
        return std::nullopt;
    return Area{place->dst_x, place->dst_y, size->width, size->height};
}

ScreenWindow::MainWindow ScreenWindow::FindMainWindow()
{
    const std::vector<std::uint32_t> ownProcess{static_cast<std::uint32_t>(getpid())};
    for (const std::uint32_t window : ListWindows())
    {
        // The whole list is compared, so a window counts only if it has exactly one number and
        // that is ours.
        if (m_connection->GetNumbers(window, "_NET_WM_PID") != ownProcess)
            continue;
        if (const auto area = FindVisibleArea(window))
            return {window, *area};
    }
    // Show then centres on the screen, and Describe names no owner.
    return {0, {0, 0, GetScreenWidth(), GetScreenHeight()}};
}

void ScreenWindow::Show(int width, int height, std::u16string_view caption)
{
    const MainWindow owner = FindMainWindow();
    // Centres along one axis and keeps the result on the screen. For a main window from 100 with a
    // length of 800, a length of 400 begins at 300. From 1800 with a length of 400 it would be
    // 1800, which a screen of 1920 pulls back to 1520. A window larger than the screen begins at
    // 0, so that its top left corner can be seen.
    const auto center = [](int begin, int length, int ownLength, int screenLength)
    { return std::max(0, std::min(begin + (length - ownLength) / 2, screenLength - ownLength)); };
    const xcb_rectangle_t area = ToRectangle({center(owner.area.x, owner.area.width, width, GetScreenWidth()),
                                              center(owner.area.y, owner.area.height, height, GetScreenHeight()),
                                              width,
                                              height});
    m_window = xcb_generate_id(m_connection->Get());
    // The server reads the values in the order of the bits in the mask, not in that of the call:
    // first the background, then the events. Structure events are among them because they bring
    // the destroy notice that Read ends on.
    const std::uint32_t look[] = {m_connection->GetScreen().white_pixel,
                                  XCB_EVENT_MASK_EXPOSURE | XCB_EVENT_MASK_KEY_PRESS | XCB_EVENT_MASK_BUTTON_PRESS |
                                      XCB_EVENT_MASK_BUTTON_RELEASE | XCB_EVENT_MASK_STRUCTURE_NOTIFY};
    xcb_create_window(m_connection->Get(),
                      XCB_COPY_FROM_PARENT,
                      m_window,
                      m_connection->GetScreen().root,
                      area.x,
                      area.y,
                      area.width,
                      area.height,
                      1,
                      XCB_WINDOW_CLASS_INPUT_OUTPUT,
                      m_connection->GetScreen().root_visual,
                      XCB_CW_BACK_PIXEL | XCB_CW_EVENT_MASK,
                      look);
    m_pen = xcb_generate_id(m_connection->Get());
    // Again in the order of the mask's bits. The background colour is needed too, as DrawLine
    // paints it behind the letters.
    const std::uint32_t ink[] = {
        m_connection->GetScreen().black_pixel, m_connection->GetScreen().white_pixel, m_font.id};
    xcb_create_gc(m_connection->Get(), m_pen, m_window, XCB_GC_FOREGROUND | XCB_GC_BACKGROUND | XCB_GC_FONT, ink);
    // Before the window is mapped, since that is when a window manager looks at these properties
    // to decide on place and frame.
    Describe(width, height, caption, owner.window);
    xcb_map_window(m_connection->Get(), m_window);
    Flush();
}

/// Tells the window manager what this is.
void ScreenWindow::Describe(int width, int height, std::u16string_view caption, std::uint32_t owner)
{
    // The count is in units of the given bits, not in bytes: letters for 8, whole words for 32.
    const auto set =
        [this](xcb_atom_t property, xcb_atom_t type, std::uint8_t bits, std::size_t count, const void* values)
    {
        xcb_change_property(m_connection->Get(),
                            XCB_PROP_MODE_REPLACE,
                            m_window,
                            property,
                            type,
                            bits,
                            static_cast<std::uint32_t>(count),
                            values);
    };
    const std::string name = EncodeUtf8(caption);
    const xcb_atom_t utf8 = m_connection->GetAtom("UTF8_STRING");
    set(XCB_ATOM_WM_NAME, utf8, 8, name.size(), name.data());
    set(m_connection->GetAtom("_NET_WM_NAME"), utf8, 8, name.size(), name.data());

    const xcb_atom_t dialog = m_connection->GetAtom("_NET_WM_WINDOW_TYPE_DIALOG");
    set(m_connection->GetAtom("_NET_WM_WINDOW_TYPE"), XCB_ATOM_ATOM, 32, 1, &dialog);
    // Ties the window to its owner, so that the window manager keeps it above that one.
    if (owner != 0)
        set(XCB_ATOM_WM_TRANSIENT_FOR, XCB_ATOM_WINDOW, 32, 1, &owner);
    // Having this among its protocols makes the window manager send a message instead of cutting
    // the connection. The atom is kept, as Read recognises the message by it.
    m_closeRequest = m_connection->GetAtom("WM_DELETE_WINDOW");
    set(m_connection->GetAtom("WM_PROTOCOLS"), XCB_ATOM_ATOM, 32, 1, &m_closeRequest);

    // No position among them: it knows better where the user looks.
    constexpr std::uint32_t SmallestAndLargestSize = 16 | 32;
    const auto columns = static_cast<std::uint32_t>(width);
    const auto rows = static_cast<std::uint32_t>(height);
    // Words 5 and 6 are the smallest size, 7 and 8 the largest. For 400 by 300 both are the same,
    // so the user can't resize the window. The remaining words are 0 and the flags in the first
    // leave them out.
    const std::uint32_t hints[18] = {SmallestAndLargestSize, 0, 0, 0, 0, columns, rows, columns, rows};
    set(XCB_ATOM_WM_NORMAL_HINTS, XCB_ATOM_WM_SIZE_HINTS, 32, std::size(hints), hints);
}

std::optional<ScreenWindow::Event> ScreenWindow::WaitForEvent()
{
    // The event lives until the end of the whole expression, so Read may look into it but has to
    // copy what it returns.
    return Read(Owned<xcb_generic_event_t>(xcb_wait_for_event(m_connection->Get())).get());
}

// Doesn't wait. Nothing can mean that no event is there, or that the screen or the window has
// gone.
std::optional<ScreenWindow::Event> ScreenWindow::TakeEvent()
{
    return Read(Owned<xcb_generic_event_t>(xcb_poll_for_event(m_connection->Get())).get());
}

std::optional<ScreenWindow::Event> ScreenWindow::Read(const void* received)
{
    using Kind = Event::Kind;
    const auto* const event = static_cast<const xcb_generic_event_t*>(received);
    if (event == nullptr || event->response_type == XCB_DESTROY_NOTIFY)
        return std::nullopt;
    // This bit marks events that a program sent rather than the server itself, such as the close
    // request of a window manager: 161 becomes 33, a client message. The destroy notice above is
    // compared with the bit still in place, so a sent one doesn't count.
    constexpr int SentByAnotherProgram = 0x80;
    switch (event->response_type & ~SentByAnotherProgram)
    {
    case XCB_EXPOSE:
        return Event{.kind = Kind::Paint};
    case XCB_KEY_PRESS:
    {
        const auto& pressed = reinterpret_cast<const xcb_key_press_event_t&>(*event);
        const bool shift = (pressed.state & XCB_MOD_MASK_SHIFT) != 0;
        return Event{.kind = Kind::Key, .key = FindKey(pressed.detail), .shift = shift};
    }
    case XCB_BUTTON_PRESS:
    case XCB_BUTTON_RELEASE:
    {
        const auto& mouse = reinterpret_cast<const xcb_button_press_event_t&>(*event);
        const bool isPress = (event->response_type & ~SentByAnotherProgram) == XCB_BUTTON_PRESS;
        if (mouse.detail == XCB_BUTTON_INDEX_1)
            return Event{.kind = isPress ? Kind::Press : Kind::Release, .x = mouse.event_x, .y = mouse.event_y};
        // The wheel comes as buttons 4 for up and 5 for down, with a press and a release for each
        // notch. Only the press counts, or each notch would scroll twice.
        const bool isWheel = mouse.detail == XCB_BUTTON_INDEX_4 || mouse.detail == XCB_BUTTON_INDEX_5;
        if (isPress && isWheel)
            return Event{.kind = Kind::Scroll, .lines = mouse.detail == XCB_BUTTON_INDEX_4 ? -1 : 1};
        // An Event of kind Other, not nothing, which would tell the caller that the window has
        // gone.
        return Event{};
    }
    case XCB_CLIENT_MESSAGE:
        if (reinterpret_cast<const xcb_client_message_event_t&>(*event).data.data32[0] == m_closeRequest)
            return Event{.kind = Kind::Close};
        return Event{};
    // Errors of requests that have no answer arrive here as well, with type 0; a font name that
    // OpenFont tried in vain leaves one.
    default:
        return Event{};
    }
}

ScreenWindow::Key ScreenWindow::FindKey(std::uint8_t code)
{
    // Asks for this one key at each press, so a changed layout needs no care.
    const auto request = xcb_get_keyboard_mapping(m_connection->Get(), code, 1);
    const Owned<xcb_get_keyboard_mapping_reply_t> key(
        xcb_get_keyboard_mapping_reply(m_connection->Get(), request, nullptr));
    if (!key || key->keysyms_per_keycode == 0)
        return Key::Other;
    // Only the first symbol counts, the one without modifiers. Tab therefore stays Tab while Shift
    // is held, and Read reports Shift separately.
    switch (*xcb_get_keyboard_mapping_keysyms(key.get()))
    {
    case XK_Return:
    case XK_KP_Enter:
        return Key::Enter;
    case XK_space:
        return Key::Space;
    case XK_Escape:
        return Key::Escape;
    case XK_Tab:
        return Key::Tab;
    case XK_Left:
        return Key::Left;
    case XK_Right:
        return Key::Right;
    case XK_Up:
        return Key::Up;
    case XK_Down:
        return Key::Down;
    default:
        return Key::Other;
    }
}

void ScreenWindow::Clear()
{
    // A width and height of 0 reach to the edges of the window. The first 0 asks for no expose
    // events, so clearing while painting doesn't cause another Paint.
    xcb_clear_area(m_connection->Get(), 0, m_window, 0, 0, 0, 0);
}

void ScreenWindow::DrawLine(std::u16string_view line, int x, int top)
{
    // The request has one byte for the number of characters, hence 255.
    std::array<xcb_char2b_t, 255> characters;
    line = line.substr(0, characters.size());
    // The server wants the high byte first: 0x0416 becomes 0x04, 0x16. A character made of two
    // UTF-16 units counts and is drawn as two.
    std::ranges::transform(
        line,
        characters.begin(),
        [](char16_t unit)
        { return xcb_char2b_t{static_cast<std::uint8_t>(unit >> 8), static_cast<std::uint8_t>(unit & 0xFF)}; });
    // Text is placed by its baseline, so the ascent is added to the top. This request also fills
    // the cells behind the letters, which replaces older text there.
    xcb_image_text_16(m_connection->Get(),
                      static_cast<std::uint8_t>(line.size()),
                      m_window,
                      m_pen,
                      static_cast<std::int16_t>(x),
                      static_cast<std::int16_t>(top + m_font.ascent),
                      characters.data());
}

void ScreenWindow::DrawFrame(const Area& area)
{
    const xcb_rectangle_t rectangle = ToRectangle(area);
    // The outline runs through x + width and y + height, so it covers one pixel more each way than
    // Fill does for the same area: 11 by 11 for a size of 10.
    xcb_poly_rectangle(m_connection->Get(), m_window, m_pen, 1, &rectangle);
}

void ScreenWindow::Fill(const Area& area)
{
    const xcb_rectangle_t rectangle = ToRectangle(area);
    xcb_poly_fill_rectangle(m_connection->Get(), m_window, m_pen, 1, &rectangle);
}

void ScreenWindow::DrawButton(const Area& area, std::u16string_view label, bool hasFocus)
{
    // Five letters of 9 pixels take 45, so a button 100 wide has its label 27 from the left. A
    // label longer than the button sticks out on both sides.
    const int labelWidth = static_cast<int>(label.size()) * m_font.width;
    DrawLine(label, area.x + (area.width - labelWidth) / 2, area.y + (area.height - m_font.height) / 2);
    // Focus shows as three frames inside each other, at insets 0, 1 and 2; a width of 80 gives 80,
    // 78 and 76. Drawing without focus doesn't remove the inner two, so Clear has to come first.
    for (int inset = 0; inset <= (hasFocus ? 2 : 0); ++inset)
        DrawFrame({area.x + inset, area.y + inset, area.width - 2 * inset, area.height - 2 * inset});
}

// Has to come before WaitForEvent, which sends nothing by itself; otherwise the drawing may stay
// in the queue while the program waits.
void ScreenWindow::Flush()
{
    xcb_flush(m_connection->Get());
}

} // namespace platform
