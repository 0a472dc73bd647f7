/*
 * Records what a view tells its graph representation, and turns the record into a text that tests
 * can compare. Objects are kept by address, with a triangle count and a visual state for each
 * view, and Get rejects those that were never created or have been removed. Describe joins the
 * record with the colours and transforms that it reads from the objects at that moment, so the
 * objects must live as long as they are registered. Flushes, fits and resets leave marks in heard,
 * and draw lets a test act, or throw, in the middle of a flush.
 */
#pragma once

#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/view/vxRovanGraphRepresentation.h>

#include <array>
#include <functional>
#include <optional>
#include <sstream>
#include <stdexcept>

namespace tests
{

/// Keeps what it is told of the machine, and describes what is to be seen. It raises when it is told of objects that it
/// doesn't know, or twice of the same.
class Picture final : public vxRovanGraphRepresentation
{
public:
    void CreateObjectGraphics(const Object& object) override
    {
        // emplace leaves an existing entry alone and says so, which is how a second creation is
        // noticed. The states start from zero in all views until SetVisualState is called.
        if (!m_objects.emplace(&object, Graphics{CountTriangles(object), {}}).second)
            throw std::logic_error("There twice: " + object.GetName().ToAscii());
    }
    // Triangles are counted only here and at creation. A mesh that changes without this call keeps
    // its old count in Describe, so a forgotten update becomes visible.
    void UpdateObject(const Object& object) override { Get(object).triangles = CountTriangles(object); }
    void SynchronizeViewsObject(const Object& object) override { static_cast<void>(Get(object)); }
    void RemoveObjectGraphics(const Object& object) override
    {
        // Called just for its check, since erase would silently accept an unknown object.
        static_cast<void>(Get(object));
        m_objects.erase(&object);
    }
    void SetVisualState(const Object& object, ObjectGroupVisualState state, std::uint32_t view) override
    {
        // Throws std::out_of_range for a view of ViewCount or more.
        Get(object).states.at(view) = state;
    }
    void ShowWorkCoordinatePoints(const WorkCoordinatePoints& points) override { m_points = points; }
    void SetShowSceneFlag(bool shows) override { m_showsCenter = shows; }
    void ShowSimulationStatus(bool shows) override { m_showsStatus = shows; }
    [[nodiscard]] bool IsSimulationStatusShown() const override { return m_showsStatus; }

    // Returns the former value, so that a caller can put it back.
    bool SetImmediateUpdate(bool isOn) override { return std::exchange(m_isImmediate, isOn); }
    [[nodiscard]] bool IsImmediateUpdate() const override { return m_isImmediate; }
    void FlushPendingObjectUpdates(bool isForced) override
    {
        // The mark is written before draw is called, so it stays even when draw throws.
        heard += isForced ? "!" : ".";
        if (draw)
            draw();
    }

    // Having a focused view is what makes this a picture of several views, so FocusView also
    // switches it to that. Without one, GetFocusedView returns the largest 32-bit number, which is
    // no valid view here.
    [[nodiscard]] bool IsMultiView() const override { return focusedView.has_value(); }
    [[nodiscard]] std::uint32_t GetFocusedView() const override { return focusedView.value_or(~0U); }
    void FocusView(std::uint32_t view) override { focusedView = view; }
    void FollowObject(const Object* object, std::uint32_t view) override
    {
        if (object != nullptr)
            static_cast<void>(Get(*object));
        // The pointer isn't cleared when the object is removed, and GetFollowed reads the name
        // through it. Another object or null has to be followed before this one is destroyed.
        m_followed.at(view) = object;
    }
    void FitAll() override { heard += "fit"; }
    void ResetViewsContent() override { heard += "reset"; }
    [[nodiscard]] Box GetSceneBoundingBox() const override { return {}; }
    // This and the other methods with empty bodies accept calls that leave no trace in Describe.
    void AddInformationProvider(const SheetFeeder&) override {}
    void RemoveInformationProvider(const mmedia::vxOpenGLSceneSheetFeeder&) override {}
    void SetAxisArrows(AxisArrows) override {}
    void ShowTurningSpindles(const std::vector<rovan::TurningSpindle>& spindles) override { turning = spindles; }
    void AddCustomGraphic(const misc::vxstring&, const CustomMesh&, const ImagePoints&) override {}
    void RemoveCustomGraphic(const misc::vxstring&) override {}
    void ClearCustomGraphics() override {}
    void SetCustomGraphicTexture(const misc::vxstring&, const misc::vxstring&, const misc::vxstring&) override {}
    void SetCustomGraphicVisible(const misc::vxstring&, bool) override {}
    void SetCustomGraphicsVisible(bool) override {}
    void AddGraphicObject(const misc::vxstring&, const GraphicObject&) override {}
    void RemoveGraphicObject(const mmedia::vx3dGraphicObject&) override {}
    void SetViewsFrozen(bool areFrozen) override { m_areFrozen = areFrozen; }
    [[nodiscard]] bool AreViewsFrozen() const override { return m_areFrozen; }
    void SetViewChangeListener(std::function<void()>) override {}
    void SetUnits(measures::vxMeasurable::Units units) override { m_units = units; }
    void SetSceneTransform(const Matrix& transform) override { m_machineMatrix = transform; }

