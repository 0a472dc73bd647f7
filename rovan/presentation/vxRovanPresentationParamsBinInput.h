#pragma once

#include <rovan/presentation/vxRovanPresentationParams.h>

#include <misc/files/vxBinInputStream.h>

namespace cadcam
{
class RecordReader;
}

/// Reads the parameters of a presentation from files of all versions. What a file lacks keeps its value.
class ROVAN_API vxRovanPresentationParamsBinInput
{
public:
    /// Reads the header. The stream must live longer.
    /// @throws misc::vxException for another kind of file, and 2335 for a version that this software can't read
    explicit vxRovanPresentationParamsBinInput(misc::vxBinInputStream& stream);

    /// @throws misc::vxException for a damaged file; what was read before that stays
    misc::vxBinInputStream& operator>>(vxRovanPresentationParams& params);

private:
    misc::vxAutoPointer<cadcam::RecordReader> m_reader; ///< copies go on with it
};
