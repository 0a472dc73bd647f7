/*
 * Lists which attribute belongs to which value of a report, for writing and reading alike. The
 * List functions for general data, tools, operations and stocks pass each value to the attributes
 * object, which either writes it or fills it. Events take a detour through element structs: for
 * writing, one is constructed from the event and then listed; for reading, an empty one is listed
 * to fill it, and MakeEvent joins it with an EventPlace to form the event. The order within a list
 * matters where one value serves as the default of a later one.
 */
#pragma once

#include <rovan/report/ReportAttributes.h>
#include <rovan/report/vxRovanSimulationReport.h>

/// The elements of a report's file, each with its attributes in their order. Writer and reader go by the same lists:
/// `Attributes` is an AttributeWriter with a constant object, or an AttributeReader with one to be filled.
namespace rovan::report
{

using Report = vxRovanSimulationReport;

// The attributes object is passed by value, but its copy refers to the same element, so nothing is
// lost with it. R is a constant report for the writer and a changeable one for the reader.
template <class Attributes, class R>
void ListGenericData(Attributes attributes, R& report)
{
    attributes.AddProperty("date", report, &Report::GetDate, &Report::SetDate);
    attributes.AddProperty("time", report, &Report::GetTime, &Report::SetTime);
    attributes.AddProperty("running_time_in_s", report, &Report::GetRunningTime, &Report::SetRunningTime);
    attributes.AddProperty(
        "peak_memory_occupancy_in_MB", report, &Report::GetPeakWorkingSetSize, &Report::SetPeakWorkingSetSize);
    attributes.AddProperty("measurement_units", report, &Report::GetUnitSystem, &Report::SetUnitSystem);
}

template <class Attributes, class R>
void ListMoveCounts(Attributes attributes, R& report)
{
    attributes.AddProperty("no_blocks", report, &Report::GetNumberOfBlocks, &Report::SetNumberOfBlocks);
    attributes.AddProperty("no_nci", report, &Report::GetNumberOfNciMoves, &Report::SetNumberOfNciMoves);
    attributes.AddProperty(
        "no_simulated_moves", report, &Report::GetNumberOfSimulatedMoves, &Report::SetNumberOfSimulatedMoves);
}

template <class Attributes, class R>
void ListMetrics(Attributes attributes, R& report)
{
    attributes.AddProperty("SimulationMetrics", report, &Report::GetSimulationMetrics, &Report::SetSimulationMetrics);
}

template <class Attributes, class R>
void ListCollisionChecking(Attributes attributes, R& report)
{
    attributes.AddProperty("enabled", report, &Report::IsCollCheckingEnabled, &Report::SetCollCheckingEnabled);
    attributes.AddProperty("tolerance", report, &Report::GetCollTolerance, &Report::SetCollTolerance);
    attributes.AddProperty("between_moves_checking_enabled",
                           report,
                           &Report::IsBetweenMovesCollCheckingEnabled,
                           &Report::SetBetweenMovesCollCheckingEnabled);
}

template <class Attributes, class R>
void ListOverallTimes(Attributes attributes, R& report)
{
    // These totals are passed in their own types, whereas ListOperationTimes wraps most of its
    // times in Seconds. A change to the form of one doesn't reach the other.
    attributes.AddProperty("cuttingTime", report, &Report::GetOverallCuttingTime, &Report::SetOverallCuttingTime);
    attributes.AddProperty("startTime", report, &Report::GetOverallStartTime, &Report::SetOverallStartTime);
    attributes.AddProperty("endTime", report, &Report::GetOverallEndTime, &Report::SetOverallEndTime);
    attributes.AddProperty("dwellTime", report, &Report::GetOverallDwellTime, &Report::SetOverallDwellTime);
    attributes.AddProperty(
        "toolChangingTime", report, &Report::GetOverallToolChangingTime, &Report::SetOverallToolChangingTime);
    attributes.AddProperty("workingTime", report, &Report::GetOverallWorkingTime, &Report::SetOverallWorkingTime);
    attributes.AddProperty("movingTime", report, &Report::GetOverallMovingTime, &Report::SetOverallMovingTime);
}

template <class Attributes, class R>
void ListOverallLengths(Attributes attributes, R& report)
{
    attributes.AddProperty("tpLength", report, &Report::GetOverallToolPathLength, &Report::SetOverallToolPathLength);
    attributes.AddProperty(
        "feedLength", report, &Report::GetOverallToolPathFeedLength, &Report::SetOverallToolPathFeedLength);
    attributes.AddProperty(
        "rapidLength", report, &Report::GetOverallToolPathRapidLength, &Report::SetOverallToolPathRapidLength);
}

// What the simulation took how long for: only while other programs drive it

/// The children of "simulation_data" with what they tell.
/// @param visit takes the name of the element and a function that lists its attributes
template <class Attributes, class R, class Visit>
void ListTimings(R& report, const Visit& visit)
{
    // Name, getter and setter are captured by value because they are parameters that end with this
    // call, before visit can use the returned function. The report is captured by reference, so
    // that reading fills the caller's object.
    const auto time = [&](const char* name, auto get, auto set)
    { return [=, &report](Attributes to) { to.template AddFormedProperty<Milliseconds>(name, report, get, set); }; };
    // For elements that hold a number of calls and the time these took, in this order.
    const auto work = [&](auto getCalls, auto setCalls, auto getTime, auto setTime)
    {
        return [=, &report](Attributes to)
        {
            to.AddProperty("calls", report, getCalls, setCalls);
            to.template AddFormedProperty<Milliseconds>("time_in_s", report, getTime, setTime);
        };
    };
    // The same attribute name can occur in several elements, such as loading_time_in_s in the next
    // two, so a value is identified by element and attribute together.
    visit("rovanui", time("startup_time_in_s", &Report::GetGUIStartUpTime, &Report::SetGUIStartUpTime));
    visit("machdef", time("loading_time_in_s", &Report::GetXMLLoadTime, &Report::SetXMLLoadTime));
    visit("simfile", time("loading_time_in_s", &Report::GetSimLoadTime, &Report::SetSimLoadTime));
    visit("verifier",
          time("loading_time_stock_workpiece_in_s", &Report::GetVerifierStartupTime, &Report::SetVerifierStartupTime));
    // Written out, because the number of cuts stands between the calls and the time, where the
    // helper for calls and times has no place for it.
    visit("cut_time",
          [&](Attributes to)
          {
              to.AddProperty("calls", report, &Report::GetCuttingCallCount, &Report::SetCuttingCallCount);
              to.AddProperty(
                  "no_simulated_cuts", report, &Report::GetNumberOfSimulatedCuts, &Report::SetNumberOfSimulatedCuts);
              to.template AddFormedProperty<Milliseconds>(
                  "time_in_s", report, &Report::GetCuttingTime, &Report::SetCuttingTime);
          });
    visit("coll_check",
          work(&Report::GetCollCheckCallCount,
               &Report::SetCollCheckCallCount,
               &Report::GetCollCheckTime,
               &Report::SetCollCheckTime));
    // Has a count but no time, so the helper doesn't fit here either.
    visit("render",
          [&](Attributes to)
          { to.AddProperty("calls", report, &Report::GetRenderCallCount, &Report::SetRenderCallCount); });
    visit("opchange",
          work(&Report::GetOpChangeCallCount,
               &Report::SetOpChangeCallCount,
               &Report::GetOpChangeTime,
               &Report::SetOpChangeTime));
}

// Tools, operations, stocks

template <class Attributes, class Tool>
void ListTool(Attributes attributes, Tool& tool)
{
    // The writer leaves this out. The reader takes it if the file has it, and otherwise the name
    // stays as it was.
    attributes.AddOld("xml_slot_name", tool.name);
    attributes.Add("type", tool.type);
    attributes.Add("diameter", tool.diameter);
    attributes.Add("description", tool.description);
}

template <class Attributes, class Operation>
void ListOperation(Attributes attributes, Operation& operation)
{
    attributes.Add("description", operation.description);
    attributes.Add("toolId", operation.toolId);
    // Two generations of names for the same two fields, none of them written now. If a file has
    // both, the later line wins: firstMove 3 and firstNci 5 give 5.
    attributes.AddOld("firstMove", operation.firstNci);
    attributes.AddOld("lastMove", operation.lastNci);
    attributes.AddOld("firstNci", operation.firstNci);
    attributes.AddOld("lastNci", operation.lastNci);
    attributes.Add("firstBlk", operation.firstBlk);
    attributes.Add("lastBlk", operation.lastBlk);
    attributes.Add("no_blocks", operation.no_blocks);
    attributes.Add("no_nci", operation.no_nci);
    attributes.Add("no_simulated_moves", operation.no_simulated_moves);
}

template <class Attributes, class Operation>
void ListOperationTimes(Attributes attributes, Operation& operation)
{
    // Goes without a wrapper, since Summarize has already put it into its form with
    // FormatDuration.
    attributes.Add("cuttingTime", operation.cuttingTime);
    attributes.template AddFormed<Seconds>("startTime", operation.startTime);
    attributes.template AddFormed<Seconds>("endTime", operation.endTime);
    attributes.template AddFormed<Seconds>("dwellTime", operation.dwellTime);
    attributes.template AddFormed<Seconds>("toolChangingTime", operation.toolChangingTime);
    attributes.template AddFormed<Seconds>("workingTime", operation.workingTime);
    attributes.template AddFormed<Seconds>("movingTime", operation.movingTime);
}

template <class Attributes, class Operation>
void ListOperationLengths(Attributes attributes, Operation& operation)
{
    attributes.Add("tpLength", operation.tpLength);
    attributes.Add("feedLength", operation.feedLength);
    attributes.Add("rapidLength", operation.rapidLength);
}

template <class Attributes, class Stock>
void ListStockBox(Attributes attributes, Stock& stock)
{
    attributes.Add("maxx", stock.maxX);
    attributes.Add("maxy", stock.maxY);
    attributes.Add("maxz", stock.maxZ);
    attributes.Add("minx", stock.minX);
    attributes.Add("miny", stock.minY);
    attributes.Add("minz", stock.minZ);
}

template <class Attributes, class Stock>
void ListCutting(Attributes attributes, Stock& stock)
{
    using Flags = Report::verifierConfigurationParams;
    attributes.template AddFormed<WorkpieceModel>("workpiece_model", stock.workpieceModel);
    // Each flag is one bit of simulationFlags in memory, but an attribute of its own in the file.
    const auto add = [&](const char* name, std::uint32_t flag)
    {
        // A variable is needed because the reader's Add wants something to fill. The writer just
        // outputs it.
        bool isOn = (stock.simulationFlags & flag) != 0;
        attributes.Add(name, isOn);
        // A constant stock can't be assigned to, so this part exists for the reader alone. The
        // other bits stay: with flags 5, reading false for bit 4 gives 1, and reading true for bit
        // 2 gives 7.
        if constexpr (!std::is_const_v<Stock>)
            stock.simulationFlags = isOn ? stock.simulationFlags | flag : stock.simulationFlags & ~flag;
    };
    add("simulated_edge", Flags::Edge);
    add("simulated_ncedge", Flags::NCEdge);
    add("simulated_arbor", Flags::Arbor);
    add("simulated_holder", Flags::Holder);
}

// Events

/// Where the events in an element have happened.
struct EventPlace
{
    std::uint32_t nciNr = 0;
    std::uint32_t blockNr = 0;
    misc::vxstring customInformation;
    // The same value as the one ListEventPlace leaves out, so a fresh place and one read without
    // the attribute agree.
    double completionFactor = 1;
    // Not in the list of attributes below. WarningElement passes it on, so whoever reads warnings
    // has to set it, or it stays 0.
    std::uint32_t operationNumber = 0;
};

// Number and block are written for every place, even when they are 0.
template <class Attributes, class Place>
void ListEventPlace(Attributes attributes, Place& place)
{
    attributes.Add("number", place.nciNr);
    attributes.Add("blk", place.blockNr);
    attributes.AddUnless(misc::vxstring(), "custom_information", place.customInformation);
    // Compared exactly: 1 is left out and read back as 1, while 0.25 is written.
    attributes.AddUnless(1.0, "completion_factor", place.completionFactor);
}

/// The values of an event as its element holds them. Each kind has its element below, with the way from the event and
/// back.
struct CollisionElement
{
    // Name, Event, the two constructors, List and MakeEvent are what each event element offers, so
    // that generic code can treat them alike.
    static constexpr const char* Name = "simulator_collision";
    using Event = vxRovanSimulationCollisionEvent;

