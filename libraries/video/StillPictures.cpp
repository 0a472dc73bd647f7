/*
 * Stretches an H.264 film with copies of its last picture, without an encoder. Create reads the
 * parameter sets and turns down films whose slices Repeat couldn't imitate. Repeat writes a tiny
 * slice that leaves all blocks as they were, and Follow passes on encoded pictures with their
 * frame numbers moved up by the copies added. The two share the count of copies and the last
 * number, so they have to be called in the order in which the pictures go into the film.
 */
#include <video/StillPictures.h>

#include <algorithm>
#include <array>

namespace vxVideo
{
namespace
{

using Bytes = StillPictures::Bytes;

constexpr std::array<std::uint8_t, 4> UnitStart = {0, 0, 0, 1};

enum UnitKind : std::uint8_t // the lower five bits of a unit's first byte
{
    Slice = 1,
    SliceOfNewStart = 5, ///< nothing before it is needed to show it
    FilmParameters = 7,
    PictureParameters = 8
};

// The unit must not be empty. ForEachUnit sees to that.
UnitKind GetKind(const Bytes& unit)
{
    return static_cast<UnitKind>(unit.front() & 0x1F);
}

/// In units, a 3 keeps apart what would look like the start of the next one.
Bytes RemoveGuards(std::span<const std::uint8_t> unit)
{
    Bytes content;
    content.reserve(unit.size());
    int zeros = 0;
    for (const std::uint8_t byte : unit)
    {
        // A 3 after two zeros is dropped and the count begins again: 0 0 3 1 becomes 0 0 1.
        const bool isGuard = zeros >= 2 && byte == 3;
        zeros = byte == 0 ? zeros + 1 : 0;
        if (!isGuard)
            content.push_back(byte);
    }
    return content;
}

void AppendUnit(Bytes& film, const Bytes& content)
{
    film.insert(film.end(), UnitStart.begin(), UnitStart.end());
    int zeros = 0;
    for (const std::uint8_t byte : content)
    {
        // The reverse of RemoveGuards: 0 0 1 becomes 0 0 3 1. A 3 in the content needs a guard as
        // well, or it would be taken for one when read.
        if (zeros >= 2 && byte <= 3)
        {
            film.push_back(3);
            zeros = 0;
        }
        film.push_back(byte);
        zeros = byte == 0 ? zeros + 1 : 0;
    }
}

/// @param take gets the content of each unit
template <class Take>
void ForEachUnit(std::span<const std::uint8_t> film, const Take& take)
{
    constexpr std::span start = std::span(UnitStart).last(3); // the first zero may be missing
    auto unit = std::search(film.begin(), film.end(), start.begin(), start.end());
    while (unit != film.end())
    {
        const auto first = unit + std::ssize(start);
        unit = std::search(first, film.end(), start.begin(), start.end());
        auto last = unit;
        // Zeros at the end belong to the next start or are padding, since a unit's content ends
        // with a bit that is set.
        while (last != first && *(last - 1) == 0)
            --last;
        if (last != first)
            take(RemoveGuards({first, last}));
    }
}

/// Reads bits, the highest of each byte first, from behind a unit's first byte.
class BitReader
{
public:
    explicit BitReader(const Bytes& unit) : m_unit(unit) {}

    std::uint32_t Read(int count)
    {
        std::uint32_t value = 0;
        // Behind the end it reads zeros, so a unit that is cut short gives wrong numbers but no
        // access outside of it.
        for (; count > 0; --count, ++m_place)
            value = value << 1 | (m_place / 8 < m_unit.size() ? m_unit[m_place / 8] >> (7 - m_place % 8) & 1U : 0U);
        return value;
    }

    /// A number with as many zeros before it as it has further bits.
    std::uint32_t ReadNumber()
    {
        // The bits 00101 have two zeros, then the 1 and the further bits 01, which gives 3 + 1 =
        // 4. The limit of 32 ends the loop where only zeros are left.
        int zeros = 0;
        while (zeros < 32 && Read(1) == 0)
            ++zeros;
        return (std::uint32_t{1} << zeros % 32) - 1 + Read(zeros);
    }

    [[nodiscard]] std::size_t GetPlace() const noexcept { return m_place; }

private:
    const Bytes& m_unit;
    std::size_t m_place = 8;
};

void WriteBits(Bytes& unit, std::size_t place, std::uint32_t value, int count)
{
    // Changes bits in place and leaves their neighbours alone, or adds a byte when it arrives at
    // the end. The place may not lie further behind the end than that.
    for (; count > 0; --count, ++place)
    {
        if (place / 8 == unit.size())
            unit.push_back(0);
        const auto mask = static_cast<std::uint8_t>(0x80U >> place % 8);
        const bool isOn = (value >> (count - 1) & 1U) != 0;
        unit[place / 8] = static_cast<std::uint8_t>(isOn ? unit[place / 8] | mask : unit[place / 8] & ~mask);
    }
}

class BitWriter
{
public:
    explicit BitWriter(std::uint8_t firstByte) : m_unit{firstByte} {}

