/*
 * Reads packets of a fixed size from the socket of spacenavd, without waiting, and turns them into
 * events for one handler. Receive gathers bytes until a packet is whole, ReadEvent translates it,
 * and Add queues the result. HasInput and HandleInput both begin with Receive, so neither depends
 * on the other having run. The state is shared, as a handler may destroy the mouse in the middle
 * of HandleInput.
 */
#include <platform/SpaceMouse.h>

#include <platform/file.h>

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <deque>
#include <optional>
#include <span>
#include <string_view>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

namespace platform
{
namespace
{

using Kind = SpaceMouseEvent::Kind;

/// What the service sends: a kind, the three pushes and the three turns or else the number of a button, and a time.
using Packet = std::array<std::int32_t, 8>;

std::string_view GetSocketName()
{
    const char* const name = std::getenv("SPNAV_SOCKET");
    return name != nullptr && *name != '\0' ? name : "/var/run/spnav.sock";
}

/// Without a descriptor when nobody listens there, or is too busy for us.
File Connect(std::string_view name)
{
    sockaddr_un address{};
    address.sun_family = AF_UNIX;
    // One byte must stay free for the zero at the end, which the cleared address already holds.
    if (name.size() >= sizeof(address.sun_path))
        return File(-1);
    std::memcpy(address.sun_path, name.data(), name.size());
    // Not blocking serves twice: connect fails at once instead of waiting for a busy service, and
    // Receive can read until nothing is left.
    File connection(socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0));
    if (connect(connection.GetDescriptor(), reinterpret_cast<const sockaddr*>(&address), sizeof(address)) != 0)
        return File(-1);
    return connection;
}

SpaceMouseEvent::Steps ReadSteps(const Packet& packet, std::size_t first)
{
    // Also bounds what Add sums up: 200,000 joined motions at this limit make 2,000,000,000, which
    // still fits into 32 bits.
    constexpr std::int32_t Most = 10000; // far more than any device tells
    const auto read = [&](std::size_t place) { return std::clamp(packet[first + place], -Most, Most); };
    return {read(0), read(1), read(2)};
}

/// Nothing for what later versions may tell.
std::optional<SpaceMouseEvent> ReadEvent(const Packet& packet)
{
    switch (packet[0])
    {
    case 0:
    {
        const SpaceMouseEvent motion{.kind = Kind::Motion, .push = ReadSteps(packet, 1), .turn = ReadSteps(packet, 4)};
        // Six zeros become a Rest. Add doesn't join that with a motion, so the handler learns of
        // the end.
        const bool isAtRest = motion.push == SpaceMouseEvent::Steps{} && motion.turn == SpaceMouseEvent::Steps{};
        return isAtRest ? SpaceMouseEvent{} : motion;
    }
    case 1:
    case 2:
        // Clamped before 1 is added, so that the largest number can't overflow: 0 becomes button
        // 1, and 300 becomes 256.
        return SpaceMouseEvent{.kind = packet[0] == 1 ? Kind::Press : Kind::Release,
                               .button = std::clamp(packet[1], 0, 255) + 1};
    default:
        return std::nullopt;
    }
}

} // namespace

/// Outlives the mouse while a handler runs that has destroyed it.
class SpaceMouse::State
{
public:
    State(File connection, Handler handler) noexcept
        : m_connection(std::move(connection)), m_handler(std::move(handler))
    {
    }

    [[nodiscard]] int GetDescriptor() const noexcept { return m_connection.GetDescriptor(); }

    /// Takes over what the service has sent by now.
    [[nodiscard]] const std::deque<SpaceMouseEvent>& Receive();
    [[nodiscard]] bool HasEvents() const noexcept { return isOpen && !m_events.empty(); }
    void HandleFirst();

    bool isOpen = true;

private:
    void Add(const SpaceMouseEvent& event);

    const File m_connection;
    const Handler m_handler;
    Packet m_packet{};
    std::size_t m_received = 0; ///< bytes of the packet
    std::deque<SpaceMouseEvent> m_events;
};

const std::deque<SpaceMouseEvent>& SpaceMouse::State::Receive()
{
    for (;;)
    {
        // A read may end within a packet. After 20 of the 32 bytes, the next one asks for the
        // other 12, and the remainder below returns to 0.
        const auto bytes = std::as_writable_bytes(std::span(m_packet)).subspan(m_received);
        const ssize_t count = read(GetDescriptor(), bytes.data(), bytes.size());
        if (count < 0 && errno == EINTR)
            continue;
        // Zero bytes mean that the service has closed the connection. Events queued before that
        // are still returned.
        if (count == 0 || (count < 0 && errno != EAGAIN))
            Silence(GetDescriptor());
        if (count <= 0)
            return m_events;
        m_received = (m_received + static_cast<std::size_t>(count)) % sizeof(m_packet);
        if (m_received == 0)
            if (const auto event = ReadEvent(m_packet))
                Add(*event);
    }
}

/// Who is late still gets to where the hand has moved.
void SpaceMouse::State::Add(const SpaceMouseEvent& event)
{
    // Only neighbours are joined, so a press between two motions keeps its place. Pushes of (1, 0,
    // 0) and (2, 0, 0) in a row become (3, 0, 0).
    if (event.kind != Kind::Motion || m_events.empty() || m_events.back().kind != Kind::Motion)
    {
        m_events.push_back(event);
        return;
    }
    SpaceMouseEvent& last = m_events.back();
    std::ranges::transform(last.push, event.push, last.push.begin(), std::plus());
    std::ranges::transform(last.turn, event.turn, last.turn.begin(), std::plus());
}

void SpaceMouse::State::HandleFirst()
{
    // Copied and removed before the call, because the handler may handle further events of this
    // queue itself.
    const SpaceMouseEvent first = m_events.front();
    m_events.pop_front();
    m_handler(first);
}

std::unique_ptr<SpaceMouse> SpaceMouse::Open(Handler handler)
{
    File connection = Connect(GetSocketName());
    if (connection.GetDescriptor() < 0)
        return nullptr;
    auto state = std::make_shared<State>(std::move(connection), std::move(handler));
    return std::unique_ptr<SpaceMouse>(new SpaceMouse(std::move(state)));
}

// The base is initialised first, while the parameter still holds the state.
SpaceMouse::SpaceMouse(std::shared_ptr<State> state) : InputSource(state->GetDescriptor()), m_state(std::move(state)) {}

SpaceMouse::~SpaceMouse()
{
    m_state->isOpen = false;
}

bool SpaceMouse::HasInput(std::uint32_t kinds)
{
    return std::ranges::any_of(m_state->Receive(),
                               [kinds](const SpaceMouseEvent& event)
                               {
                                   // A Rest counts with the buttons, not with the movements.
                                   const bool isMotion = event.kind == Kind::Motion;
                                   return (kinds & (isMotion ? InputMouseMovement : InputKeysAndButtons)) != 0;
                               });
}

void SpaceMouse::HandleInput()
{
    // Once a handler has destroyed the mouse, its members are gone; this copy keeps the state for
    // the rest of the loop.
    const auto state = m_state;
    // The count is taken once, so events that come in meanwhile wait for the next call, and a
    // steady stream can't hold the thread here.
    for (std::size_t count = state->Receive().size(); count > 0 && state->HasEvents(); --count)
        state->HandleFirst(); // whose handler may handle the others, too
}

} // namespace platform
