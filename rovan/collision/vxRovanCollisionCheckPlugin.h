#pragma once

#include <rovan/collision/StockCollisionChecker.h>
#include <rovan/collision/TailstockWatch.h>
#include <rovan/settings/vxRovanProximityDetectionParameters.h>

#include <engines/collision/vxRovCollisionChecker.h>

#include <map>
#include <set>

/// Checks the objects of a machine for collisions: follows their shapes, decides how each pair is checked, and leaves
/// out what can't be.
///
/// Objects go by their names. Whoever removes one from the machine removes it here first, or calls Reset: only its
/// address is kept. An object that can't be checked is told to the user once, and checked again as soon as it can be.
class vxRovanCollisionCheckPlugin
{
public:
    using Object = rovan::mkdKinematicObject;
    using Matrix = Object::Matrix;
    using Definition = misc::vxAutoPointer<rovan::vxRovanMachDef>;
    using Handler = vxRovCollisionChecker::Handler;

    /// @param isDynamic whether pairs are checked all the way, and not only where objects stand
    /// @param withComponentDetails reports each part of a tool by itself
    /// @param safetyDistance from which on tools come too near to the machine; 0 for never
    /// @param isSilent writes what the user should know to the log only
    vxRovanCollisionCheckPlugin(const double& tolerance, const std::set<double>& depthThresholds, bool isDynamic,
                                bool withComponentDetails, const double& safetyDistance, const Definition& machine,
                                bool isSilent);

    /// @param proximity empty to look for no near misses
    vxRovanCollisionCheckPlugin(const double& tolerance, const std::set<double>& depthThresholds, bool isDynamic,
                                bool withComponentDetails,
                                const misc::vxAutoPointer<vxRovanProximityDetectionParameters>& proximity,
                                const Definition& machine, bool isSilent);

    vxRovanCollisionCheckPlugin(const vxRovanCollisionCheckPlugin&) = delete;
    vxRovanCollisionCheckPlugin& operator=(const vxRovanCollisionCheckPlugin&) = delete;

    /// Forgets objects and pairs. Handlers, settings and the machine stay.
    void Reset();

    /// Whether pairs that are added from now on are checked all the way.
    void SetDynamicCollisionEnabled(bool isEnabled) { m_checker->SetDynamicCollisionEnabled(isEnabled); }

    /// The distances from which on tools come too near. Counts for pairs that are added from now on.
    void SetSafetyDistances(const vxRovanProximityDetectionParameters& distances);

    /// Whose axes and tail stocks it looks at; may be null.
    void SetMachineDefinition(const Definition& machine) { m_machine = machine; }

    /// Without one, stocks are checked as they are when nothing has been cut. Counts for pairs that are added from now
    /// on.
    void SetStockCheckers(StockCollisionChecker::Factory factory) { m_makeStockChecker = std::move(factory); }

    // Objects

    /// @throws misc::vxException when the checker can't take it, but for a tool of which no body can be made
    void AddKinematicObject(const Object* object);
    void RemoveKinematicObject(const Object* object) { RemoveObject(object->GetName()); }
    void RemoveObject(const misc::vxstring& name);

    /// To be called after the object was given its new name.
    void RenameObject(const misc::vxstring& oldName, const misc::vxstring& newName);

    [[nodiscard]] bool IsObjectRegistered(const misc::vxstring& name) const { return m_parts.contains(name); }
    [[nodiscard]] bool IsWorkPiece(const misc::vxstring& name) const;

    /// See vxRovCollisionChecker::FindOpenObjects.
    [[nodiscard]] std::vector<misc::vxstring> FindOpenObjects() const { return m_checker->FindOpenObjects(); }

    /// Those without a shape that could be checked. All others are.
    [[nodiscard]] std::vector<misc::vxstring> FindRefusedObjects() const;

    void EnableObject(const misc::vxstring& name, bool isEnabled);

    /// These objects, and no others, touch nothing until the next call, whatever EnableObject says.
    void LeaveOut(std::set<misc::vxstring> names);

    /// Takes the new shapes of all objects that have changed them.
    void UpdateChangedObjects();
    /// The same for one object, which need not count its changes. Errors are told to the user.
    void UpdateObjectGeometry(const misc::vxstring& name);
    /// Lets the user be told once more of objects that can't be checked.
    void ClearReportedGeometryErrors() noexcept { m_reported.clear(); }

    // Pairs. Those with axes, transforms and mount adapters, and those of a stock and a tool, are left out.

    /// @param thresholds distances for near misses. For tools the safety distance counts instead, but not between a
    /// tool and a part or stock, which it is there to cut.
    void AddCollisionPair(const misc::vxstring& first, const misc::vxstring& second,
                          const std::vector<double>& thresholds);
    void RemoveCollisionPair(const misc::vxstring& first, const misc::vxstring& second);
    /// These pairs, and no others, are left out until the next call. Those that have been added since the last one are
    /// left out only then.
    void LeaveOutPairs(std::set<std::pair<misc::vxstring, misc::vxstring>> pairs);