    // For reading: List then fills the members.
    CollisionElement() = default;
    // The right margin counts only along with a left one: 0 and 0.3 become 0 and 0, while 0.2 and
    // 0.3 stay. The test uses the member leftMargin, which is already set because members are
    // initialized in the order of their declaration.
    explicit CollisionElement(const Event& event)
        : first(event.GetEvent().GetFirstObjectId()),
          second(event.GetEvent().GetSecondObjectId()),
          firstComponent(event.GetEvent().GetFirstObjectCollidingComponentId()),
          secondComponent(event.GetEvent().GetSecondObjectCollidingComponentId()),
          leftMargin(event.GetEvent().GetLeftMargin()),
          rightMargin(leftMargin != 0 ? event.GetEvent().GetRightMargin() : 0)
    {
    }
    // Self is constant for the writer and changeable for the reader; a static template serves both
    // without a second overload.
    template <class Attributes, class Self>
    static void List(Attributes attributes, Self& self)
    {
        attributes.Add("firstObjId", self.first);
        attributes.Add("secondObjId", self.second);
        // A component with the same id as its object is left out, and the reader puts the object's
        // id in its place. The object ids must therefore be listed before the components, or the
        // reader would copy an id that isn't read yet.
        attributes.AddUnless(self.first, "firstObjCollComponentId", self.firstComponent);
        attributes.AddUnless(self.second, "secondObjCollComponentId", self.secondComponent);
        // Without a left margin neither attribute is written, since the constructor has then set
        // the right one to 0, too.
        attributes.AddUnless(0.0, "leftCollMargin", self.leftMargin);
        attributes.AddUnless(0.0, "rightCollMargin", self.rightMargin);
    }
    [[nodiscard]] Report::Event MakeEvent(const EventPlace& place) const
    {
        // The constructor takes no component ids, so they are set afterwards, before the finished
        // collision goes into the report's event.
        vxRovCollisionEvent event(first, second, leftMargin, rightMargin);
        event.SetFirstObjectCollidingComponentId(firstComponent);
        event.SetSecondObjectCollidingComponentId(secondComponent);
        return misc::MakeAutoPointer<Event>(
            place.nciNr, place.blockNr, place.completionFactor, place.customInformation, event);
    }

