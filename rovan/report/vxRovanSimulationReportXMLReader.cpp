/*
 * Turns an XML document into a report. ReportReader walks the elements and hands those it knows to
 * functions that copy their attributes into the report or into a tool, operation, stock or event;
 * elements with other names are passed over. Events lie in nested elements, and each takes its
 * place from the one directly around it. Stocks and their boxes can stand apart, so they are only
 * joined in Finish, which has to run after Read and while the document still exists.
 */
#include <rovan/report/vxRovanSimulationReportXMLReader.h>

#include <rovan/report/reportelements.h>

#include <misc/files/filesystem.h>
#include <misc/xml/xmlfile.h>

#include <string_view>

namespace rovan
{

using namespace report;

namespace
{

// Goes through the direct children only, and of these just the elements, not text or comments. The
// name points into the document and must not outlive it.
template <class Function>
void ForEachElement(const TiXmlNode& parent, const Function& function)
{
    for (const auto* element = parent.FirstChildElement(); element != nullptr; element = element->NextSiblingElement())
        function(std::string_view(element->Value()), *element);
}

// Gives 0 if Add sets nothing.
unsigned int ReadNumber(const TiXmlElement& element, const char* name)
{
    unsigned int number = 0;
    AttributeReader(element).Add(name, number);
    return number;
}

std::map<unsigned int, Report::toolInfo> ReadTools(const TiXmlElement& tools)
{
    std::map<unsigned int, Report::toolInfo> result;
    ForEachElement(tools,
                   [&](std::string_view name, const TiXmlElement& element)
                   {
                       if (name != "tool")
                           return;
                       Report::toolInfo tool;
                       ListTool(AttributeReader(element), tool);
                       // Of two tools with the same id the later one stays.
                       result.insert_or_assign(ReadNumber(element, "id"), tool);
                   });
    return result;
}

/// All moves are numbered through from 1, so that the counts tell which ones an operation has.
void NumberMoves(std::map<unsigned int, Report::operationInfo>& operations)
{
    // Works in the order of the operation numbers. Two operations with 10 and 5 moves and no range
    // of their own get 1 to 10 and 11 to 15; if one brings the range 20 to 30, the next without a
    // range starts at 31.
    unsigned int last = 0;
    for (auto& [number, operation] : operations)
    {
        // An operation without moves or range keeps its zeros and leaves last where it was.
        if (operation.firstNci == 0 && operation.lastNci == 0 && operation.no_nci != 0)
        {
            operation.firstNci = last + 1;
            operation.lastNci = last + operation.no_nci;
        }
        if (operation.lastNci != 0)
            last = operation.lastNci;
    }
}

std::map<unsigned int, Report::operationInfo> ReadOperations(const TiXmlElement& operations)
{
    std::map<unsigned int, Report::operationInfo> result;
    ForEachElement(operations,
                   [&](std::string_view name, const TiXmlElement& element)
                   {
                       // The writer puts an empty operation element into the file when the report
                       // has no operations; it must not become an operation here.
                       if (name != "operation" || element.NoChildren())
                           return;
                       Report::operationInfo operation;
                       ListOperation(AttributeReader(element), operation);
                       if (const auto* const times = element.FirstChildElement("timeInfo"))
                           ListOperationTimes(AttributeReader(*times), operation);
                       if (const auto* const lengths = element.FirstChildElement("lengthInfo"))
                           ListOperationLengths(AttributeReader(*lengths), operation);
                       result.insert_or_assign(ReadNumber(element, "id"), operation);
                   });
    // Has to wait until all are read: the file may list them in another order, and a range depends
    // on those before it.
    NumberMoves(result);
    return result;
}

// Looks at this element alone: nothing is taken over from the elements around it. For other names,
// such as events, the place keeps its defaults.
EventPlace ReadPlace(const TiXmlElement& element)
{
    EventPlace place;
    const std::string_view name = element.Value();
    if (name == "operation")
        place.operationNumber = ReadNumber(element, "id");
    if (name == "nci" || name == "block")
        ListEventPlace(AttributeReader(element), place);
    if (name == "block")
        place.blockNr = ReadNumber(element, "move_index");
    return place;
}

// Tells whether the name was that of Element, so that calls can be chained until one fits. The
// report drops the event if it already has an equal one at that place.
template <class Element>
bool ReadEvent(std::string_view name, const TiXmlElement& element, const EventPlace& place, Report& report)
{
    if (name != Element::Name)
        return false;
    Element event;
    Element::List(AttributeReader(element), event);
    report.AddEvent(event.MakeEvent(place));
    return true;
}

// Calls itself for the nested elements, so they may lie at any depth, and an event directly below
// a block gets the place of that block.
void ReadEvents(const TiXmlElement& parent, Report& report)
{
    EventPlace place = ReadPlace(parent);
    ForEachElement(parent,
                   [&](std::string_view name, const TiXmlElement& element)
                   {
                       if (name == "operation" || name == "nci" || name == "block")
                       {
                           ReadEvents(element, report);
                           return;
                       }
                       if (name == WarningElement::Name && place.blockNr == 0)
                           place.completionFactor = 0; // it belongs to no move
                       // The first type whose name fits ends the chain; an element that fits none
                       // adds nothing.
                       ReadEvent<CollisionElement>(name, element, place, report) ||
                           ReadEvent<ProximityElement>(name, element, place, report) ||
                           ReadEvent<OutOfRangeElement>(name, element, place, report) ||
                           ReadEvent<VerifierCollisionElement>(name, element, place, report) ||
                           ReadEvent<DeviationElement<vxRovanSimulationVerifierGouge>>(name, element, place, report) ||
                           ReadEvent<DeviationElement<vxRovanSimulationVerifierExcess>>(name, element, place, report) ||
                           ReadEvent<WarningElement>(name, element, place, report);
                   });
}

/// Fills a report from the elements of a file, in whatever order they come.
class ReportReader
{
public:
    explicit ReportReader(Report& report) : m_report(report) {}

