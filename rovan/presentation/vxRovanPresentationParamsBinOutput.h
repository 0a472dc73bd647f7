#pragma once

#include <rovan/presentation/vxRovanPresentationParams.h>

#include <misc/files/vxBinOutputStream.h>

/// Writes the parameters of a presentation, in the newest version of their file.
class ROVAN_API vxRovanPresentationParamsBinOutput
{
public:
    /// The stream must live longer.
    explicit vxRovanPresentationParamsBinOutput(misc::vxBinOutputStream& stream) : m_stream(&stream) {}

    /// The whole file, with its header.
    misc::vxBinOutputStream& operator<<(const vxRovanPresentationParams& params);

private:
    misc::vxBinOutputStream* m_stream;
};
