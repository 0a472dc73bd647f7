#pragma once

#include <cadcam/mesh/vxTMesh.h>

#include <map>
#include <tuple>
#include <unordered_map>

namespace cadcam
{

/// The meshes that a stream has already, so that each is written once. Their numbers count from 1.
class WrittenMeshes
{
public:
    struct Entry
    {
        std::int64_t number;
        bool isNew;
    };

    /// Knows a mesh by what it holds, also when it has changed since or another object holds the same.
    template <class T>
    [[nodiscard]] Entry Add(const vxTMesh<T>& mesh);

private:
    template <class T>
    struct Written
    {
        vxTMesh<T> mesh; ///< a copy, which costs nothing until somebody changes the original
        std::int64_t number;
    };
    template <class T>
    using Table = std::unordered_multimap<std::size_t, Written<T>>;

    std::tuple<Table<float>, Table<double>> m_tables;
    std::int64_t m_lastNumber = 0;
};

extern template WrittenMeshes::Entry WrittenMeshes::Add(const vxTMesh<float>&);
extern template WrittenMeshes::Entry WrittenMeshes::Add(const vxTMesh<double>&);

/// The meshes that were read, by the numbers that the stream gives them. Any but 0 will do.
class ReadMeshes
{
public:
    template <class T>
    using Table = std::unordered_map<std::int64_t, misc::vxAutoPointer<vxTMesh<T>>>;
    using Mesh = misc::vxAutoPointer<vxTMesh<double>>;

    template <class T>
    [[nodiscard]] Table<T>& GetTable() noexcept
    {
        return std::get<Table<T>>(m_tables);
    }

    /// The same shape in these units. All that ask for it share one mesh, however often a file names it.
    [[nodiscard]] Mesh GetInUnits(const Mesh& mesh, measures::vxMeasurable::Units units);

private:
    std::tuple<Table<float>, Table<double>> m_tables;
    std::map<Mesh, Mesh> m_converted; ///< from one units to the other
};

} // namespace cadcam
