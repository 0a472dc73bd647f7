#pragma once

#include <cadcam/streams/RecordReader.h>
#include <cadcam/streams/RecordWriter.h>

#include <misc/files/vxStdInputStream.h>
#include <misc/files/vxStdOutputStream.h>

#include <gtest/gtest.h>

#include <sstream>
#include <string>

/// Records as the bytes of a file, and back. Plain values give the bytes of old versions: ToBytes(3, 2.5, true).
namespace tests
{

template <class... Fields>
std::string ToBytes(const Fields&... fields)
{
    std::ostringstream bytes;
    misc::vxStdOutputStream stream(&bytes);
    cadcam::RecordWriter writer(stream);
    writer(fields...);
    return bytes.str();
}

struct ReadOptions
{
    std::uint32_t version = cadcam::NewestStreamVersion;
    misc::BinaryFormat format = {};
    std::vector<cadcam::LostData>* lostData = nullptr;
};

/// Also makes sure that it takes all the bytes.
template <class T>
T FromBytes(const std::string& bytes, const ReadOptions& options = {})
{
    std::istringstream source(bytes);
    misc::vxStdInputStream stream(&source);
    cadcam::RecordReader reader(stream, options.version, options.format);
    T value = reader.Take<T>();
    if (options.lostData != nullptr)
        *options.lostData = reader.GetLostData();
    EXPECT_THROW((void)reader.Take<char>(), misc::vxException) << "bytes are left";
    return value;
}

} // namespace tests
