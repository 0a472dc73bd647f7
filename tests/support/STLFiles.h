#pragma once

#include <cadcam/stl/ParseSTLStream.h>

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// The bytes of small STL files.
namespace tests
{

template <class Number>
void AppendBytes(std::string& bytes, Number number)
{
    bytes.append(reinterpret_cast<const char*>(&number), sizeof number);
}

/// @param count what the file says; the facets may be more or fewer
inline std::string BinarySTL(std::string_view header, const std::vector<cadcam::STLFacet>& facets, std::size_t count)
{
    std::string bytes(header);
    bytes.resize(80, ' ');
    AppendBytes(bytes, static_cast<std::uint32_t>(count));
    for (const cadcam::STLFacet& facet : facets)
    {
        AppendBytes(bytes, facet);
        AppendBytes(bytes, std::uint16_t{0x7C1F}); // some programs keep a colour here
    }
    return bytes;
}

inline std::string BinarySTL(std::string_view header, const std::vector<cadcam::STLFacet>& facets)
{
    return BinarySTL(header, facets, facets.size());
}

} // namespace tests
