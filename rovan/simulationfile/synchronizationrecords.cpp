/*
 * Stores synchronization data behind a flag that tells whether there is any, and builds it again
 * from its streams, markers and spindles.
 */
#include <rovan/simulationfile/synchronizationrecords.h>

using SynchronizationData = vxRovanOperationsSynchronizationData;

void Write(cadcam::RecordWriter& writer, const misc::vxAutoPointer<SynchronizationData>& data)
{
    writer(!data.IsNull());
    if (data)
        writer(data->GetStreams(), data->GetStreamsSyncMarkers(), data->GetSpindleSyncInfos());
}

void Read(cadcam::RecordReader& reader, misc::vxAutoPointer<SynchronizationData>& data)
{
    // Cleared first, so that a false flag leaves the pointer empty, whatever it held before.
    data = {};
    if (!reader.Take<bool>())
        return;
    const auto streams = reader.Take<SynchronizationData::Streams>();
    const auto markers = reader.Take<SynchronizationData::StreamsSyncMarkers>();
    SynchronizationData::SpindleSyncInfos spindles;
    // Files before 929 hold no spindles here, and the data then gets an empty collection.
    reader.Since(929, spindles);
    data = misc::MakeAutoPointer<SynchronizationData>(streams, markers, spindles);
}
