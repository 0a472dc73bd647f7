#pragma once

#include <misc/core/vxstring.h>

/// Settings in ini files: values below the keys of sections, all of them text that people edit, too.
///
/// Section and key are found in any case. A file name without a folder means the current one, at the moment of the
/// call. Reading never reports what is missing: it gives the default. Writing creates the file, in UTF-16, and keeps
/// comments, order and encoding of one that is there.
namespace misc
{

[[nodiscard]] vxstring GetIniFilePath(const vxstring& fileName);

/// True only when the number at the start of the value is 1.
[[nodiscard]] bool ReadIniBool(const vxstring& section, const vxstring& key, bool defaultValue,
                               const vxstring& fileName);

/// The number at the start of the value, in 32 bits; 0 for other text.
[[nodiscard]] unsigned int ParseIniInt(const vxstring& value);
[[nodiscard]] unsigned int ReadIniInt(const vxstring& section, const vxstring& key, unsigned int defaultValue,
                                      const vxstring& fileName);

/// At most length - 1 characters of the value, or of the default.
[[nodiscard]] vxstring ReadIniString(const vxstring& section, const vxstring& key, const vxstring& defaultValue,
                                     const vxstring& fileName, unsigned int length);

/// An empty value counts as missing.
/// @throws vxmiscException NoNumberInText when the value is no number
[[nodiscard]] double ReadIniDouble(const vxstring& section, const vxstring& key, double defaultValue,
                                   const vxstring& fileName);
[[nodiscard]] float ReadIniFloat(const vxstring& section, const vxstring& key, float defaultValue,
                                 const vxstring& fileName);

/// A set of flags. The value "1" stands for all of them and any other single character for none; a longer one names
/// bits, counted from 1, each with its state: "1,1;3,0" sets the lowest and clears the third. Bits that it doesn't name
/// stay as in the default, and so do those above the full mask.
/// @throws vxmiscException NoNumberInText when a bit is no number
[[nodiscard]] unsigned int ReadIniFlags(const vxstring& section, const vxstring& key, const unsigned int& defaultMask,
                                        const unsigned int& fullMask, const vxstring& fileName);

/// All of these give false when the file could not be changed, as when another program keeps it locked; it then is as
/// it was. WriteIniString also does for text that an ini file can't hold, such as one with a line break.
bool WriteIniString(const vxstring& section, const vxstring& key, const vxstring& value, const vxstring& fileName);
bool WriteIniBool(const vxstring& section, const vxstring& key, bool value, const vxstring& fileName);
bool WriteIniInt(const vxstring& section, const vxstring& key, unsigned int value, const vxstring& fileName);
/// The value gets six decimals.
bool WriteIniDouble(const vxstring& section, const vxstring& key, double value, const vxstring& fileName);
bool WriteIniFloat(const vxstring& section, const vxstring& key, float value, const vxstring& fileName);
bool DeleteIniKey(const vxstring& section, const vxstring& key, const vxstring& fileName);

} // namespace misc
