#pragma once

#include <misc/core/vxstring.h>
#include <misc/files/vxFileName.h>

#include <map>
#include <optional>
#include <set>

class TiXmlDocument;

/// Which files the documents of machines name.
namespace rovan
{

using FileNames = std::set<misc::vxstring>; ///< in small letters

/// The files beside a document that it names without a folder. None when there is no such document.
[[nodiscard]] FileNames GetFilesOfDocument(const misc::vxstring& path);

/// The files that any other document in the same folder may use, wherever it looks for them. Nothing when one of these
/// can't be read, since that may use all.
[[nodiscard]] std::optional<FileNames> GetFilesOfOtherDocuments(const misc::vxFileName& document);

/// @param newNames by the old ones
void RenameFiles(TiXmlDocument& document, const std::map<misc::vxstring, misc::vxstring>& newNames);

} // namespace rovan
