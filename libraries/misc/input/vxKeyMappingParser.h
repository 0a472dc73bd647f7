#pragma once

#include <misc/core/vxAutoPointer.h>
#include <misc/input/vxActionKeyBinding.h>
#include <misc/input/vxKeyMappingActionStringSheet.h>

namespace misc
{

/// Reads and writes key-map files: texts with one action a line, such as
///
///     ZOOMIN=UpArrw,C
///     FIT=
///
/// The second action is unbound. A line that begins with "(" is a comment.
class vxKeyMappingParser
{
public:
    vxKeyMappingParser(const vxstring& fileName, const vxAutoPointer<vxKeyMappingActionStringSheet>& sheet);

    /// Nothing when the file can't be opened. Lines with an unknown keyword are left out; a line of 2048 characters or
    /// more ends the reading.
    /// @throws vxException "Parse exception in file: ..." with the line that the sheet failed on
    [[nodiscard]] std::optional<BindingMap> Read() const;

    /// Replaces the file, or leaves it as it is and raises.
    /// @throws vxmiscException ActionWithoutKeyword for an action without keyword, CantWrite when the file can't be
    /// written
    void Write(const BindingMap& bindings) const;

private:
    void ReadLine(const vxstring& line, BindingMap& bindings) const;

    vxstring m_fileName;
    vxAutoPointer<vxKeyMappingActionStringSheet> m_sheet;
};

} // namespace misc
