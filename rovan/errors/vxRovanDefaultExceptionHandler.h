#pragma once

#include <rovan/errors/vxFileAccessException.h>
#include <rovan/errors/vxRovanConfigMismatchException.h>
#include <rovan/errors/vxRovanInitializationException.h>
#include <rovan/errors/vxRovanMachDefException.h>
#include <rovan/errors/vxRovanStateException.h>
#include <rovan/errors/vxRovanToolPathFormatException.h>
#include <rovan/errors/vxRovanUIBindingsException.h>

namespace exceptions
{

/// Tells an error in one English sentence, for a host that has none of its own.
class ROVAN_API vxRovanDefaultExceptionHandler
{
public:
    /// The message and its history, as the exception itself puts them.
    [[nodiscard]] static misc::vxstring BuildCompleteErrorMessage(const misc::vxException& error);

    /// The message and its history in one line.
    [[nodiscard]] static misc::vxstring BuildCompleteErrorMessage(const rovan::vxRovanMachDefException& error);

    [[nodiscard]] static misc::vxstring BuildCompleteErrorMessage(const vxFileAccessException& error);
    [[nodiscard]] static misc::vxstring BuildCompleteErrorMessage(const vxRovanConfigMismatchException& error);
    [[nodiscard]] static misc::vxstring BuildCompleteErrorMessage(const vxRovanInitializationException& error);
    [[nodiscard]] static misc::vxstring BuildCompleteErrorMessage(const vxRovanStateException& error);
    [[nodiscard]] static misc::vxstring BuildCompleteErrorMessage(const vxRovanToolPathFormatSemanticException& error);
    [[nodiscard]] static misc::vxstring BuildCompleteErrorMessage(const vxRovanToolPathFormatSyntaxException& error);
    [[nodiscard]] static misc::vxstring BuildCompleteErrorMessage(const vxRovanUIBindingsException& error);
};

} // namespace exceptions
