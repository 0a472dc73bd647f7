#pragma once

#include <misc/core/vxAutoPointer.h>
#include <misc/files/vxBinInputStream.h>

namespace cadcam
{
class RecordReader;
}

/// Reads a whole simulation as files of all versions hold it. To load one, take vxRovanSerializationServices.
///
/// A damaged file raises misc::vxException, and takes no more memory than its size justifies.
class ROVAN_API vxRovanDeserializer
{
public:
    /// Reads the header. The stream must live longer.
    /// @throws misc::vxException 2335 for a version that this software can't read
    explicit vxRovanDeserializer(misc::vxBinInputStream& stream);

    /// Reads a vxRovanSimulation, or one of the records that it consists of. When it raises, a simulation stays as it
    /// was.
    template <class Record>
    misc::vxBinInputStream& operator>>(Record& record);

private:
    misc::vxAutoPointer<cadcam::RecordReader> m_reader; ///< copies go on with it
};
