#include <cadcam/stl/binarystl.h>

#include <cadcam/stl/vxSTLParserException.h>

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <cstring>
#include <limits>

namespace cadcam
{
namespace
{

constexpr std::size_t FacetsStart = STLHeaderSize + sizeof(std::uint32_t);
constexpr std::size_t FacetSize = sizeof(STLFacet) + sizeof(std::uint16_t); // an attribute that nobody uses
static_assert(std::endian::native == std::endian::little && FacetSize == 50, "facets are copied as they lie in memory");

/// Reads exactly that many bytes, which are made of parts of one size.
/// @throws vxSTLParserException UnexpectedEndOfStream when the stream ends inside a part; between two of them it raises
/// what it likes
void ReadBytes(misc::vxBinInputStream& stream, char* bytes, std::size_t size, std::size_t partSize)
{
    for (std::size_t done = 0; done < size;)
    {
        std::size_t count = size - done;
        try
        {
            stream.Read(bytes + done, count);
        }
        catch (const misc::vxException& error)
        {
            if (done % partSize == 0)
                throw;
            throw vxSTLParserException(codes::UnexpectedEndOfStream, &error);
        }
        if (count == 0 || count > size - done) // a host may tell an error by -1
            throw vxSTLParserException(codes::UnexpectedEndOfStream);
        done += count;
    }
}

/// Numbers too small to have all their digits count as 0.
void DropTraces(STLFacet& facet) noexcept
{
    auto numbers = std::bit_cast<std::array<float, sizeof facet / sizeof(float)>>(facet);
    for (float& number : numbers)
        number = number != 0 && std::abs(number) < std::numeric_limits<float>::min() ? 0 : number;
    facet = std::bit_cast<STLFacet>(numbers);
}

} // namespace

bool IsBinarySTLSize(std::string_view start, std::uint64_t size) noexcept
{
    std::uint32_t count = 0;
    if (start.size() < FacetsStart)
        return false;
    std::memcpy(&count, start.data() + STLHeaderSize, sizeof count);
    return size == FacetsStart + std::uint64_t{FacetSize} * count;
}

vxSTLColorInfo ReadBinarySTL(misc::vxBinInputStream& stream, vxTMesh<float>& mesh, const STLReadOptions& options)
{
    constexpr std::size_t BlockSize = 2048; // in facets
    std::array<char, STLHeaderSize> header{};
    std::uint32_t count = 0;
    ReadBytes(stream, header.data(), header.size(), header.size());
    ReadBytes(stream, reinterpret_cast<char*>(&count), sizeof count, sizeof count);

    // The count of a damaged file is believed as far as there are bytes.
    const std::size_t expected = std::min<std::size_t>(count, stream.GetLength() / FacetSize);
    ParseSTLStream parse(mesh.GetPrecision(), options, expected);
    std::vector<char> bytes(std::min<std::size_t>(count, BlockSize) * FacetSize);
    std::vector<STLFacet> facets;
    for (std::size_t missing = count; missing > 0; missing -= facets.size())
    {
        facets.resize(std::min(missing, BlockSize));
        ReadBytes(stream, bytes.data(), facets.size() * FacetSize, FacetSize);
        const char* source = bytes.data();
        for (STLFacet& facet : facets)
        {
            std::memcpy(&facet, source, sizeof facet);
            DropTraces(facet);
            source += FacetSize;
        }
        for (const STLFacet& facet : facets) // in a loop of its own, which doesn't wait for what was just written
            parse.StoreTriangle(facet);
    }
    parse.InstallMesh(mesh);
    return ParseSTLHeader({header.data(), header.size()});
}

void WriteBinarySTL(misc::vxBinOutputStream& stream, const vxTMesh<float>& mesh, std::string_view header)
{
    const std::size_t count = mesh.GetNumberOfTriangles();
    if (count > std::numeric_limits<std::uint32_t>::max())
        throw vxSTLParserException(codes::InvalidTriangleCount);

    std::array<char, FacetsStart> start{};
    start.fill(' ');
    header.copy(start.data(), STLHeaderSize);
    std::memcpy(start.data() + STLHeaderSize, &count, sizeof(std::uint32_t));
    stream.Write(start.data(), start.size());

    const std::vector<vxTPoint3d<float>>& points = mesh.GetPoints();
    for (const MeshTriangle<float>& triangle : mesh.GetTriangles())
    {
        const auto& [a, b, c] = triangle.points;
        const STLFacet facet{triangle.normal, {points[a], points[b], points[c]}};
        std::array<char, FacetSize> bytes{};
        std::memcpy(bytes.data(), &facet, sizeof facet);
        stream.Write(bytes.data(), bytes.size());
    }
}

} // namespace cadcam
