#pragma once

#include <misc/core/vxAutoPointer.h>
#include <misc/messages/vxLocaleIntf.h>
#include <misc/messages/vxResourceDll.h>

namespace interact
{

/// Texts from a file that the application names, and from the English ones that are built in where it has none.
///
/// The file is the same for all objects. It is set when the application starts, and only read from then on.
class ROVAN_API vxLocaleDefault : public vxLocaleIntf
{
public:
    enum ResourceKind : unsigned int
    {
        TextFile = 0,       ///< misc::vxResource, the kind until another one is set
        ResourceLibrary = 1 ///< misc::vxResourceDll
    };

    /// Reads the file and makes its kind the one in use. Does nothing when a file of that kind has been read already,
    /// unless it shall be replaced.
    /// @throws misc::vxException for another kind or a file that can't be read; the kind in use is then the old one
    static void InitResource(const unsigned int& kind, const misc::vxstring& file, const bool& reload);

    /// The library of all locales, empty until InitResource loads one.
    [[nodiscard]] static const misc::vxAutoPointer<misc::vxResourceDll>& GetResourceDll();

    misc::vxstring GetMsg(const misc::vxstring& section, unsigned int number) override;

    /// A question with a Help button is asked as Cancel, Try Again, Continue; the first two answer it as No and Yes.
    int MsgBox(const misc::vxstring& text, const misc::vxstring& caption, unsigned int type) override;

    /// Shows the box as it is.
    virtual int MessageBox(const misc::vxstring& text, const misc::vxstring& caption, unsigned int type);
};

} // namespace interact