    /// Those that the next check looks at, but for pairs with stocks that are cut.
    [[nodiscard]] std::vector<std::pair<misc::vxstring, misc::vxstring>> GetCheckedPairs() const
    {
        return m_checker->GetEnabledPairs();
    }

    // Checking

    /// Places an object without a way between.
    void ObjectChanged(const misc::vxstring& name, const Matrix& place);
    /// Moves it; see vxRovCollisionChecker on how to tell a turn.
    void ObjectChanged(const misc::vxstring& name, const Matrix& from, const Matrix& to);
    /// What moves from now on does so after all that has moved before.
    void BeginNextPiece();

    /// Whether the stocks should be cut as far as the simulation has come, before the check. To be asked when all has
    /// moved.
    /// @throws what CheckCollision does
    [[nodiscard]] bool AwaitsCuts();
    /// @param isFresh works everything out anew
    /// @returns whether there was a collision or a near miss
    /// @throws the first error, after all that can be checked has been checked and reported
    bool CheckCollision(bool isFresh);
    /// The same, but for stocks that are cut, and only where objects have changed.
    bool CheckMachine() { return m_checker->CheckCollision(false); }
    void RegisterNotificationHandler(const Handler& handler, bool isRegistered);

    void SetCollisionDetectionTolerance(const double& tolerance, const std::set<double>& depthThresholds);
    [[nodiscard]] const double& GetCollisionDetectionTolerance() const
    {
        return m_checker->GetCollisionDetectionTolerance();
    }
    [[nodiscard]] const std::set<double>& GetAdditionalDepthThresholds() const
    {
        return m_checker->GetAdditionalDepthThresholds();
    }

    // Tail stocks

    /// See TailstockWatch::IsAligned.
    [[nodiscard]] bool IsTailstockAligned(const misc::vxstring& tailstock, const misc::vxstring& other) const;

    /// Lets the next check look at a tail stock and its part whatever they did before; at all for two empty names.
    void ResetTailstockStates(const misc::vxstring& first, const misc::vxstring& second);

private:
    using NamePair = vxRovCollisionChecker::NamePair;

    struct Part
    {
        const Object* object = nullptr;
        const rovan::mkdDynamicGeometry* dynamic = nullptr; ///< the same object, when it counts its changes
        std::uint32_t version = 0;                          ///< of the shape that is checked
        bool isWanted = true;                               ///< by the callers
        bool hasShape = true;                               ///< false for one that the checkers refuse
    };
    struct Stock
    {
        std::unique_ptr<StockCollisionChecker> checker;
        std::map<misc::vxstring, bool> partners; ///< and whether callers want them to be checked
    };
    struct Tailstock
    {
        misc::vxstring name;
        misc::vxstring supportedName;
        TailstockWatch watch;
    };

    [[nodiscard]] const Part* FindPart(const misc::vxstring& name) const;
    [[nodiscard]] bool IsOfType(const misc::vxstring& name, rovan::mkdObjectTypes types) const;
    [[nodiscard]] bool IsWanted(const misc::vxstring& name, const Part& part) const;
    [[nodiscard]] misc::vxstring TakeShape(const misc::vxstring& name, Part& part);
    [[nodiscard]] misc::vxstring TakeTool(const misc::vxstring& name, const rovan::mkdHeldTool& holder) const;
    void ApplySwitch(const misc::vxstring& name, const Part& part);
    /// @param reason why the object can't be checked; nobody is told of an empty one
    void TellOnce(const misc::vxstring& name, const misc::vxstring& reason);

    [[nodiscard]] std::vector<double> GetDistances(const misc::vxstring& first, const misc::vxstring& second,
                                                   const std::vector<double>& thresholds) const;
    void AddStockPartner(const misc::vxstring& stockName, const misc::vxstring& partnerName,
                         const std::vector<double>& thresholds);
    void ApplyPartnerSwitch(const misc::vxstring& stockName, const misc::vxstring& partnerName) const;
    void RemoveStockPartner(const misc::vxstring& stockName, const misc::vxstring& partnerName);
    [[nodiscard]] std::vector<NamePair> RemovePairsInvolving(const misc::vxstring& name);
    void EnableCollisionPair(const misc::vxstring& first, const misc::vxstring& second, bool isEnabled);
    void SwitchTailstocks();
    void Send(const StockCollisionChecker::Events& events) const;

    misc::vxAutoPointer<vxRovCollisionChecker> m_checker;
    Definition m_machine;
    bool m_isSilent;
    std::map<misc::vxstring, Part> m_parts;
    std::set<misc::vxstring> m_leftOut;  ///< see LeaveOut
    std::set<NamePair> m_leftOutPairs;   ///< see LeaveOutPairs
    std::set<misc::vxstring> m_reported; ///< objects of which the user has been told
    std::map<misc::vxstring, Stock> m_stocks;
    StockCollisionChecker::Factory m_makeStockChecker;
    std::vector<Tailstock> m_tailstocks;
    bool m_areTailstocksSwitched = false; ///< for the next check, unless something moves before
    std::vector<Handler> m_handlers;
};