    // Searches by name and takes the first match. An unknown name raises std::out_of_range, so a
    // misspelt one can't pass for a state.
    [[nodiscard]] ObjectGroupVisualState GetState(const misc::vxstring& name, std::uint32_t view = 0) const
    {
        for (const auto& [object, graphics] : m_objects)
            if (object->GetName() == name)
                return graphics.states.at(view);
        throw std::out_of_range(name.ToAscii());
    }
    [[nodiscard]] std::string GetFollowed(std::uint32_t view = 0) const
    {
        // An empty text means that the view follows nothing.
        return m_followed.at(view) != nullptr ? m_followed.at(view)->GetName().ToAscii() : "";
    }
    [[nodiscard]] const WorkCoordinatePoints& GetPoints() const noexcept { return m_points; }

    /// Objects are where they stand now, in the colours that they have now and the shapes of which it has been told.
    [[nodiscard]] std::string Describe() const
    {
        // Sorted by name, because m_objects is ordered by address, which differs between machines
        // and runs. Of several objects with one name only the last line would remain.
        std::map<misc::vxstring, std::string> lines;
        for (const auto& [object, graphics] : m_objects)
        {
            std::ostringstream line;
            line << graphics.triangles << " triangles, states";
            for (const ObjectGroupVisualState state : graphics.states)
                line << " " << static_cast<int>(state);
            WriteColours(line, *object);
            Write(line, object->GetTransform());
            lines[object->GetName()] = line.str();
        }
        std::ostringstream text;
        for (const auto& [name, line] : lines)
            text << name.ToAscii() << ": " << line << "\n";
        for (const auto& [name, transform] : m_points)
            Write(text << "point on " << name.ToAscii(), transform);
        for (std::uint32_t view = 0; view < ViewCount; ++view)
            text << "\nview " << view << " on " << GetFollowed(view);
        Write(text << "\nmachine", m_machineMatrix);
        // Metric units and flags that are off add nothing. Frozen views, immediate updates,
        // turning spindles and heard are left out of the text, so tests check those directly.
        text << (m_units == measures::vxUnitsFactory::Inch ? " in inches" : "") << (m_showsCenter ? " with centre" : "")
             << (m_showsStatus ? " with status" : "");
        return text.str();
    }

    std::optional<std::uint32_t> focusedView; ///< when several are seen
    std::string heard;                        ///< a mark for each time that it was drawn or fitted
    std::function<void()> draw;
    std::vector<rovan::TurningSpindle> turning;

private:
    struct Graphics
    {
        std::size_t triangles;
        std::array<ObjectGroupVisualState, ViewCount> states;
    };

    static std::size_t CountTriangles(const Object& object)
    {
        // Objects without polygons, and those that have no mesh yet, count as 0 triangles.
        const auto* const part = dynamic_cast<const rovan::mkdPolygonalGeometry*>(&object);
        return part != nullptr && part->GetMesh() ? part->GetMesh()->GetNumberOfTriangles() : 0;
    }

    static void WriteColours(std::ostream& out, const Object& object)
    {
        const auto write = [&](const mmedia::vxAppearance& appearance)
        {
            const misc::vxColor& colour = appearance.GetColor();
            // Written as red/green/blue, so a pure red reads 1/0/0, which the collision test
            // searches for. Transparency isn't written.
            out << ", " << colour.GetRed() << "/" << colour.GetGreen() << "/" << colour.GetBlue();
        };
        // The cast to a reference throws std::bad_cast for anything but geometry, so only
        // geometries can be described.
        write(dynamic_cast<const rovan::mkdGeometry&>(object).GetAppearance());
        // A held tool has an appearance for each of its parts besides its own, and all of them are
        // listed.
        if (const auto* const tool = dynamic_cast<const rovan::mkdHeldTool*>(&object))
            for (const auto part : rovan::ToolPartDisplays::AllParts)
                write(tool->GetPart(part).Get());
    }

    template <class AnyMatrix>
    static void Write(std::ostream& out, const AnyMatrix& matrix)
    {
        out << " at";
        // Only the first twelve elements are written, so a difference in later ones wouldn't show.
        for (std::size_t element = 0; element < 12; ++element)
            out << " " << matrix[element];
    }

    Graphics& Get(const Object& object)
    {
        const auto found = m_objects.find(&object);
        if (found == m_objects.end())
            throw std::logic_error("Unknown: " + object.GetName().ToAscii());
        return found->second;
    }

    std::map<const Object*, Graphics> m_objects;
    // The braces make all views start with null, which means that they follow nothing.
    std::array<const Object*, ViewCount> m_followed{};
    WorkCoordinatePoints m_points;
    Matrix m_machineMatrix;
    measures::vxMeasurable::Units m_units = measures::vxUnitsFactory::Metric;
    bool m_showsCenter = false;
    bool m_showsStatus = false;
    bool m_isImmediate = true;
    bool m_areFrozen = false;
};

} // namespace tests