    void Write(std::uint32_t value, int count)
    {
        WriteBits(m_unit, m_place, value, count);
        m_place += static_cast<std::size_t>(count);
    }
    void WriteNumber(std::uint32_t value)
    {
        // Writes the value plus 1 behind as many zeros as it has bits after its first: 4 becomes
        // 5, or 101, and so 00101.
        int bits = 0;
        while ((value + 1) >> bits != 1)
            ++bits;
        Write(0, bits);
        Write(value + 1, bits + 1);
    }
    [[nodiscard]] const Bytes& GetUnit() const noexcept { return m_unit; }

private:
    Bytes m_unit;
    std::size_t m_place = 8;
};

} // namespace

std::optional<StillPictures> StillPictures::Create(std::span<const std::uint8_t> parameters)
{
    StillPictures pictures;
    int known = 0;
    ForEachUnit(parameters,
                [&](const Bytes& unit)
                {
                    known += GetKind(unit) == FilmParameters && pictures.ReadFilm(unit);
                    known += GetKind(unit) == PictureParameters && pictures.ReadPictures(unit);
                });
    // Exactly one set of each kind has to be there and pass. A second one that passes would make
    // it 3, and nothing comes back.
    return known == 2 ? std::optional(pictures) : std::nullopt;
}

bool StillPictures::ReadFilm(const Bytes& parameters)
{
    // The fields have to be read in their order even when nobody needs them, as their lengths
    // vary.
    constexpr std::uint32_t Baseline = 66;
    BitReader reader(parameters);
    const bool isBaseline = reader.Read(8) == Baseline;
    reader.Read(16); // restrictions and level
    reader.ReadNumber();
    m_numberBits = static_cast<int>(reader.ReadNumber()) + 4;
    const bool isShownInOrder = reader.ReadNumber() == 2;
    const bool seesOnlyTheLast = reader.ReadNumber() == 1; // so a copy may take the place of what it shows
    reader.Read(1);
    const std::uint32_t columns = reader.ReadNumber() + 1;
    // A film of 1280 x 720 has 80 columns and 45 rows of blocks, so 3600.
    m_blockCount = columns * (reader.ReadNumber() + 1);
    const bool hasWholePictures = reader.Read(1) == 1;
    return isBaseline && isShownInOrder && seesOnlyTheLast && hasWholePictures && m_numberBits <= 16;
}

bool StillPictures::ReadPictures(const Bytes& parameters)
{
    BitReader reader(parameters);
    m_parametersId = reader.ReadNumber();
    reader.ReadNumber();
    // If the first part fails, the number isn't read and what follows is misread, which does no
    // harm as the answer is no already.
    const bool isPlain = reader.Read(2) == 0 && reader.ReadNumber() == 0;
    reader.ReadNumber();
    reader.ReadNumber();
    const bool isWeighted = reader.Read(3) != 0;
    for (int quality = 0; quality < 3; ++quality)
        reader.ReadNumber();
    m_tellsSmoothing = reader.Read(1) == 1;
    reader.Read(1);
    const bool isRedundant = reader.Read(1) == 1;
    return isPlain && !isWeighted && !isRedundant;
}

void StillPictures::Renumber(Bytes& slice, bool startsAnew)
{
    // Frame numbers begin again at 0 with such a picture, so the copies before it no longer count.
    if (startsAnew)
        m_added = 0;
    BitReader reader(slice);
    for (int before = 0; before < 3; ++before) // its first block, its kind, and its parameters
        reader.ReadNumber();
    const std::size_t place = reader.GetPlace();
    // The number wraps as the encoder's does: with 4 bits, 15 and two copies give 1. It keeps its
    // width, so nothing behind it moves.
    m_number = (reader.Read(m_numberBits) + m_added) % (1U << m_numberBits);
    WriteBits(slice, place, m_number, m_numberBits);
}

Bytes StillPictures::Follow(std::span<const std::uint8_t> picture)
{
    Bytes same;
    ForEachUnit(picture,
                [&](Bytes unit)
                {
                    const UnitKind kind = GetKind(unit);
                    if (kind == Slice || kind == SliceOfNewStart)
                        Renumber(unit, kind == SliceOfNewStart);
                    // The guards are set anew, as a changed number can bring other zeros with it.
                    AppendUnit(same, unit);
                });
    return same;
}

Bytes StillPictures::Repeat()
{
    constexpr std::uint8_t LaterPicturesNeedIt = 2 << 5;
    constexpr std::uint32_t AllOfItFollowsTheLast = 5;
    // The encoder knows nothing of the copy. After its number 7 the copy becomes 8, and its own
    // next 8 becomes 9 in Follow.
    ++m_added;
    m_number = (m_number + 1) % (1U << m_numberBits);

    BitWriter writer(LaterPicturesNeedIt | Slice);
    writer.WriteNumber(0); // its first block
    writer.WriteNumber(AllOfItFollowsTheLast);
    writer.WriteNumber(m_parametersId);
    writer.Write(m_number, m_numberBits);
    writer.Write(1, 1);    // it tells how many pictures it sees:
    writer.WriteNumber(0); // one
    writer.Write(0, 2);    // in the usual order, and forgotten as usual
    writer.WriteNumber(0); // the usual quality
    // The field exists only if the picture parameters announce it. Writing it regardless would
    // shift all that follows.
    if (m_tellsSmoothing)
        writer.WriteNumber(1);        // none
    writer.WriteNumber(m_blockCount); // that stay
    writer.Write(1, 1);               // the end
    Bytes picture;
    AppendUnit(picture, writer.GetUnit());
    return picture;
}

} // namespace vxVideo
