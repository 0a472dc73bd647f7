#pragma once

#include <misc/core/vxstring.h>

#include <cstdint>

class vxRovanVerifier;

/// What listens to a verifier, on the thread that calls it.
namespace VerifierUtil
{

/// Wants to know when the stock falls apart.
class ROVAN_API vxvChunkDetectionHandler
{
public:
    virtual ~vxvChunkDetectionHandler() = default;

    /// May remove chunks.
    virtual void HandleChunks(vxRovanVerifier& verifier) = 0;
};

/// Hears what the user should know, though it is no error.
class ROVAN_API NotificationHandler
{
public:
    virtual ~NotificationHandler() = default;
    virtual void Notify(std::uint32_t code, const misc::vxstring& text) = 0;
};

/// Waits for a long process.
class ROVAN_API ProgressHandler
{
public:
    virtual ~ProgressHandler() = default;

    virtual void SetProgress(std::uint32_t step, std::uint32_t stepCount) = 0;

    /// A new stock or target isn't taken then. Cuts are never left out.
    [[nodiscard]] virtual bool IsAborted() = 0;
};

}
