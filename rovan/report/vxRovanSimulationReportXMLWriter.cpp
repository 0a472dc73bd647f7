/*
 * Builds the XML document of a report in memory and then writes it to a file. Build adds the
 * sections one after the other, and much of what they hold is listed by the List functions that
 * the reader calls too, which keeps both sides in step. The events need the most work: EventTree
 * goes through the moves in rising order, finds the operation of each and puts the events below
 * elements for both. Failures leave Write as one type of exception.
 */
#include <rovan/report/vxRovanSimulationReportXMLWriter.h>

#include <rovan/errors/vxMachineSimulatorException.h>
#include <rovan/messages/vxRovanUtilsForAutomation.h>
#include <rovan/report/reportelements.h>

#include <misc/files/filesystem.h>
#include <misc/xml/xmlfile.h>

#include <cmath>
#include <map>
#include <queue>

namespace rovan
{

using namespace report;

namespace
{

// The parent owns the new element and deletes it, so the reference holds as long as the parent
// keeps it.
TiXmlElement& AddElement(TiXmlNode& parent, const char* name)
{
    auto* const element = new TiXmlElement(name);
    parent.LinkEndChild(element);
    return *element;
}

AttributeWriter AddAttributes(TiXmlNode& parent, const char* name)
{
    return AttributeWriter(AddElement(parent, name));
}

/// Adds an element for each event that it visits.
class XMLEventSerializer final : public vxRovanSimulationEventVisitor
{
public:
    explicit XMLEventSerializer(TiXmlElement& parent) : m_parent(parent) {}

    void Visit(const vxRovanSimulationWarningEvent& event) const override { Write<WarningElement>(event); }
    void Visit(const vxRovanSimulationVerifierExcess& event) const override
    {
        Write<DeviationElement<vxRovanSimulationVerifierExcess>>(event);
    }
    void Visit(const vxRovanSimulationVerifierGouge& event) const override
    {
        Write<DeviationElement<vxRovanSimulationVerifierGouge>>(event);
    }
    void Visit(const vxRovanSimulationVerifierCollision& event) const override
    {
        Write<VerifierCollisionElement>(event);
    }
    void Visit(const vxRovanSimulationOutOfRangeEvent& event) const override { Write<OutOfRangeElement>(event); }
    void Visit(const vxRovanSimulationProximityEvent& event) const override { Write<ProximityElement>(event); }
    void Visit(const vxRovanSimulationCollisionEvent& event) const override { Write<CollisionElement>(event); }
    using vxRovanSimulationEventVisitor::Visit;

private:
    // The element takes its values from the event and then lists them as attributes; ReadEvent
    // goes the other way through the same List.
    template <class Element>
    void Write(const typename Element::Event& event) const
    {
        const Element element(event);
        Element::List(AddAttributes(m_parent, Element::Name), element);
    }

    TiXmlElement& m_parent;
};

/// Puts the events below their operations and moves. Operations come in the order of the programme; those that only
/// have events without a move stand where the first of these came.
class EventTree
{
public:
    EventTree(const Report& report, TiXmlElement& root) : m_report(report), m_root(root)
    {
        // Goes into a multimap, because operations may start with the same move.
        for (const auto& [number, operation] : report.GetOperations())
            m_coming.emplace(operation.firstNci, number);
    }

    void Write()
    {
        // The rising order matters twice: 0 comes first, so Open already knows the elements made
        // for events without a move, and FindOperation can drop operations that have ended.
        for (const auto& [nciNr, eventNumbers] : m_report.GetBlocksMap())
            if (nciNr == 0)
                WriteWithoutMove(eventNumbers);
            else if (!eventNumbers.empty())
                WriteAtMove(nciNr, eventNumbers);
    }

private:
    using EventNumbers = std::list<unsigned int>;

    [[nodiscard]] const vxRovanSimulationEvent& GetEvent(unsigned int number) const
    {
        const auto found = m_report.GetEvents().find(number);
        return *(found != m_report.GetEvents().end() ? found->second : Report::Event());
    }

    void WriteWithoutMove(const EventNumbers& eventNumbers)
    {
        for (const unsigned int number : eventNumbers)
        {
            const vxRovanSimulationEvent& event = GetEvent(number);
            const unsigned int operation = event.GetOperationNumber();
            // Neighbours of the same operation share an element: 2, 2, 3 gives two. The null check
            // is needed as m_previous starts at 0, and the number of the first event can be 0 too.
            if (m_current == nullptr || operation != m_previous)
            {
                m_current = &AddElement(m_root, "operation");
                m_opened[operation] = m_current;
                Name(operation);
            }
            m_previous = operation;
            event.AcceptVisitor(XMLEventSerializer(*m_current));
        }
        // Makes the first move call Open, as m_operation is never 0.
        m_previous = 0;
    }

