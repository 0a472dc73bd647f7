#pragma once

#include <misc/core/vxstring.h>

#include <initializer_list>

namespace misc
{

/// Puts inserts into the places of a message text: `FillInserts(text, {name, ToString(count)})`.
///
/// A place is `%s`, `%d`, `%.1f` or the like for the next insert, or `%1!s!` or `%1` for that of the number; `%%` is a
/// percent sign. Texts come from translators and from other people's libraries, so nothing depends on how a place is
/// written: an insert without a place is appended, and a place without an insert stays as it is.
[[nodiscard]] vxstring FillInserts(const vxstring& text, std::initializer_list<vxstring> inserts);

} // namespace misc
