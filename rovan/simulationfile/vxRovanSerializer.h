#pragma once

#include <misc/core/vxAutoPointer.h>
#include <misc/files/vxBinOutputStream.h>

namespace cadcam
{
class RecordWriter;
}

/// Writes a whole simulation, in the newest version of its file. To save one, take vxRovanSerializationServices.
class ROVAN_API vxRovanSerializer
{
public:
    /// Writes the header. The stream must live longer.
    explicit vxRovanSerializer(misc::vxBinOutputStream& stream);

    /// Writes a vxRovanSimulation, or one of the records that it consists of.
    /// @throws misc::vxException "Accessing VX_NULL pointer" for a simulation without a toolpath graphic, and for a
    /// command of a kind that files can't hold
    template <class Record>
    misc::vxBinOutputStream& operator<<(const Record& record);

private:
    misc::vxAutoPointer<cadcam::RecordWriter> m_writer; ///< copies go on with it
};