    void WriteAtMove(unsigned int nciNr, const EventNumbers& eventNumbers)
    {
        // A move that no operation has stays with the one before. With operation 1 at moves 1 to
        // 10 and operation 2 at 21 to 30, an event at move 5 and one at 15 both go to 1.
        const unsigned int operation = FindOperation(nciNr);
        if (operation != 0)
            m_operation = operation;
        if (m_operation != m_previous)
            Open(m_operation);
        if (operation != 0)
            Name(operation);
        m_previous = m_operation;

        // The list isn't empty, as Write has checked. Block number and custom information of the
        // first event stand for the whole move.
        const vxRovanSimulationEvent& first = GetEvent(eventNumbers.front());
        EventPlace place{nciNr, first.GetBlockNr(), first.GetCustomInformation()};
        TiXmlElement* element = nullptr;
        double fraction = 0;
        for (const unsigned int number : eventNumbers)
        {
            const vxRovanSimulationEvent& event = GetEvent(number);
            // Equal factors are neighbours in the sorted list, so 0.25, 0.25, 1 gives two
            // elements. The null check covers a first event at 0, which is also where fraction
            // starts.
            if (element == nullptr || event.GetCompletionFactor() != fraction)
            {
                constexpr double SameFraction = 1e-12;
                fraction = event.GetCompletionFactor();
                // A tiny difference from 1 is removed: 1 - 1e-13 is written as 1, while 0.999
                // stays.
                place.completionFactor = std::abs(fraction - 1) > SameFraction ? fraction : 1;
                element = &AddElement(*m_current, "nci");
                ListEventPlace(AttributeWriter(*element), std::as_const(place));
            }
            event.AcceptVisitor(XMLEventSerializer(*element));
        }
    }

    /// The last one that has this move, which must not lie before the one that was asked for last.
    /// @returns 0 when none has it
    [[nodiscard]] unsigned int FindOperation(unsigned int nciNr)
    {
        // Operations that begin at or before this move go over to m_begun. With 1 at moves 1 to 10
        // and 2 at 8 to 20, move 9 gives 2, the higher number, and move 25 gives 0.
        while (!m_coming.empty() && m_coming.begin()->first <= nciNr)
        {
            m_begun.push(m_coming.begin()->second);
            m_coming.erase(m_coming.begin());
        }
        // Dropped for good, since later calls ask for later moves. One that has ended below the
        // top may stay, as it is dropped when it gets there.
        while (!m_begun.empty() && m_report.GetOperations().at(m_begun.top()).lastNci < nciNr)
            m_begun.pop();
        return m_begun.empty() ? 0 : m_begun.top();
    }

    // With only operation 3 in m_opened, 3 reuses its element, 2 is put before it and 5 goes to
    // the end. InsertBeforeChild adds a copy of what it is given, hence the pointer comes from its
    // return value.
    void Open(unsigned int operation)
    {
        const auto next = m_opened.lower_bound(operation);
        if (next == m_opened.end())
            m_current = &AddElement(m_root, "operation");
        else if (next->first == operation)
            m_current = next->second;
        else
            m_current = m_root.InsertBeforeChild(next->second, TiXmlElement("operation"))->ToElement();
    }

    // An operation that the report doesn't list gets the tool 0, which means none.
    void Name(unsigned int operation)
    {
        const auto found = m_report.GetOperations().find(operation);
        AttributeWriter attributes(*m_current);
        attributes.Add("id", operation);
        attributes.Add("toolId", found != m_report.GetOperations().end() ? found->second.toolId : 0);
    }

