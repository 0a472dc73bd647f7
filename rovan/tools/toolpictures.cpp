/*
 * Draws the workpiece into a picture of its own and saves it as a JPEG file. TakePicture copies
 * the user's look, adds the objects, opens the stocks for the views that ask for it, renders and
 * saves. The stocks are shared with the simulation, so OpenedStocks remembers their section planes
 * and puts them back when its scope ends. Much here rests on the order of destruction, so
 * declarations should not be moved lightly.
 */
#include <rovan/tools/toolpictures.h>

#include <rovan/machine/model/mkdWorkPiece.h>
#include <rovan/messages/LogErrors.h>
#include <rovan/messages/vxIProgressDialogHandler.h>
#include <rovan/settings/vxRovanStartUpParams.h>
#include <rovan/shell/vxRovanShell.h>
#include <rovan/verification/StockCutting.h>
#include <rovan/verification/vxIRovanVerification.h>
#include <rovan/view/vxRovanOwnContextGraphRepresentation.h>

#include <mmedia/arena/pictures.h>

#include <misc/files/filesystem.h>

namespace externalTools
{
namespace
{

using Picture = vxRovanOwnContextGraphRepresentation;
using Matrix = rovan::mkdKinematicObject::Matrix;

/// Opens the stocks as long as it lives.
class OpenedStocks
{
public:
    /// @param scene where the machine stands in it
    OpenedStocks(vxRovanShell& shell, std::span<const Direction> sides, const Matrix& scene)
    {
        auto* const stocks = dynamic_cast<rovan::vxIRovanVerification*>(shell.GetVerification());
        // For a view without open sides the section planes are not touched at all.
        if (stocks == nullptr || sides.empty())
            return;
        const auto count = static_cast<rovan::vxIRovanVerification::Index>(stocks->GetVerificationCount());
        for (rovan::vxIRovanVerification::Index index = 0; index < count; ++index)
            if (vxRovanVerifier* const verifier = stocks->GetVerifier(index))
            {
                const Matrix& place =
                    shell.GetKinematicsProcessor().GetObjectTransform(stocks->GetVerificationName(index));
                // The place in the machine is combined with that of the machine in the scene,
                // because the open sides are given in scene directions.
                Open(*verifier, sides, Matrix::MultiplyAffine(scene, place));
            }
    }
    // A copy would put the planes back a second time, perhaps over later changes.
    OpenedStocks(const OpenedStocks&) = delete;
    OpenedStocks& operator=(const OpenedStocks&) = delete;
    ~OpenedStocks()
    {
        for (const Before& each : m_before)
            each.verifier.SetSectionPlane(each.index, each.plane);
    }

private:
    // Holds a reference, so the verifiers have to outlive the OpenedStocks object.
    struct Before
    {
        vxRovanVerifier& verifier;
        std::uint32_t index;
        vxRovanVerifier::SectionPlane plane;
    };

    /// @param place of the stock in the scene
    void Open(vxRovanVerifier& verifier, std::span<const Direction> sides, const Matrix& place)
    {
        // Section planes are set in the stock's own directions. The transpose of a rotation is its
        // inverse: for a stock turned by 90 degrees about z, the scene's (0, -1, 0) becomes (-1,
        // 0, 0).
        Matrix back = place.GetRotation();
        back.Transpose();
        // Planes beyond the given sides are switched off, so that cuts of the user don't show.
        // With one side, plane 0 is on and the rest are off. Sides beyond SectionPlaneCount are
        // ignored.
        for (std::uint32_t index = 0; index < vxRovanVerifier::SectionPlaneCount; ++index)
        {
            // Saved before it is overwritten below, as this is the only record of the user's
            // plane.
            m_before.push_back({verifier, index, verifier.GetSectionPlane(index)});
            vxRovanVerifier::SectionPlane plane;
            plane.isOn = index < sides.size();
            if (plane.isOn)
            {
                plane.direction = sides[index];
                plane.direction.Transform(back, true);
            }
            verifier.SetSectionPlane(index, plane);
        }
    }

