/*
 * Describes the present job as a setup, either as an object for the host or as a file. Both ways
 * restart the simulation before the shell is described, so the description is made from the
 * restarted state. Writing to a file also moves a progress dialog, which may be missing, through
 * its steps.
 */
#include <rovan/host/HostedSimulation.h>
#include <rovan/host/vxRovanFacade.h>
#include <rovan/jobsetup/describesetup.h>
#include <rovan/messages/LogErrors.h>
#include <rovan/messages/vxIProgressDialogHandler.h>
#include <rovan/messages/vxRovanResource.h>

#include <engines/jobsetup/JobSetupFileWriter.h>

#include <misc/files/vxFileName.h>

namespace
{

/// The way to a file in five steps. The dialog is closed on every way out.
class SetupProgress
{
public:
    /// @param dialog may be null
    explicit SetupProgress(vxIProgressDialogHandler* dialog) : m_dialog(dialog)
    {
        constexpr std::uint32_t Caption = 270;
        constexpr std::uint32_t Steps = 5;
        if (m_dialog == nullptr)
            return;
        m_dialog->SetCaption(rovan::Messages::GetMsg(u"vxRovan", Caption));
        m_dialog->SetStepCount(Steps);
        m_dialog->SetPos(0);
    }
    SetupProgress(const SetupProgress&) = delete;
    SetupProgress& operator=(const SetupProgress&) = delete;
    // LogErrors takes what Close throws, because an exception that left a destructor would end the
    // program.
    ~SetupProgress()
    {
        if (m_dialog != nullptr)
            rovan::LogErrors([this] { m_dialog->Close(); });
    }

    // Without a dialog, or with a count of zero or less, nothing happens.
    void Step(int count) const
    {
        for (; m_dialog != nullptr && count > 0; --count)
            m_dialog->StepIt(1);
    }

    void TellOfWriting() const
    {
        constexpr std::uint32_t Writing = 271;
        if (m_dialog != nullptr)
            m_dialog->SetInfo(rovan::Messages::GetMsg(u"vxRovan", Writing));
    }

private:
    vxIProgressDialogHandler* m_dialog;
};

} // namespace

misc::vxAutoPointer<vxJobSetup::JobSetup> vxRovanFacade::GetNewJobSetup()
{
    const auto simulation = GetSimulation();
    RestartSimulation();
    return rovan::DescribeSetup(simulation->shell);
}

void vxRovanFacade::WriteJobSetupToFile(const misc::vxstring& path, const misc::vxstring& second,
                                        vxIProgressDialogHandler* progress)
{
    const auto simulation = GetSimulation();
    RestartSimulation();

    // The steps taken below, 1 + 3 + 1, have to add up to the 5 announced to the dialog.
    const SetupProgress steps(progress);
    steps.Step(1);
    const auto setup = rovan::DescribeSetup(simulation->shell);
    setup->SetNCFile(second);
    steps.Step(3);
    steps.TellOfWriting();
    // A path that comes without an extension gets zip, so "setup" becomes setup.zip, while
    // "setup.xyz" stays as it is.
    misc::vxFileName file(path, false);
    if (file.GetExtension().empty())
        file.SetExtension(u"zip");
    vxJobSetup::JobSetupFileWriter(setup).WriteToFile(file.GetFullPath());
    steps.Step(1);
}
