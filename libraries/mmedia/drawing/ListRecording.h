#pragma once

#include <cstdint>

namespace mmedia
{

/// Lets OpenGL record a display list instead of drawing. Nothing is left of one that isn't finished, as when a drawing
/// fails.
class ListRecording
{
public:
    ListRecording();
    ~ListRecording();
    ListRecording(const ListRecording&) = delete;
    ListRecording& operator=(const ListRecording&) = delete;

    /// @returns the list, which is the caller's from now on
    [[nodiscard]] std::uint32_t Finish();

private:
    std::uint32_t m_list;
};

} // namespace mmedia
