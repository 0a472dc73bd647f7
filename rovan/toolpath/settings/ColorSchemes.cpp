/*
 * Keeps colour schemes in a list and finds them by their draw mode, whether they are held as
 * values or by pointer. Adding refuses a mode that is there, while setting and removing need one
 * that is.
 */
#include <rovan/toolpath/settings/ColorSchemes.h>

#include <rovan/toolpath/settings/vxRovanToolpathExceptionHandler.h>

#include <algorithm>

namespace tpgraphic
{
namespace
{

const vxToolpathColorScheme& GetScheme(const vxToolpathColorScheme& scheme)
{
    return scheme;
}

const vxToolpathColorScheme& GetScheme(const misc::vxAutoPointer<vxToolpathColorScheme>& scheme)
{
    return *scheme;
}

} // namespace

// To empty a collection, call Clear; an assignment can't do it.
template <class Held>
ColorSchemes<Held>& ColorSchemes<Held>::operator=(const ColorSchemes& other)
{
    if (!other.Empty())
        m_schemes = other.m_schemes;
    return *this;
}

template <class Held>
bool ColorSchemes<Held>::AddColorScheme(const Held& scheme)
{
    if (Find(GetScheme(scheme).GetDrawMode()) != m_schemes.end())
        return false;
    m_schemes.push_back(scheme);
    return true;
}

template <class Held>
bool ColorSchemes<Held>::SetToolpathColorScheme(const Held& scheme)
{
    // Erasing the empty range below removes nothing, but turns the constant iterator from Find
    // into one that can be written to. The scheme keeps its position, and in a list the pointer is
    // replaced, not the scheme that others share.
    const auto place = Find(GetScheme(scheme).GetDrawMode());
    if (place == m_schemes.end())
        return false;
    *m_schemes.erase(place, place) = scheme;
    return true;
}

template <class Held>
bool ColorSchemes<Held>::RemoveColorScheme(const vxToolpathColorScheme& scheme)
{
    const auto place = Find(scheme.GetDrawMode());
    if (place == m_schemes.end())
        return false;
    m_schemes.erase(place);
    return true;
}

// The reference holds until that scheme is removed or the collection is cleared.
template <class Held>
const Held& ColorSchemes<Held>::GetToolpathColorScheme(ToolpathDrawModes mode) const
{
    const auto place = Find(mode);
    if (place == m_schemes.end())
        throw vxRovanToolpathExceptionHandler(0, u"Mode not found!");
    return *place;
}

template <class Held>
std::list<Held>::const_iterator ColorSchemes<Held>::Find(ToolpathDrawModes mode) const
{
    return std::ranges::find_if(m_schemes,
                                [mode](const Held& scheme) { return GetScheme(scheme).GetDrawMode() == mode; });
}

// The members are defined in this source, so another held type needs a line here and one in the
// header.
template class ColorSchemes<vxToolpathColorScheme>;
template class ColorSchemes<misc::vxAutoPointer<vxToolpathColorScheme>>;

} // namespace tpgraphic
