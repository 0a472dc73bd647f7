/*
 * Test doubles for stock verification: a bar is nothing but a list of intervals along z, so a test
 * can write down and compare its pieces as plain numbers. Cutting at points moves whole pieces out
 * of the list, either back into the same bar or into another one, while box and mesh are built
 * anew from the list on each call. BarVerification keeps such bars by name and hands out pointers
 * into its map. Tests set the public fields directly to say what has been cut so far and how far
 * verification has come.
 */
#pragma once

#include <rovan/verification/StockCutting.h>

#include <engines/verifier/TouchingBodies.h>

#include <tests/rovan/shell/material/boxes.h>

#include <algorithm>
#include <cmath>
#include <map>

namespace tests
{

/// A bar along z that has been cut through here and there. Each piece is 20 by 20 wide, about the centre.
class CutBar final : public rovan::VerifiedStock
{
public:
    // Compared float by float without a tolerance, so the bounds in a test must be those the bar
    // was given.
    struct Piece
    {
        float from;
        float to;
        bool operator==(const Piece&) const = default;
    };

    CutBar(std::uint32_t theState, std::vector<Piece> thePieces) : state(theState), pieces(std::move(thePieces)) {}

    [[nodiscard]] std::uint32_t GetState() const override { return state; }
    [[nodiscard]] Axis GetAxis() const override { return Axis::Z; }
    [[nodiscard]] Point GetCentre() const override { return centre; }
    // Spans the gaps as well: {-50, 60} and {62, 100} give z from -50 to 100. Without pieces, the
    // box stays as it was constructed.
    [[nodiscard]] Box GetBoundingBox() const override
    {
        Box box;
        for (const auto& [from, to] : pieces)
            box.Extend(Box{{-10, -10, from}, {10, 10, to}});
        return box;
    }
    [[nodiscard]] Mesh GetMesh() const override
    {
        const auto mesh = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(measures::vxUnitsFactory::Metric);
        for (const auto& [from, to] : pieces)
            mesh->Append(*MakeBox(-10, 10, -10, 10, from, to));
        return mesh;
    }
    [[nodiscard]] std::uint32_t GetChangeCount() const override { return changeCount; }
    [[nodiscard]] Box GetAdditions() const override { return additions; }
    // Builds the mesh and the verifier's stock for each call, so the answer follows a change of
    // the pieces at once.
    [[nodiscard]] bool IsReachedBy(const verifier::PassingBody& body, float distance) const override
    {
        constexpr double Cell = 1;
        const Box box = GetBoundingBox();
        const cadcam::BoundingBox<verifier::Vector> room = {verifier::Vector(box.min), verifier::Vector(box.max)};
        return verifier::IsReachedBy(verifier::Stock(*GetMesh(), room, Cell, 1), body, distance);
    }
    [[nodiscard]] std::optional<Point> Project(const Point& /*point*/) const override { return std::nullopt; }

    // True unless one single piece spans both heights; x and y don't count. With {-50, 60} and
    // {62, 100}, the heights 10 and 50 are joined and 10 and 70 are cut. A bar without pieces
    // counts as cut everywhere.
    [[nodiscard]] bool IsCutBetween(const Point& one, const Point& other) const override
    {
        return std::ranges::none_of(
            pieces,
            [&](const Piece& piece)
            { return std::min(one.z, other.z) >= piece.from && std::max(one.z, other.z) <= piece.to; });
    }

    // Keeps what is at the points: Take() has moved those pieces out, and the assignment then
    // drops the ones left over.
    void CutAt(std::span<const Point> points, float /*tolerance*/) override { pieces = Take(points); }
    void CutAndTransfer(std::span<const Point> points, VerifiedStock& destination) override
    {
        // The destination has to be a CutBar, as the cast doesn't check it. Its former pieces are
        // replaced, even if no point hits a piece and Take() returns an empty list.
        static_cast<CutBar&>(destination).pieces = Take(points);
    }
    void Update() override {}

    std::uint32_t state;
    std::vector<Piece> pieces;
    Point centre;
    std::uint32_t changeCount = 0;
    Box additions;

private:
    // Expects a place relative to the centre. The faces belong to the piece, so z = 60 is still
    // held by {-50, 60}.
    static bool Holds(const Piece& piece, const Point& place)
    {
        return std::abs(place.x) <= 10 && std::abs(place.y) <= 10 && place.z >= piece.from && place.z <= piece.to;
    }

    /// Those at the points.
    std::vector<Piece> Take(std::span<const Point> points)
    {
        std::vector<Piece> taken;
        // The predicate also copies out what it has erased. It is applied exactly once to each
        // piece, so none is taken twice, even if several points lie in it.
        std::erase_if(pieces,
                      [&](const Piece& piece)
                      {
                          // With the centre at {50, -30, 0}, the point {50, -30, 70} becomes {0,
                          // 0, 70} and hits the piece {62, 100}.
                          const bool isMeant = std::ranges::any_of(
                              points, [&](const Point& point) { return Holds(piece, point - centre); });
                          if (isMeant)
                              taken.push_back(piece);
                          return isMeant;
                      });
        return taken;
    }
};

/// Has some bars, and cuts nothing by itself.
class BarVerification final : public rovan::StockCutting
{
public:
    [[nodiscard]] bool IsEnabled() const override { return true; }
    void SetEnabled(bool /*isEnabled*/) override {}
    void OnBeforeApply() override {}
    void Cut(const Move& /*start*/, const Move& /*move*/) override {}
    void ExecutePendingCuts() override {}
    // Draws at once and without hurry, so that what a caller does in the callback still happens.
    void ShowCuts(const std::function<void(bool isHurried)>& draw) override { draw(false); }
    void SynchronizePosition() override {}
    [[nodiscard]] std::uint32_t GetLastVerifiedNciNr() const override { return lastNciNr; }
    [[nodiscard]] std::uint32_t GetTotalCutCount() const override { return 0; }
    void Restart() override {}
    void SetKeepMaterial(bool /*keeps*/) override {}
    // Gives null for an unknown name. A pointer stays valid while other bars are added, since a
    // std::map doesn't move its elements.
    [[nodiscard]] rovan::VerifiedStock* FindStock(const misc::vxstring& name) override
    {
        const auto found = bars.find(name);
        return found != bars.end() ? &found->second : nullptr;
    }
    void SaveStocks(const misc::vxstring& /*path*/) override {}
    void ExportStocks(const misc::vxstring& /*path*/, double /*tolerance*/) override {}
    [[nodiscard]] std::vector<StockInfo> GetStockInfos() const override { return {}; }
    vxIProgressDialogHandler* SetProgressHandler(vxIProgressDialogHandler* /*handler*/) override { return nullptr; }
    void RefreshToolColours() override {}
    void HighlightObject(const misc::vxstring& /*name*/, bool /*isOn*/) override {}

    std::map<misc::vxstring, CutBar> bars;
    // Set by the tests to say up to which move the stock has been cut.
    std::uint32_t lastNciNr = 0;
};

} // namespace tests
