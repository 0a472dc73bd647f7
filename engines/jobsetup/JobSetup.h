#pragma once

#include <engines/jobsetup/ConnectorTable.h>
#include <engines/jobsetup/ToolAssembly.h>

#include <misc/core/units.h>

namespace vxJobSetup
{

/// What has to be mounted on a machine before a job starts, and where.
///
/// JobSetupFileWriter puts it into a file for the machinist, and JobSetupFileReader takes it out again.
class ROVAN_API JobSetup
{
public:
    using Units = measures::vxUnitsFactory::Units;
    template <class T>
    using List = std::vector<misc::vxAutoPointer<T>>;

    explicit JobSetup(Units units) : m_units(units) {}

    /// The units of all lengths.
    [[nodiscard]] Units GetUnits() const noexcept { return m_units; }

    void AddToolMountStation(const misc::vxAutoPointer<ToolMountStation>& each) { m_toolStations.push_back(each); }
    void AddStockMountStation(const misc::vxAutoPointer<StockMountStation>& each) { m_stockStations.push_back(each); }
    void AddToolAdapter(const misc::vxAutoPointer<ToolAdapter>& each) { m_toolAdapters.push_back(each); }
    void AddStockAdapter(const misc::vxAutoPointer<StockAdapter>& each) { m_stockAdapters.push_back(each); }
    void AddStock(const misc::vxAutoPointer<Stock>& each) { m_stocks.push_back(each); }
    void AddToolAssembly(const misc::vxAutoPointer<ToolAssembly>& each) { m_toolAssemblies.push_back(each); }
    /// Its owner has it, too. Without a name it gets one, such as "JSDockingFramePlug3". Plugs and sockets are counted
    /// by themselves, each from 3 on, and those that have names, too.
    void AddDockingFrame(const misc::vxAutoPointer<DockingFrame>& each);

    // In the order in which they were added

    [[nodiscard]] const List<ToolMountStation>& GetToolMountStations() const noexcept { return m_toolStations; }
    [[nodiscard]] const List<StockMountStation>& GetStockMountStations() const noexcept { return m_stockStations; }
    [[nodiscard]] const List<ToolAdapter>& GetToolAdapters() const noexcept { return m_toolAdapters; }
    [[nodiscard]] const List<StockAdapter>& GetStockAdapters() const noexcept { return m_stockAdapters; }
    [[nodiscard]] const List<Stock>& GetStocks() const noexcept { return m_stocks; }
    [[nodiscard]] const List<ToolAssembly>& GetToolAssemblies() const noexcept { return m_toolAssemblies; }
    [[nodiscard]] const List<DockingFrame>& GetDockingFrames() const noexcept { return m_dockingFrames; }

    /// Never null.
    [[nodiscard]] const misc::vxAutoPointer<ConnectorTable>& GetConnectorTable() const noexcept { return m_connectors; }

    void SetNCFile(const misc::vxstring& name) { m_ncFile = name; }
    [[nodiscard]] const misc::vxstring& GetNCFile() const noexcept { return m_ncFile; }

    misc::vxstring machineDefinitionFile; ///< without its folder

private:
    Units m_units;
    List<ToolMountStation> m_toolStations;
    List<StockMountStation> m_stockStations;
    List<ToolAdapter> m_toolAdapters;
    List<StockAdapter> m_stockAdapters;
    List<Stock> m_stocks;
    List<ToolAssembly> m_toolAssemblies;
    List<DockingFrame> m_dockingFrames;
    misc::vxAutoPointer<ConnectorTable> m_connectors = misc::MakeAutoPointer<ConnectorTable>();
    misc::vxstring m_ncFile;
};

} // namespace vxJobSetup