    // Called with the document first and then again for simulation_report, whose children are the
    // sections. As tools are taken both here and in simulation_data, the list read last replaces
    // an earlier one.
    void Read(const TiXmlNode& parent)
    {
        ForEachElement(parent,
                       [this](std::string_view name, const TiXmlElement& element)
                       {
                           if (name == "simulation_report")
                               Read(element);
                           else if (name == "generic_data")
                               ListGenericData(AttributeReader(element), m_report);
                           else if (name == "simulation_data")
                               ReadSimulationData(element);
                           else if (name == "tools")
                               m_report.SetTools(ReadTools(element));
                           else if (name == "kerva_data")
                               ReadStock(element);
                           else if (name == "events")
                               ReadEvents(element, m_report);
                           else if (name == "warnings")
                               ReadWarnings(element);
                       });
    }

    // Joins by position: the first box belongs to the first stock, the second to the second, which
    // is the order in which the writer puts both. A box inside the stock's own element goes before
    // one listed elsewhere, and boxes beyond the number of stocks are left out.
    void Finish()
    {
        for (std::size_t index = 0; index < m_stocks.size() && index < m_boxes.size(); ++index)
            if (!m_hasBox[index])
                ListStockBox(AttributeReader(*m_boxes[index]), *m_stocks[index]);
        m_report.SetVerifierParams(m_stocks);
    }

private:
    void ReadSimulationData(const TiXmlElement& data)
    {
        ListMetrics(AttributeReader(data), m_report);
        ListMoveCounts(AttributeReader(data), m_report);
        ForEachElement(data,
                       [this](std::string_view name, const TiXmlElement& element)
                       {
                           const AttributeReader attributes(element);
                           if (name == "timeInfo")
                               ListOverallTimes(attributes, m_report);
                           else if (name == "lengthInfo")
                               ListOverallLengths(attributes, m_report);
                           else if (name == "operations")
                               m_report.SetOperations(ReadOperations(element));
                           else if (name == "tools")
                               m_report.SetTools(ReadTools(element));
                           else if (name == "collision_checking")
                               ReadCollisionChecking(element);
                           else if (name == "stock_bounding_box")
                               m_boxes.push_back(&element);
                           else
                               ReadTiming(name, attributes);
                       });
    }

    /// How they would have been made means nothing when there were none.
    void ReadCollisionChecking(const TiXmlElement& checks)
    {
        // Stays false if Add sets nothing. Then the report keeps what it had, for a new one a
        // tolerance of 0.72 and both checks off.
        bool isEnabled = false;
        AttributeReader(checks).Add("enabled", isEnabled);
        if (isEnabled)
            ListCollisionChecking(AttributeReader(checks), m_report);
    }

    // ListTimings hands over timings by name, each with a function that lists its values; only a
    // function whose name is that of this element runs. A name that isn't among them changes
    // nothing.
    void ReadTiming(std::string_view name, const AttributeReader& attributes)
    {
        ListTimings<AttributeReader>(m_report,
                                     [&](std::string_view timing, const auto& list)
                                     {
                                         if (timing == name)
                                             list(attributes);
                                     });
    }

    void ReadStock(const TiXmlElement& element)
    {
        const auto stock = misc::MakeAutoPointer<Report::verifierConfigurationParams>();
        ListCutting(AttributeReader(element), *stock);
        const auto* const box = element.FirstChildElement("stock_bounding_box"); // in files of older versions
        if (box != nullptr)
            ListStockBox(AttributeReader(*box), *stock);
        m_stocks.push_back(stock);
        // Grows together with m_stocks, as Finish uses one index for both.
        m_hasBox.push_back(box != nullptr);
    }

    void ReadWarnings(const TiXmlElement& warnings)
    {
        ForEachElement(warnings,
                       [this](std::string_view name, const TiXmlElement& element)
                       {
                           misc::vxWarningMessage warning;
                           AttributeReader(element).Add("message", warning.message);
                           if (name == "warning")
                               m_report.AddWarning(warning);
                       });
    }

    Report& m_report;
    std::vector<misc::vxAutoPointer<Report::verifierConfigurationParams>> m_stocks;
    std::vector<bool> m_hasBox;               ///< of the stocks
    std::vector<const TiXmlElement*> m_boxes; ///< of the stocks that have none of their own
};

// Keeps a missing file apart from one that can't be read, and hands on the cause of the latter.
// Errors of other types than vxException pass through unchanged.
misc::vxAutoPointer<TiXmlDocument> ReadDocument(const misc::vxstring& path)
{
    if (!misc::FileExists(path))
        throw misc::vxException(0, u"Xml file not found.");
    try
    {
        return misc::ReadXmlFile(path);
    }
    catch (const misc::vxException& error)
    {
        throw misc::vxException(0, u"Corrupted Xml file.", &error);
    }
}

} // namespace

vxRovanSimulationReportXMLReader::Report vxRovanSimulationReportXMLReader::BuildSimulationReport() const
{
    const auto document = ReadDocument(m_fileName.GetFullPath());
    auto report = misc::MakeAutoPointer<vxRovanSimulationReport>();
    ReportReader reader(*report);
    reader.Read(*document);
    // Without this the report would have no stocks, as Read only gathers them.
    reader.Finish();
    return report;
}

} // namespace rovan
