#include <misc/messages/FillInserts.h>

#include <algorithm>
#include <vector>

namespace misc
{
namespace
{

constexpr std::u16string_view Digits = u"0123456789";

std::size_t CountLeading(std::u16string_view text, std::u16string_view characters)
{
    return std::min(text.find_first_not_of(characters), text.size());
}

struct Place
{
    std::size_t size = 0;   ///< behind the percent sign; 0 when it is no place
    std::size_t number = 0; ///< of its insert, from 1; 0 for the next one
};

/// `1` or `1!s!`
Place ReadNumberedPlace(std::u16string_view text)
{
    constexpr std::size_t MostDigits = 2;

    Place place{std::min(CountLeading(text, Digits), MostDigits)};
    for (const char16_t digit : text.substr(0, place.size))
        place.number = 10 * place.number + (digit - u'0');
    const std::u16string_view rest = text.substr(place.size);
    if (!rest.starts_with(u'!'))
        return place;
    const std::size_t end = 1 + CountLeading(rest.substr(1), u"0123456789.lsduif");
    if (rest.substr(end).starts_with(u'!'))
        place.size += end + 1;
    return place;
}

/// `s`, `ld` or `.1f`
Place ReadNextPlace(std::u16string_view text)
{
    std::size_t size = text.starts_with(u'.') ? 1 + CountLeading(text.substr(1), Digits) : 0;
    size += CountLeading(text.substr(size), u"l");
    const bool hasLetter = CountLeading(text.substr(size), u"sduif") != 0;
    return {hasLetter ? size + 1 : 0};
}

} // namespace

vxstring FillInserts(const vxstring& text, std::initializer_list<vxstring> inserts)
{
    std::u16string filled;
    std::vector<bool> isPlaced(inserts.size());
    std::size_t next = 0;
    std::u16string_view rest = text;
    for (std::size_t percent = rest.find(u'%'); percent != rest.npos; percent = rest.find(u'%'))
    {
        filled += rest.substr(0, percent);
        rest.remove_prefix(percent + 1);
        const Place place = CountLeading(rest, u"123456789") != 0 ? ReadNumberedPlace(rest) : ReadNextPlace(rest);
        const std::size_t insert = place.number != 0 ? place.number - 1 : next;
        if (place.size == 0 || insert >= inserts.size())
        {
            filled += u'%';
            rest.remove_prefix(rest.starts_with(u'%') ? 1 : 0);
            continue;
        }
        filled += inserts.begin()[insert];
        isPlaced[insert] = true;
        next += place.number == 0 ? 1 : 0;
        rest.remove_prefix(place.size);
    }
    filled += rest;
    for (std::size_t insert = 0; insert < inserts.size(); ++insert)
        if (!isPlaced[insert])
            filled.append(u" ").append(inserts.begin()[insert]);
    return filled;
}

} // namespace misc
