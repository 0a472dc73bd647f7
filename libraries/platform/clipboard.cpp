/*
 * Puts a picture on the X11 clipboard and keeps it available to other programs. The picture is
 * encoded as PNG and BMP up front, and the clipboard is claimed on the caller's thread, so that
 * failure can still be reported. After that a detached thread owns the offer with its connection
 * and answers events one by one. Small data goes out in a single property, while larger data goes
 * in parts, each sent when the receiver has deleted the one before.
 */
#include <platform/clipboard.h>

#include <platform/ScreenConnection.h>
#include <platform/bitmap.h>
#include <platform/imagefiles.h>
#include <platform/thread.h>

#include <algorithm>
#include <list>
#include <string>
#include <thread>
#include <utility>

namespace platform
{
namespace
{

/// What one program offers all others on a screen, for as long as they don't offer anything themselves.
class Offer
{
public:
    // Both formats are encoded here, so later requests only copy bytes. A picture that can't be
    // encoded as PNG leaves that format empty, and Give then refuses it.
    Offer(std::unique_ptr<ScreenConnection> connection, const Image& image)
        : m_connection(std::move(connection)),
          m_formats{{m_connection->GetAtom("image/png"), EncodeImage(image, u"image/png").value_or("")},
                    {m_connection->GetAtom("image/bmp"), EncodeBitmap(image, 4)}}
    {
        xcb_create_window(Get(),
                          XCB_COPY_FROM_PARENT,
                          m_window,
                          m_connection->GetScreen().root,
                          0,
                          0,
                          1,
                          1,
                          0,
                          XCB_WINDOW_CLASS_INPUT_ONLY,
                          XCB_COPY_FROM_PARENT,
                          0,
                          nullptr);
    }

    /// @returns whether the others know of it
    [[nodiscard]] bool Begin()
    {
        // This request has no reply of its own, so only asking for the owner afterwards shows
        // whether it worked. A missing reply counts as failure.
        xcb_set_selection_owner(Get(), m_window, m_clipboard, XCB_CURRENT_TIME);
        const auto request = xcb_get_selection_owner(Get(), m_clipboard);
        const Owned<xcb_get_selection_owner_reply_t> owner(xcb_get_selection_owner_reply(Get(), request, nullptr));
        return owner && owner->owner == m_window;
    }

    /// Until another program offers something, or the screen goes away.
    void Serve()
    {
        // Losing the clipboard doesn't end transfers that have begun: their receivers still wait
        // for the remaining parts.
        while (!m_isOver || !m_transfers.empty())
        {
            const Owned<xcb_generic_event_t> event(xcb_wait_for_event(Get()));
            if (!event)
                return;
            Handle(*event);
            // Requests are only buffered until now. Without the flush an answer could stay here
            // while the next wait blocks, and the receiver would wait in vain.
            xcb_flush(Get());
        }
    }

private:
    struct Format
    {
        xcb_atom_t name;
        std::string bytes;
    };

    /// Of more bytes than a request can hold: the receiver takes one part after the other.
    struct Transfer
    {
        xcb_window_t receiver;
        xcb_atom_t property;
        // Refers to an element of m_formats, which lives as long as the offer and never changes.
        const Format& format;
        std::size_t sent = 0;
    };

    [[nodiscard]] xcb_connection_t* Get() const { return m_connection->Get(); }

    void Handle(const xcb_generic_event_t& event)
    {
        // The highest bit only marks events that another client has sent, so it is masked out
        // before the comparison.
        switch (event.response_type & 0x7F)
        {
        case XCB_SELECTION_CLEAR:
            m_isOver = true;
            return;
        case XCB_SELECTION_REQUEST:
            return Answer(reinterpret_cast<const xcb_selection_request_event_t&>(event));
        case XCB_PROPERTY_NOTIFY:
            return Continue(reinterpret_cast<const xcb_property_notify_event_t&>(event));
        case XCB_DESTROY_NOTIFY:
        {
            const auto& end = reinterpret_cast<const xcb_destroy_notify_event_t&>(event);
            // A receiver that closes its window deletes no more parts. If its transfer stayed in
            // the list, Serve could not end after the clipboard is lost.
            m_transfers.remove_if([&end](const Transfer& transfer) { return transfer.receiver == end.window; });
            return;
        }
        default:
            return;
        }
    }

