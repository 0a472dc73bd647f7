#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace vxVideo
{

/// Lengthens an H.264 film by pictures that show the one before again. They take next to no time, here as well as in a
/// player, since each only says that all of it stays.
///
/// The encoder never hears of them. But a film numbers its pictures, so those of the encoder get new numbers.
class StillPictures
{
public:
    using Bytes = std::vector<std::uint8_t>;

    /// @param parameters that the encoder has written for the whole film
    /// @returns nothing for films of another kind than our own encoder writes
    [[nodiscard]] static std::optional<StillPictures> Create(std::span<const std::uint8_t> parameters);

    /// @param picture the encoder's next one
    /// @returns the same with its new number
    [[nodiscard]] Bytes Follow(std::span<const std::uint8_t> picture);

    /// One more that shows the last one.
    [[nodiscard]] Bytes Repeat();

private:
    StillPictures() = default;

    /// @returns whether the film is of the right kind
    [[nodiscard]] bool ReadFilm(const Bytes& parameters);
    [[nodiscard]] bool ReadPictures(const Bytes& parameters);
    void Renumber(Bytes& slice, bool startsAnew);

    int m_numberBits = 0; ///< of pictures
    std::uint32_t m_blockCount = 0;
    std::uint32_t m_parametersId = 0;
    bool m_tellsSmoothing = false;

    std::uint32_t m_added = 0; ///< pictures, since the film last began to count
    std::uint32_t m_number = 0;
};

} // namespace vxVideo