    misc::vxstring first;
    misc::vxstring second;
    misc::vxstring firstComponent;
    misc::vxstring secondComponent;
    // Must stay declared before rightMargin, whose initial value depends on it.
    double leftMargin = 0;
    double rightMargin = 0;
};

// Works like CollisionElement, with a threshold in place of the two margins.
struct ProximityElement
{
    static constexpr const char* Name = "simulator_proximity";
    using Event = vxRovanSimulationProximityEvent;

    ProximityElement() = default;
    explicit ProximityElement(const Event& event)
        : first(event.GetEvent().GetFirstObjectId()),
          second(event.GetEvent().GetSecondObjectId()),
          firstComponent(event.GetEvent().GetFirstObjectCollidingComponentId()),
          secondComponent(event.GetEvent().GetSecondObjectCollidingComponentId()),
          threshold(event.GetEvent().GetThreshold())
    {
    }
    template <class Attributes, class Self>
    static void List(Attributes attributes, Self& self)
    {
        attributes.Add("firstObjId", self.first);
        attributes.Add("secondObjId", self.second);
        // These names lack the "Coll" of the ones in CollisionElement. Files hold both spellings,
        // so the two lists can't share these lines.
        attributes.AddUnless(self.first, "firstObjComponentId", self.firstComponent);
        attributes.AddUnless(self.second, "secondObjComponentId", self.secondComponent);
        // Written even when it is 0, unlike the margins of a collision.
        attributes.Add("threshold", self.threshold);
    }
    [[nodiscard]] Report::Event MakeEvent(const EventPlace& place) const
    {
        vxRovProximityEvent event(first, second, threshold);
        // Set on the inner event before it is passed on, as for collisions.
        event.SetFirstObjectCollidingComponentId(firstComponent);
        event.SetSecondObjectCollidingComponentId(secondComponent);
        return misc::MakeAutoPointer<Event>(
            place.nciNr, place.blockNr, place.completionFactor, place.customInformation, event);
    }

