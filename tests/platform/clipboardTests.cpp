#include <platform/clipboard.h>
#include <platform/imagefiles.h>

#include <tests/support/VirtualScreen.h>

#include <gtest/gtest.h>

#include <cstdlib>
#include <cstring>
#include <memory>
#include <string>
#include <string_view>
#include <xcb/xcb.h>

namespace
{

using namespace platform;

/// Another program, into which the user pastes.
class Receiver
{
public:
    Receiver()
    {
        const xcb_screen_t& screen = *xcb_setup_roots_iterator(xcb_get_setup(m_connection)).data;
        const std::uint32_t events = XCB_EVENT_MASK_PROPERTY_CHANGE;
        xcb_create_window(m_connection,
                          0,
                          m_window,
                          screen.root,
                          0,
                          0,
                          1,
                          1,
                          0,
                          XCB_WINDOW_CLASS_INPUT_ONLY,
                          0,
                          XCB_CW_EVENT_MASK,
                          &events);
    }
    ~Receiver() { xcb_disconnect(m_connection); }
    Receiver(const Receiver&) = delete;
    Receiver& operator=(const Receiver&) = delete;

    /// Empty when that format isn't offered.
    [[nodiscard]] std::string Paste(std::string_view format) const
    {
        const xcb_atom_t place = GetAtom("PASTED");
        xcb_convert_selection(m_connection, m_window, GetAtom("CLIPBOARD"), GetAtom(format), place, XCB_CURRENT_TIME);
        xcb_flush(m_connection);
        if (WaitFor<xcb_selection_notify_event_t>(XCB_SELECTION_NOTIFY, [](const auto&) { return true; }).property ==
            XCB_NONE)
            return {};
        auto [bytes, type] = Take(place);
        if (type != GetAtom("INCR"))
            return bytes;
        std::string all;
        do
        {
            WaitFor<xcb_property_notify_event_t>(
                XCB_PROPERTY_NOTIFY,
                [place](const auto& change) { return change.atom == place && change.state == XCB_PROPERTY_NEW_VALUE; });
            bytes = Take(place).bytes;
            all += bytes;
        } while (!bytes.empty());
        return all;
    }

private:
    struct Property
    {
        std::string bytes;
        xcb_atom_t type;
    };

    [[nodiscard]] xcb_atom_t GetAtom(std::string_view name) const
    {
        const auto request = xcb_intern_atom(m_connection, 0, static_cast<std::uint16_t>(name.size()), name.data());
        const std::unique_ptr<xcb_intern_atom_reply_t, decltype(&std::free)> reply(
            xcb_intern_atom_reply(m_connection, request, nullptr), &std::free);
        return reply->atom;
    }

    /// And deletes it, by which the giver knows that it has arrived.
    [[nodiscard]] Property Take(xcb_atom_t property) const
    {
        const auto request =
            xcb_get_property(m_connection, 1, m_window, property, XCB_GET_PROPERTY_TYPE_ANY, 0, 1 << 24);
        const std::unique_ptr<xcb_get_property_reply_t, decltype(&std::free)> reply(
            xcb_get_property_reply(m_connection, request, nullptr), &std::free);
        const auto size = static_cast<std::size_t>(xcb_get_property_value_length(reply.get()));
        return {{static_cast<const char*>(xcb_get_property_value(reply.get())), size}, reply->type};
    }

    template <class Event, class Condition>
    Event WaitFor(std::uint8_t type, Condition isWanted) const
    {
        for (;;)
        {
            const std::unique_ptr<xcb_generic_event_t, decltype(&std::free)> event(xcb_wait_for_event(m_connection),
                                                                                   &std::free);
            const auto& received = reinterpret_cast<const Event&>(*event);
            if ((event->response_type & 0x7F) == type && isWanted(received))
                return received;
        }
    }

    xcb_connection_t* const m_connection = xcb_connect(nullptr, nullptr);
    const xcb_window_t m_window = xcb_generate_id(m_connection);
};

/// No two pixels next to each other are alike.
Image MakePicture(const PixelSize& size)
{
    Image image{size, 3, {}};
    for (int pixel = 0; pixel < size.width * size.height * 3; ++pixel)
        image.pixels.push_back(static_cast<std::uint8_t>(pixel * 7 + pixel / 1000));
    return image;
}

TEST(clipboard, GivesAPictureToOtherPrograms)
{
    EXPECT_FALSE(CopyToClipboard(MakePicture({2, 2}))) << "there is no screen";
    const tests::VirtualScreen screen;
    if (!screen.IsThere())
        GTEST_SKIP() << "needs Xvfb";
    const Receiver receiver;
    EXPECT_FALSE(CopyToClipboard(Image()));

    for (const PixelSize& size : {PixelSize{3, 2}, PixelSize{640, 480}}) // the second takes the place of the first
    {
        const Image image = MakePicture(size);
        ASSERT_TRUE(CopyToClipboard(image));
        const auto png = DecodeImage(receiver.Paste("image/png"));
        ASSERT_TRUE(png);
        EXPECT_EQ(png->pixels, image.pixels);

        const std::string bitmap = receiver.Paste("image/bmp");
        const auto pixelBytes = static_cast<std::size_t>(size.width * size.height * 4);
        ASSERT_EQ(bitmap.size(), 14 + 40 + pixelBytes);
        std::int32_t height = 0;
        std::memcpy(&height, bitmap.data() + 22, sizeof height);
        EXPECT_EQ(height, size.height) << "the lowest row comes first";
        const auto decoded = DecodeImage(bitmap);
        ASSERT_TRUE(decoded);
        EXPECT_EQ(decoded->pixels[4], image.pixels[3]);

        EXPECT_EQ(receiver.Paste("UTF8_STRING"), "");
        EXPECT_EQ(receiver.Paste("TARGETS").size(), 3 * sizeof(std::uint32_t));
    }
}

} // namespace
