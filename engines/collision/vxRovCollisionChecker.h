#pragma once

#include <engines/collision/ToolPartSafetyDistances.h>
#include <engines/collision/vxRovCollisionCheckerNotificationHandler.h>

#include <cadcam/mesh/vxTMesh.h>
#include <cadcam/tools/base/vxTool.h>

#include <map>
#include <memory>
#include <set>
#include <utility>
#include <vector>

/// Finds collisions and near misses between named objects, standing or moving.
///
/// Two objects collide when one has to be pushed further than the tolerance to free them, which includes an object that
/// lies wholly inside another. docs/collisions.md tells how that is decided, and how surely.
///
/// All lengths are in the unit of the machine, which is that of its meshes; tools are converted to it. What the checker
/// answers depends on nothing but the objects, their places and the settings: not on their order, nor on earlier
/// checks. One thread at a time may use it; several checkers may work side by side.
class ROVAN_API vxRovCollisionChecker
{
public:
    using Mesh = misc::vxAutoPointer<cadcam::vxTMesh<float>>;
    using Tool = misc::vxAutoPointer<cadcam::vxTool>;
    using Matrix = cadcam::vxMatrix<float, 4, 4>; ///< from the object to the machine
    using Handler = misc::vxAutoPointer<vxRovCollisionCheckerNotificationHandler>;
    using NamePair = std::pair<misc::vxstring, misc::vxstring>;

    /// @param isDynamic whether pairs added from now on are checked all the way, see ObjectChanged
    /// @param safetyDistance reports a near miss when objects are nearer; 0 for none
    /// @param withComponentDetails reports each part of a tool by itself
    vxRovCollisionChecker(const double& tolerance, const std::set<double>& depthThresholds, bool isDynamic, bool,
                          const double& safetyDistance, bool withComponentDetails, const misc::vxstring& name);

    /// Checks objects where they stand, and tools as a whole.
    vxRovCollisionChecker(const double& tolerance, const std::set<double>& depthThresholds,
                          const double& safetyDistance, bool, const misc::vxstring& name);
    vxRovCollisionChecker(const vxRovCollisionChecker&) = delete;
    vxRovCollisionChecker& operator=(const vxRovCollisionChecker&) = delete;
    ~vxRovCollisionChecker();

    /// An empty pointer, or a mesh without triangles, stands for an object that touches nothing. A known name gets the
    /// new shape, and keeps its pairs, its place and its switch. A new one stands at the origin.
    void AddObject(const misc::vxstring& name, const Mesh& mesh);

    /// @param meshTolerance how far the checked shape may run from round surfaces
    /// @throws misc::vxException 2179 when no body can be made of the tool. Then the object is there without a shape,
    /// and its pairs can't be checked until it gets one or is switched off.
    void AddObject(const misc::vxstring& name, const Tool& tool, const double& meshTolerance);

    /// The same for a tool whose parts have meshes of their own, by their numbers: 0 for the cutting part, then shaft,
    /// arbor and holder.
    void AddObject(const misc::vxstring& name, const std::map<std::int32_t, Mesh>& toolParts);

    // Names that nobody has added are ignored, and no object goes by them.
    void RemoveObject(const misc::vxstring& name); ///< with all its pairs
    [[nodiscard]] bool IsObjectAdded(const misc::vxstring& name) const;
    [[nodiscard]] bool IsTool(const misc::vxstring& name) const;
    [[nodiscard]] bool IsObjectEnabled(const misc::vxstring& name) const;
    void EnableObject(const misc::vxstring& name, bool isEnabled);
    /// Those with surfaces that enclose nothing: what lies wholly behind such a surface isn't found.
    [[nodiscard]] std::vector<misc::vxstring> FindOpenObjects() const;

    /// The objects may be added later, but before the next check. A pair that is there already, also the other way
    /// round, is replaced. Near misses are reported from the safety distance on.
    void AddCollisionPair(const misc::vxstring& first, const misc::vxstring& second);
    /// The same with distances of its own for near misses; none for an empty list.
    void AddCollisionPair(const misc::vxstring& first, const misc::vxstring& second,
                          const std::vector<double>& proximityDistances);
    /// Those that a check looks at now, in its order.
    [[nodiscard]] std::vector<NamePair> GetEnabledPairs() const;
    void EnableCollisionPair(const misc::vxstring& first, const misc::vxstring& second, bool isEnabled);
    void RemoveCollisionPair(const misc::vxstring& first, const misc::vxstring& second);

    /// @returns what it removed, in the order in which it was added
    std::vector<NamePair> RemoveCollisionPairsInvolvingGivenObject(const misc::vxstring& name);

    /// Places the object without a way between.
    void ObjectChanged(const misc::vxstring& name, const Matrix& place);

    /// Moves the object in one go. The next check looks at the whole way; then the object stands at its end.
    ///
    /// Two places don't tell the way between them. The object is taken to move as an even screw: it turns and advances
    /// steadily about one fixed line. That is exact when one axis moves, turning or straight. When several axes carry
    /// the object, it strays from there by up to angle x way / 8 (angle in radians, way of the point that moves most);
    /// so objects that pass each other as closely as that are said to touch. The margin is 0.01 for a turn by 1 degree
    /// at a radius of 300, and 1 for 10 degrees.
    ///
    /// Axes that work against each other hide a part of their way, as when a tool turns about its tip: then contacts
    /// can be missed, by angle x way of the linear axes / 8. Tell such turns in pieces of a degree or so: all objects
    /// that move, then all of them again, and so on until the end; one check looks at the whole of it.
    void ObjectChanged(const misc::vxstring& name, const Matrix& from, const Matrix& to);

    /// What moves from now on does so after all that has moved before. Between the pieces of a turn, this keeps objects
    /// in step of which some stand still for a while.
    void BeginNextPiece();

    /// Reports all collisions and near misses that there are, in the order of the pairs, once all have been looked at.
    /// @param isFresh computes everything anew; else what is known of pairs that haven't moved will do
    /// @returns whether there was anything to report
    /// @throws vxRovCollisionCheckException when a pair can't be checked; what the others gave has been reported then
    bool CheckCollision(bool isFresh);

    /// Forgets objects and pairs, and keeps handlers and settings.
    void Reset();

    /// @param depthThresholds the depths at which a collision gets worse
    void SetCollisionDetectionTolerance(const double& tolerance, const std::set<double>& depthThresholds);
    [[nodiscard]] const double& GetCollisionDetectionTolerance() const noexcept;
    [[nodiscard]] const std::set<double>& GetAdditionalDepthThresholds() const noexcept;

    void SetDynamicCollisionEnabled(bool isEnabled); ///< for pairs added from now on
    [[nodiscard]] bool IsDynamicCollisionEnabled() const noexcept;
    [[nodiscard]] const double& GetSafetyDistance() const noexcept;
    void SetSafetyDistance(double distance);

    /// From now on near misses of tools are judged by these, whatever their pairs say.
    void SetToolPartSafetyDistances(const misc::vxAutoPointer<ToolPartSafetyDistances>& distances);
    /// Empty until they are set.
    [[nodiscard]] const misc::vxAutoPointer<ToolPartSafetyDistances>& GetToolPartSafetyDistances() const noexcept;

    /// Every event goes to every handler.
    void RegisterNotificationHandler(const Handler& handler, bool);

private:
    class Implementation;
    std::unique_ptr<Implementation> m_implementation;
};