    misc::vxstring first;
    misc::vxstring second;
    misc::vxstring firstComponent;
    misc::vxstring secondComponent;
    double threshold = 0;
};

// Keeps a custom information of its own, besides the one that EventPlace has for the events of a
// whole element.
struct OutOfRangeElement
{
    static constexpr const char* Name = "simulator_out_of_range";
    using Event = vxRovanSimulationOutOfRangeEvent;

    OutOfRangeElement() = default;
    explicit OutOfRangeElement(const Event& event)
        : kind(event.GetKind()), axis(event.GetAxis()), customInformation(event.GetCustomInformation())
    {
    }
    template <class Attributes, class Self>
    static void List(Attributes attributes, Self& self)
    {
        // The number of the kind goes through the wrapper, which decides how it looks in the file;
        // the reader copies the wrapper's value back.
        attributes.template AddFormed<AxisFault>("type", self.kind);
        attributes.Add("axis", self.axis);
        attributes.AddUnless(misc::vxstring(), "custom_information", self.customInformation);
    }
    [[nodiscard]] Report::Event MakeEvent(const EventPlace& place) const
    {
        // The event's own text takes precedence, and the one of the place fills in when there is
        // none. Place "A" with own text "B" gives "B", and with no own text "A".
        const misc::vxstring& information = customInformation.empty() ? place.customInformation : customInformation;
        return misc::MakeAutoPointer<Event>(
            place.nciNr, place.blockNr, place.completionFactor, information, kind, axis);
    }