    void Answer(const xcb_selection_request_event_t& request)
    {
        xcb_selection_notify_event_t answer{};
        answer.response_type = XCB_SELECTION_NOTIFY;
        answer.time = request.time;
        answer.requestor = request.requestor;
        answer.selection = request.selection;
        answer.target = request.target;
        // Older clients may name no property, and by convention the target then serves as its
        // name.
        const xcb_atom_t property = request.property != XCB_NONE ? request.property : request.target;
        // Give stores the data before the notification is sent, since the receiver reads the
        // property as soon as it hears of it. No property in the answer means a refusal.
        answer.property = Give(request.requestor, property, request.target) ? property : xcb_atom_t{XCB_NONE};
        char event[32] = {}; // the server reads as many
        // The answer is shorter than 32 bytes, so it is copied into a zeroed buffer rather than
        // sent directly, which would read past its end.
        std::copy_n(reinterpret_cast<const char*>(&answer), sizeof answer, event);
        xcb_send_event(Get(), 0, request.requestor, XCB_EVENT_MASK_NO_EVENT, event);
    }

    /// False for what isn't offered.
    bool Give(xcb_window_t receiver, xcb_atom_t property, xcb_atom_t target)
    {
        if (target == m_targets)
        {
            const xcb_atom_t names[] = {m_targets, m_formats[0].name, m_formats[1].name};
            SetProperty(receiver, property, XCB_ATOM_ATOM, 32, std::size(names), names);
            return true;
        }
        const auto* const format = std::ranges::find(m_formats, target, &Format::name);
        if (format == std::end(m_formats) || format->bytes.empty())
            return false;
        if (format->bytes.size() <= MostAtOnce)
        {
            SetProperty(receiver, property, target, 8, format->bytes.size(), format->bytes.data());
            return true;
        }
        constexpr std::uint32_t Wanted = XCB_EVENT_MASK_PROPERTY_CHANGE | XCB_EVENT_MASK_STRUCTURE_NOTIFY;
        // Must come before the property is set: the receiver's deletion of it asks for the first
        // part, and would go unnoticed if these events weren't selected yet.
        xcb_change_window_attributes(Get(), receiver, XCB_CW_EVENT_MASK, &Wanted);
        // Only the announced size is capped to fit the 32-bit value; Continue still sends all the
        // bytes.
        const auto size = static_cast<std::uint32_t>(std::min<std::size_t>(format->bytes.size(), 0x7FFFFFFF));
        SetProperty(receiver, property, m_inParts, 32, 1, &size);
        m_transfers.push_back({receiver, property, *format});
        return true;
    }

    /// The receiver deletes each part that it has got. The one after the last is empty.
    void Continue(const xcb_property_notify_event_t& change)
    {
        const auto transfer =
            std::ranges::find_if(m_transfers,
                                 [&change](const Transfer& candidate)
                                 { return candidate.receiver == change.window && candidate.property == change.atom; });
        // Setting a property raises this event too, with another state, so only deletions move a
        // transfer on.
        if (change.state != XCB_PROPERTY_DELETE || transfer == m_transfers.end())
            return;
        const std::string& bytes = transfer->format.bytes;
        // 450,000 bytes go as 200,000, 200,000 and 50,000. The next deletion finds 0 left, which
        // writes the empty part and drops the transfer.
        const std::size_t count = std::min(MostAtOnce, bytes.size() - transfer->sent);
        SetProperty(change.window, change.atom, transfer->format.name, 8, count, bytes.data() + transfer->sent);
        transfer->sent += count;
        if (count == 0)
            m_transfers.erase(transfer);
    }

    void SetProperty(xcb_window_t receiver, xcb_atom_t property, xcb_atom_t type, std::uint8_t bits, std::size_t count,
                     const void* values)
    {
        xcb_change_property(
            Get(), XCB_PROP_MODE_REPLACE, receiver, property, type, bits, static_cast<std::uint32_t>(count), values);
    }

    static constexpr std::size_t MostAtOnce = 200'000; ///< that every server takes

    // Declared first because the initialisers of the members below use it; for the same reason it
    // is destroyed last.
    const std::unique_ptr<ScreenConnection> m_connection;
    const Format m_formats[2];
    const xcb_window_t m_window = xcb_generate_id(Get());
    const xcb_atom_t m_clipboard = m_connection->GetAtom("CLIPBOARD");
    const xcb_atom_t m_targets = m_connection->GetAtom("TARGETS");
    const xcb_atom_t m_inParts = m_connection->GetAtom("INCR");
    std::list<Transfer> m_transfers;
    bool m_isOver = false;
};

} // namespace

bool CopyToClipboard(const Image& image)
{
    auto connection = image.IsEmpty() ? nullptr : ScreenConnection::Open();
    if (!connection)
        return false;
    // On the heap because the offer can't be moved itself, while the pointer to it can go into the
    // thread's function.
    auto offer = std::make_unique<Offer>(std::move(connection), image);
    if (!offer->Begin())
        return false;
    // Other programs may ask at any time, and the host may be busy then. The thread ends with the offer.
    std::thread(
        [offer = std::move(offer)]
        {
            IgnoreSignals();
            offer->Serve();
        })
        .detach();
    return true;
}

} // namespace platform
