#include <rovan/host/vxRovanFacade.h>

#include <rovan/errors/machdeflocale.h>
#include <rovan/errors/vxRovanInitializationException.h>
#include <rovan/host/HostedSimulation.h>
#include <rovan/messages/applicationlog.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/presentation/TemporaryFolder.h>
#include <rovan/verification/StockCutting.h>

#include <misc/core/statederrors.h>
#include <misc/messages/codes.h>

#include <platform/lasting.h>

/// The one facade lives on after Destroy, so that a host that still calls it then gets an error.
struct FacadeSlot
{
    vxRovanFacade facade;
};

namespace
{

/// Writes to the log that there is. It lives on, for a handler may destroy the simulation in the middle of a line.
class LastingLog final : public misc::vxTxtOutputStream
{
public:
    void Write(const misc::vxWarningMessage& warning) override { Write(warning.message); }
    void Write(const misc::vxstring& text) override
    {
        if (const auto logger = rovan::GetApplicationLogger())
            *logger << text;
    }

    misc::vxLogger logger{misc::Borrow<misc::vxTxtOutputStream>(this)};
};

/// Texts and errors are in the language of the host while it lives, or from then on if all goes well.
class HostLanguage
{
public:
    explicit HostLanguage(const vxRovanStartUpParams& params)
    {
        const auto locale = params.GetLocalizationHandler();
        rovan::vxRovanResource::SetInstance(locale);
        rovan::SetMachDefLocale(locale);
    }
    HostLanguage(const HostLanguage&) = delete;
    HostLanguage& operator=(const HostLanguage&) = delete;
    ~HostLanguage()
    {
        if (std::uncaught_exceptions() == m_exceptions)
            return;
        rovan::Messages::SetInstance(m_before);
        rovan::SetMachDefLocale(m_machineBefore);
    }

private:
    misc::vxAutoPointer<interact::vxLocaleIntf> m_before = rovan::Messages::GetInstance();
    misc::vxAutoPointer<interact::vxLocaleIntf> m_machineBefore = rovan::GetMachDefLocale();
    int m_exceptions = std::uncaught_exceptions();
};

} // namespace

vxRovanFacade* vxRovanFacade::Create(Window window, const vxRovanStartUpParams& params, Window /*verifierWindow*/)
{
    return Start(params, window, false);
}

vxRovanFacade* vxRovanFacade::Create(const vxRovanStartUpParams& params, RenderingContext context, Window /*window*/)
{
    return Start(params, 0, context != nullptr);
}

vxRovanFacade* vxRovanFacade::Start(const vxRovanStartUpParams& params, Window window, bool drawsInHostContext)
{
    vxRovanFacade& facade = platform::GetLasting<FacadeSlot>().facade;
    if (facade.m_simulation != nullptr)
        facade.m_simulation->Require(statemachines::StateOperation::Create); // which is refused
    TemporaryFolder::DeleteAbandoned();
    const HostLanguage language(params);
    try
    {
        facade.m_simulation = misc::WithStatedErrors(
            [&] { return std::make_shared<HostedSimulation>(params, window, drawsInHostContext); });
    }
    catch (const std::bad_alloc&)
    {
        throw exceptions::vxRovanInitializationException(exceptions::vxRovanInitializationException::AllocationFailed);
    }
    facade.m_toolpathManager = facade.m_simulation->toolpaths;
    facade.m_caption = {};
    return &facade;
}

void vxRovanFacade::Destroy()
{
    vxRovanFacade& facade = platform::GetLasting<FacadeSlot>().facade;
    const auto simulation = facade.m_simulation;
    if (simulation == nullptr)
        return;
    simulation->End();
    if (facade.m_simulation != simulation)
        return;
    facade.m_simulation = nullptr;
    facade.m_toolpathManager = nullptr;
}

std::shared_ptr<HostedSimulation> vxRovanFacade::GetSimulation() const
{
    if (m_simulation == nullptr)
        throw exceptions::vxRovanException(codes::CoreNotInitialized, u"Rovan core is not initialized!");
    return m_simulation;
}

/// The caller may go on to write after a handler has destroyed the simulation.
misc::vxLogger& vxRovanFacade::Log()
{
    static thread_local misc::vxAutoPointer<misc::vxLogger> kept;
    kept = GetLogger();
    if (!kept)
        throw misc::vxException(0, u"Logger is null in vxRovanFacade");
    return *kept;
}

misc::vxAutoPointer<misc::vxLogger> vxRovanFacade::GetLogger()
{
    return rovan::GetApplicationLogger();
}

vxIRovanViewService& vxRovanFacade::GetViewService()
{
    static_cast<void>(GetSimulation());
    return m_viewService;
}

vxRovanMDef* vxRovanFacade::GetMDef()
{
    return m_simulation != nullptr ? &m_simulation->machineTree : nullptr;
}

misc::vxAutoPointer<interact::vxLocaleIntf> vxRovanFacade::GetLocalizationHandler() const
{
    return rovan::Messages::GetInstance();
}
