#pragma once

#include <rovan/collision/vxRovanCollisionCheckPlugin.h>
#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/settings/vxRovanCollisionDetectionParameters.h>

#include <functional>
#include <map>
#include <set>
#include <vector>

namespace shell
{

/// Tells the collision check where the objects of the machine are, and how they got there since the last check.
///
/// Two places don't tell the way between them when the machine turns. So it is worked out where everything stood after
/// each degree, from the values of the axes; the machine itself doesn't move.
class MachineWay
{
public:
    using AxisValues = std::vector<std::pair<misc::vxstring, float>>;
    /// Where axes stand after this share of the way, from 0 to 1. Those that are left out go evenly.
    using AxesOnTheWay = std::function<AxisValues(double share)>;

    MachineWay(const rovan::vxMachineKinematicsProcessor& processor, vxRovanCollisionCheckPlugin& plugin) noexcept
        : m_processor(processor), m_plugin(plugin)
    {
    }
    MachineWay(const MachineWay&) = delete;
    MachineWay& operator=(const MachineWay&) = delete;

    /// The machine stands here, and it doesn't matter how it came.
    void Jump();

    /// Puts everything where the next call of Move or Visit will take it to have started.
    void GoBack();
    /// Whether these two stand to each other there as they do in the end.
    [[nodiscard]] bool StandAlike(const misc::vxstring& first, const misc::vxstring& second) const;

    /// The axes have come here from where they stood at the last call of either. What else has changed since then, such
    /// as what the machine carries, was so all the way.
    void Move(const AxesOnTheWay& findAxes);

    /// The same, but objects only stand at places on the way, as near to each other as the parameters say. To be called
    /// where pairs aren't checked all the way.
    /// @param look is called at each place but the last
    void Visit(const vxRovanCollisionDetectionParameters::InterpolatedCheckingParameters& parameters,
               const std::function<void()>& look);

    /// In the next move this axis stands all the way where it stands now: what it carries has a shape that holds all of
    /// its way.
    void Settle(const misc::vxstring& axis) { m_settled.insert(axis); }

    /// The machine has got another object, which no pair has yet.
    /// @param parent null for a top-level object
    void AddObject(const rovan::mkdKinematicObject& object, const rovan::mkdKinematicObject* parent);
    /// Objects go or get other names, or pairs have changed. To be called before an object is deleted.
    void ForgetObjects();

private:
    using Matrix = rovan::mkdKinematicObject::Matrix;

    /// An object of the machine, each after the one that carries it.
    struct Link
    {
        misc::vxstring name;
        const rovan::mkdKinematicObject* object = nullptr;
        const rovan::mkdCoordinateTransform* transform = nullptr; ///< null for what carries nothing
        const rovan::mkdAxis* axis = nullptr;
        const rovan::mkdGeometry* geometry = nullptr;
        const Link* carrier = nullptr;
        bool isChecked = false;

        // When last told
        bool isTold = false;
        Matrix toldPlace = {};
        double axisValue = 0;
        Matrix ownMatrix = {}; ///< by which it moves what it carries, or itself

        // On the way
        bool moves = false;
        Matrix place = {};
        Matrix childPlace = {};
    };

    /// It is turned until it points from one head to the other, wherever these are.
    struct Wire
    {
        Link* carrier = nullptr;
        const Link* head = nullptr;
        const Link* otherHead = nullptr;
    };

    [[nodiscard]] static const Matrix& GetOwnMatrix(const Link& link) noexcept;
    [[nodiscard]] bool ListObjects();
    void AddLink(const rovan::mkdKinematicObject& object, const Link* carrier);
    [[nodiscard]] bool IsRebuilt() const noexcept;
    [[nodiscard]] bool LeaveOutTurns();
    [[nodiscard]] std::size_t CountPieces(const AxesOnTheWay& findAxes);
    void FindWires();
    void AimWire(const Wire& wire);
    static void PlaceOnCarrier(Link& link);
    void PlaceLinks(double share, const AxisValues& given);
    void Put(Link& link, const Matrix& place);
    void Tell(Link& link, const Matrix& place);
    void RememberAxes();

    const rovan::vxMachineKinematicsProcessor& m_processor;
    vxRovanCollisionCheckPlugin& m_plugin;
    std::vector<Link> m_links; ///< empty when they have to be listed again
    std::vector<Wire> m_wires;
    std::map<misc::vxstring, double> m_axisValues; ///< when last told, while there is no list
    std::set<misc::vxstring> m_settled;
};

} // namespace shell