    std::vector<Before> m_before;
};

/// Tells the user what takes so long.
class PictureProgress
{
public:
    // Null is allowed and makes the whole object do nothing.
    explicit PictureProgress(vxIProgressDialogHandler* dialog) : m_dialog(dialog)
    {
        constexpr std::uint32_t AllStyles = 15;
        if (m_dialog == nullptr)
            return;
        m_dialog->Reset();
        m_dialog->SetStyles(AllStyles);
        m_dialog->SetInfo(u"Creating preview");
        m_dialog->Show();
    }
    PictureProgress(const PictureProgress&) = delete;
    PictureProgress& operator=(const PictureProgress&) = delete;
    ~PictureProgress()
    {
        // An exception that leaves a destructor ends the program, so a failure to close goes to
        // the log.
        if (m_dialog != nullptr)
            rovan::LogErrors([this] { m_dialog->Close(); });
    }

private:
    vxIProgressDialogHandler* m_dialog;
};

using Object = rovan::vxRovanMachDef::Object;

/// A workpiece that turns shows the body that it sweeps. This one shows the part.
Object GetStanding(const vxRovanShell& shell, const Object& object)
{
    const auto* const part = dynamic_cast<const rovan::mkdWorkPiece*>(object.Get());
    // Objects other than workpieces, and parts that already show their standing mesh, are used as
    // they are, without a copy.
    if (part == nullptr || shell.GetStandingMesh(*part) == part->GetMesh())
        return object;
    // The mesh is changed on a clone, so the part in the machine keeps its own.
    const auto standing = misc::DynamicPointerCast<rovan::mkdWorkPiece>(part->Clone(false));
    standing->SetMesh(shell.GetStandingMesh(*part));
    return standing;
}

/// What is made, and what it is cut from while somebody cuts it. Nothing else of the machine but the tail stock, if the
/// user sees that.
/// @returns all that the picture shows, and needs as long as it is there
std::vector<Object> AddObjects(Picture& picture, vxRovanShell& shell)
{
    std::vector<Object> shown;
    const auto add = [&](rovan::mkdObjectTypes types, ObjectGroupVisualState state)
    {
        shell.GetKinematicsProcessor().EnumerateObjects(
            [&](const misc::vxstring& /*name*/, const rovan::vxMapValue& entry)
            {
                // Stored before its graphics are made, since a clone from GetStanding has no other
                // owner here. The reference is used only until the next element is added, which
                // may move the elements.
                const Object& object = shown.emplace_back(GetStanding(shell, entry.position->GetValue()));
                picture.CreateObjectGraphics(*object);
                picture.SetVisualState(*object, state, 0);
            },
            types);
    };
    add(rovan::mkdObjectType::WorkPiece, ObjectGroupVisualState::Visible);
    // Takes the state that the user's view has for the group, unlike workpieces and stocks, which
    // are made visible in any case.
    add(rovan::mkdObjectType::TailStock, shell.GetView().GetObjectGroupVisualState(ObjectGroupType::TailStock));
    if (shell.IsVerifierEnabled())
        add(rovan::mkdObjectType::StockGeometry, ObjectGroupVisualState::Visible);
    return shown;
}

void LookFrom(Picture& picture, const ToolPicture& kind)
{
    // The direction is set first, because what fits into the picture depends on it.
    picture.GetFocusedArena().LookAlongDirection(kind.eye, kind.up, false);
    picture.FitAll();
}

} // namespace

misc::vxstring TakePicture(const ToolPicture& kind, const DescribedSimulation& simulation)
{
    vxRovanShell& shell = simulation.shell;
    // Declared first, so the dialog closes last, also when an exception ends the work.
    const PictureProgress progress(simulation.progress);
    vxRovanStartUpParams params(simulation.params);
    // Switched off in a copy, which leaves the parameters of the simulation as they are.
    params.SetMultiviewEnabled(false);
    // Declared before the picture, so that it is destroyed after it: the picture needs these
    // objects as long as it exists.
    std::vector<Object> shown;
    Picture picture(0, params, shell.GetNotificationDispatcher());
    // Null if the view has no representation of this kind. Then no edges are taken over, and there
    // is no picture of the user's to turn afterwards.
    auto* const usersPicture = dynamic_cast<Picture*>(shell.GetView().GetGraphRepresentation());
    if (usersPicture != nullptr)
        picture.SetEdges(usersPicture->GetEdges());
    const auto machine = shell.GetMachineDefinitionHolder().GetMachineDefinition();
    const Matrix scene = machine ? machine->GetViewTransform() : Matrix();
    picture.SetSceneTransform(scene);
    shown = AddObjects(picture, shell);
    misc::vxstring file;
    {
        // The stocks stay open only within this block. They are closed again before the user's
        // picture is turned, and also if rendering or saving throws.
        const OpenedStocks stocks(shell, kind.openSides, scene);
        LookFrom(picture, kind);
        picture.Render();
        // Created after rendering, so a failure to render leaves no empty file behind.
        file = misc::CreateSecretTempFile();
        mmedia::SaveFramebufferImage(picture.GetFocusedArena(), file, picture.GetSceneSize(), u"image/jpeg");
    }
    // The user's picture ends in the iso view whatever kind was taken, so after TopView too.
    if (usersPicture != nullptr)
        LookFrom(*usersPicture, IsoView);
    return file;
}

} // namespace externalTools
