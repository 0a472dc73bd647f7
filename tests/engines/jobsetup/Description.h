/*
 * Turns a job set-up into plain text, so that tests can compare two set-ups as strings and see the
 * lines that differ. The constructor walks through the set-up once and writes stations, adapters,
 * stocks, tools, docking frames and connector trees to a shared stream; the overloads of Add write
 * the parts, and Describe hands out the text. Lines follow the order of the set-up's own lists, so
 * the same contents in another order give another text.
 */
#pragma once

#include <engines/jobsetup/JobSetup.h>

#include <cmath>
#include <sstream>
#include <string>

namespace tests
{

/// All that a job set-up holds, in lines that can be compared. Coordinates count as files keep them.
class SetupDescription
{
public:
    explicit SetupDescription(const vxJobSetup::JobSetup& setup)
    {
        m_text << setup.machineDefinitionFile.ToAscii() << ", " << setup.GetNCFile().ToAscii() << ", units "
               << setup.GetUnits() << '\n';
        for (const auto& station : setup.GetStockMountStations())
            m_text << "stock station " << station->name.ToAscii() << ": " << station->title.ToAscii() << " from "
                   << station->operation << '\n';
        for (const auto& station : setup.GetToolMountStations())
            m_text << "tool station " << station->name.ToAscii() << ": " << station->title.ToAscii() << " from "
                   << station->operation << '\n';
        for (const auto& adapter : setup.GetStockAdapters())
        {
            Add(*adapter);
            for (const auto& fixture : adapter->fixtures)
                Add(fixture);
        }
        for (const auto& adapter : setup.GetToolAdapters())
        {
            Add(*adapter);
            Add(adapter->mesh);
        }
        for (const auto& stock : setup.GetStocks())
        {
            Add(*stock);
            Add(stock->partMesh);
            Add(stock->stockMesh);
        }
        for (const auto& tool : setup.GetToolAssemblies())
            Add(*tool);
        for (const auto& frame : setup.GetDockingFrames())
            Add(*frame);
        // A tree starts with the plug that sits in the station. Its connections follow as socket <
        // plug, so a plate in a clamp gives a line such as "seat < plate plug".
        for (const auto& tree : setup.GetConnectorTable()->GetTrees())
        {
            m_text << tree->GetStation()->name.ToAscii() << " < " << tree->GetFirstPlug()->name.ToAscii() << '\n';
            for (const auto& [plug, socket] : tree->GetConnections())
                m_text << "  " << socket->name.ToAscii() << " < " << plug->name.ToAscii() << '\n';
        }
    }

    [[nodiscard]] std::string GetText() const { return m_text.str(); }

private:
    void Add(const vxJobSetup::DockingFrame& frame)
    {
        m_text << "  " << frame.name.ToAscii() << " at";
        m_text.precision(6);
        // Rounding to six decimals drops the noise of numbers that went through a file. Adding 0.0
        // turns a negative zero into a plain one: -1e-9 rounds to -0, which would print as -0 and
        // differ from 0.
        for (std::size_t index = 0; index < 16; ++index)
            m_text << ' ' << std::round(frame.transform[index] * 1e6) / 1e6 + 0.0;
        m_text << '\n';
    }

    void Add(const vxJobSetup::MountedPart& part)
    {
        m_text << part.name.ToAscii() << '\n';
        for (const auto& plug : part.GetPlugs())
            Add(*plug);
        for (const auto& socket : part.GetSockets())
            Add(*socket);
    }

    /// Files keep no order of points, so triangles are compared by their corners.
    void Add(const misc::vxAutoPointer<vxJobSetup::Mesh>& mesh)
    {
        if (!mesh)
        {
            m_text << "  no mesh\n";
            return;
        }
        const auto& box = mesh->triangles->GetBoundingBox();
        double area = 0;
        for (std::size_t triangle = 0; triangle < mesh->triangles->GetNumberOfTriangles(); ++triangle)
        {
            const auto& first = mesh->triangles->GetTriangleVertex(triangle, 0);
            // Half the length of the cross product of two sides is the area of the triangle: (1,
            // 0, 0) and (0, 1, 0.5) give (0, -0.5, 1), so 0.559. The sum doesn't depend on the
            // order of triangles or corners.
            const auto cross = Cross(mesh->triangles->GetTriangleVertex(triangle, 1) - first,
                                     mesh->triangles->GetTriangleVertex(triangle, 2) - first);
            area += GetLength(cross) / 2;
        }
        // The stream keeps its precision from one call to the next, so an Add that writes
        // fractions sets its own first.
        m_text.precision(5);
        m_text << "  " << mesh->name.ToAscii() << ": " << mesh->triangles->GetNumberOfTriangles() << " triangles, area "
               << area << ", units " << mesh->triangles->GetUnits() << ", from " << box.min.x << ' ' << box.min.y << ' '
               << box.min.z << " to " << box.max.x << ' ' << box.max.y << ' ' << box.max.z << ", colour "
               << int{mesh->colour[0]} << ' ' << int{mesh->colour[1]} << ' ' << int{mesh->colour[2]} << '\n';
    }

    void Add(const vxJobSetup::ToolAssembly& tool)
    {
        // The cast picks the overload for the base class; without it this method would call itself
        // without end.
        Add(static_cast<const vxJobSetup::MountedPart&>(tool));
        m_text.precision(9);
        m_text << "  number " << tool.number << ", " << tool.comment.ToAscii();
        // The top of the holder is asked for in the units of the tool, which the line names at its
        // end.
        if (tool.holder)
            m_text << ", " << tool.holder->name.ToAscii() << ' '
                   << tool.holder->GetDefinition()->GetBoundingBox(tool.GetTool()->GetUnits()).max.z;
        if (tool.arbor)
            m_text << ", " << tool.arbor->name.ToAscii() << ' '
                   << tool.arbor->GetDefinition()->GetBoundingBox(tool.GetTool()->GetUnits()).max.z;
        m_text << ", kind " << tool.GetTool()->GetKindIndex() << ", units " << tool.GetTool()->GetUnits() << '\n';
    }

    std::ostringstream m_text;
};

inline std::string Describe(const vxJobSetup::JobSetup& setup)
{
    return SetupDescription(setup).GetText();
}

} // namespace tests
