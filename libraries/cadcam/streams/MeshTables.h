#pragma once

namespace cadcam
{

/// The meshes that a stream has already, so that each is written once.
class WrittenMeshes
{
};

/// The meshes that were read, by their numbers in the stream.
class ReadMeshes
{
};

} // namespace cadcam
