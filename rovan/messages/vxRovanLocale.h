#pragma once

#include <misc/messages/vxLocaleDefault.h>

namespace rovan
{

/// The application's locale: texts from a resource library, and in English where it has none.
class ROVAN_API vxRovanLocale : public interact::vxLocaleDefault
{
public:
    /// Loads the library unless the process has one already. A host need not have any: then everything is in English.
    explicit vxRovanLocale(const misc::vxstring& resourceLibrary);
};

} // namespace rovan