    std::uint32_t kind = 0;
    misc::vxstring axis;
    misc::vxstring customInformation;
};

struct VerifierCollisionElement
{
    static constexpr const char* Name = "verifier_collision";
    using Event = vxRovanSimulationVerifierCollision;

    VerifierCollisionElement() = default;
    explicit VerifierCollisionElement(const Event& event) : message(event.GetMessage()) {}
    template <class Attributes, class Self>
    static void List(Attributes attributes, Self& self)
    {
        attributes.Add("message", self.message);
    }
    // Everything but the message comes from the place, which has to be read before this is called.
    [[nodiscard]] Report::Event MakeEvent(const EventPlace& place) const
    {
        return misc::MakeAutoPointer<Event>(
            place.nciNr, place.blockNr, place.completionFactor, place.customInformation, message);
    }

    misc::vxstring message;
};

/// Gouges and excesses.
template <class Deviation>
struct DeviationElement
{
    // Any type other than the gouge gets the name of the excess, so a third kind of deviation
    // would need a case of its own here.
    static constexpr const char* Name =
        std::is_same_v<Deviation, vxRovanSimulationVerifierGouge> ? "verifier_gouge" : "verifier_excess";
    using Event = Deviation;

    DeviationElement() = default;
    explicit DeviationElement(const Event& event)
        : size(event.GetSize()), x(event.GetX()), y(event.GetY()), z(event.GetZ()), toolNumber(event.GetToolNumber())
    {
    }
    // All five values are written in any case, zeros included, because a coordinate of 0 is as
    // meaningful as another.
    template <class Attributes, class Self>
    static void List(Attributes attributes, Self& self)
    {
        attributes.Add("size", self.size);
        attributes.Add("posX", self.x);
        attributes.Add("posY", self.y);
        attributes.Add("posZ", self.z);
        attributes.Add("toolNumber", self.toolNumber);
    }
    [[nodiscard]] Report::Event MakeEvent(const EventPlace& place) const
    {
        // Takes no completion factor, unlike the events of the other elements, so the one in the
        // place has no effect on gouges and excesses.
        return misc::MakeAutoPointer<Event>(
            place.nciNr, place.blockNr, place.customInformation, size, x, y, z, toolNumber);
    }

    float size = 0;
    float x = 0;
    float y = 0;
    float z = 0;
    std::int32_t toolNumber = 0;
};

struct WarningElement
{
    static constexpr const char* Name = "simulator_warning";
    using Event = vxRovanSimulationWarningEvent;

    WarningElement() = default;
    // Just the text of the warning is kept; the other member of the message set in MakeEvent
    // doesn't get into the element.
    explicit WarningElement(const Event& event) : message(event.GetWarning().message) {}
    template <class Attributes, class Self>
    static void List(Attributes attributes, Self& self)
    {
        attributes.Add("message", self.message);
    }
    [[nodiscard]] Report::Event MakeEvent(const EventPlace& place) const
    {
        // The 0 stands in the member that the element doesn't store, so after reading it is 0
        // whatever it was before. The operation number comes from the place, not from an attribute
        // of the warning.
        return misc::MakeAutoPointer<Event>(place.nciNr,
                                            place.blockNr,
                                            place.completionFactor,
                                            place.customInformation,
                                            place.operationNumber,
                                            misc::vxWarningMessage{0, message});
    }

    misc::vxstring message;
};

} // namespace rovan::report