    const Report& m_report;
    TiXmlElement& m_root;
    TiXmlElement* m_current = nullptr;
    std::map<unsigned int, TiXmlElement*> m_opened;     ///< for events without a move
    std::multimap<unsigned int, unsigned int> m_coming; ///< operations by their first moves
    std::priority_queue<unsigned int> m_begun;
    unsigned int m_previous = 0;
    // Takes the moves that come before any operation is found.
    unsigned int m_operation = 1;
};

void WriteTools(const Report& report, TiXmlElement& parent)
{
    TiXmlElement& tools = AddElement(parent, "tools");
    AttributeWriter(tools).Add("count", report.GetTools().size());
    for (const auto& [number, tool] : report.GetTools())
    {
        AttributeWriter attributes = AddAttributes(tools, "tool");
        attributes.Add("id", number);
        ListTool(attributes, tool);
    }
}

void WriteOperations(const Report& report, TiXmlElement& parent)
{
    TiXmlElement& operations = AddElement(parent, "operations");
    AttributeWriter(operations).Add("count", report.GetOperations().size());
    for (const auto& [number, operation] : report.GetOperations())
    {
        TiXmlElement& element = AddElement(operations, "operation");
        AttributeWriter attributes(element);
        attributes.Add("id", number);
        ListOperation(attributes, operation);
        ListOperationTimes(AddAttributes(element, "timeInfo"), operation);
        ListOperationLengths(AddAttributes(element, "lengthInfo"), operation);
    }
    if (report.GetOperations().empty())
        AddElement(operations, "operation"); // other programs expect one
}

void WriteSimulationData(const Report& report, TiXmlElement& data)
{
    const bool isAutomated = vxRovanUtilsForAutomation::IsAutomationEnabled();
    AttributeWriter attributes(data);
    attributes.Add("no_tools", report.GetTools().size());
    ListMoveCounts(attributes, report);
    if (isAutomated)
    {
        const float time = report.GetRunningTime();
        // 300 render calls in 12 seconds give 25; without a running time it is 0 rather than a
        // division by zero.
        attributes.Add("simulation_average_fps",
                       time > 0 ? static_cast<float>(report.GetRenderCallCount()) / time : 0.0F);
    }
    ListMetrics(attributes, report);
    if (isAutomated)
        ListTimings<AttributeWriter>(report,
                                     [&](const char* name, const auto& list) { list(AddAttributes(data, name)); });
    ListCollisionChecking(AddAttributes(data, "collision_checking"), report);
    // Same order as the kerva_data elements in Build, as the reader joins the two by position.
    for (const auto& stock : report.GetVerifierParams())
        ListStockBox(AddAttributes(data, "stock_bounding_box"), std::as_const(*stock));
    WriteTools(report, data);
    WriteOperations(report, data);
    ListOverallTimes(AddAttributes(data, "timeInfo"), report);
    ListOverallLengths(AddAttributes(data, "lengthInfo"), report);
}

constexpr auto Text = u"An error occurred creating the document";

void Build(const Report& report, TiXmlDocument& document)
{
    // An XML declaration may only stand at the very start of a document.
    document.LinkEndChild(new TiXmlDeclaration("1.0", "UTF-8", ""));
    TiXmlElement& root = AddElement(document, "simulation_report");
    root.SetAttribute("version", "1.1");
    ListGenericData(AddAttributes(root, "generic_data"), report);
    WriteSimulationData(report, AddElement(root, "simulation_data"));
    for (const auto& stock : report.GetVerifierParams())
        ListCutting(AddAttributes(root, "kerva_data"), std::as_const(*stock));

    TiXmlElement& events = AddElement(root, "events");
    AttributeWriter(events).Add("overall_count", report.GetEventsCount());
    EventTree(report, events).Write();

    TiXmlElement& warnings = AddElement(root, "warnings");
    AttributeWriter(warnings).Add("count", report.GetWarningsList().size());
    for (const misc::vxWarningMessage& warning : report.GetWarningsList())
        AddAttributes(warnings, "warning").Add("message", warning.message);
}

} // namespace

// A bare file name has no folder and passes; a missing folder is reported, not created.
void vxRovanSimulationReportXMLWriter::RequireFolder(const misc::vxstring& path)
{
    const misc::vxstring folder = misc::vxFileName(path, false).GetFolder();
    if (!folder.empty() && !misc::IsDirectory(folder))
        throw vxMachineSimulatorException(vxMachineSimulatorException::XmlUtilities,
                                          Text + (u": there is no folder " + misc::GetShownPath(folder)));
}

void vxRovanSimulationReportXMLWriter::Write() const
{
    try
    {
        TiXmlDocument document;
        // Built whole before WriteXmlFile is called, so an error in Build leaves a file that is
        // there already as it was.
        Build(m_report, document);
        misc::WriteXmlFile(m_fileName.GetFullPath(), document);
    }
    catch (const misc::vxException& error)
    {
        // The cause goes into the text here, while errors of other types leave only the fixed
        // text.
        throw vxMachineSimulatorException(vxMachineSimulatorException::XmlUtilities,
                                          Text + (u": " + error.GetMessageWithHistory()));
    }
    catch (...)
    {
        throw vxMachineSimulatorException(vxMachineSimulatorException::XmlUtilities, Text);
    }
}

} // namespace rovan
