/*
 * Turns calls of a verifier into values that can be stored, compared and made later. The member
 * function is part of the type and the arguments lie in a tuple, so cuts with the same arguments,
 * such as Cut and TurningCut with two frames each, stay different types. The variant holds one cut
 * of either kind, while the tuple of optionals has one slot for each setting, found by its type.
 * The machining state joins both worlds: it is copied along with a cut when that is put into the
 * queue.
 */
#pragma once

#include <engines/verifier/vxRovanVerifier.h>

#include <optional>
#include <tuple>
#include <variant>

/// A call of a verifier that waits.
template <auto Call, class... Arguments>
struct vxBufferedCall
{
    // Held by value, so a call can outlive the objects it was made from, as long as the aliases
    // below name no reference types.
    std::tuple<Arguments...> arguments;

    void Execute(vxRovanVerifier& verifier) const
    {
        // Spreads the tuple over the parameters in order; whatever the call returns is dropped.
        std::apply([&](const Arguments&... values) { (verifier.*Call)(values...); }, arguments);
    }
    // Compares the arguments exactly, floats too: a feed of 100 and one of 100.0005 differ here,
    // although the queue's replay, with its tolerance of 0.001, tells the verifier only once.
    bool operator==(const vxBufferedCall&) const = default;
};

using vxBufferedCircularCutCmd = vxBufferedCall<&vxRovanVerifier::CircularCut, vxRigidFrame, vxRigidFrame,
                                                vxRovanVerifier::Point, vxRovanVerifier::Point>;
using vxBufferedCircularSweepCutCmd = vxBufferedCall<&vxRovanVerifier::CircularSweepCut, vxRigidFrame, float,
                                                     vxRovanVerifier::Point, vxRovanVerifier::Point, float, float>;
using vxBufferedCutCmd = vxBufferedCall<&vxRovanVerifier::Cut, vxRigidFrame, vxRigidFrame>;
using vxBufferedThreadCutCmd =
    vxBufferedCall<&vxRovanVerifier::ThreadCut, vxRigidFrame, vxRigidFrame, float, float, bool>;
using vxBufferedTurningCutCmd = vxBufferedCall<&vxRovanVerifier::TurningCut, vxRigidFrame, vxRigidFrame>;

using vxBufferedCmd = std::variant<vxBufferedCircularCutCmd, vxBufferedCircularSweepCutCmd, vxBufferedCutCmd,
                                   vxBufferedThreadCutCmd, vxBufferedTurningCutCmd>;

using vxSetOperationCmd = vxBufferedCall<&vxRovanVerifier::SetOperation, std::uint32_t>;
using vxSetTurningRotaryAxisCmd = vxBufferedCall<&vxRovanVerifier::SetTurningRotaryAxis, std::uint32_t>;
using vxSetTurningSpindleModeCmd = vxBufferedCall<&vxRovanVerifier::SetTurningSpindleMode, std::uint32_t>;
using vxSetFeedCmd = vxBufferedCall<&vxRovanVerifier::SetFeed, float>;
using vxSetSpindleSpeedCmd = vxBufferedCall<&vxRovanVerifier::SetSpindleSpeed, float>;
using vxSetRapidModeCmd = vxBufferedCall<&vxRovanVerifier::SetRapidMode, bool>;
using vxSetCutPartsCmd = vxBufferedCall<&vxRovanVerifier::SetCutParts, vxRovanVerifier::Parts>;
using vxSetMoveCommentCmd = vxBufferedCall<&vxRovanVerifier::SetMoveComment, misc::vxstring>;

/// Settings that nobody has made are missing.
using vxBufferedSettings = std::tuple<std::optional<vxSetOperationCmd>, std::optional<vxSetTurningRotaryAxisCmd>,
                                      std::optional<vxSetTurningSpindleModeCmd>, std::optional<vxSetFeedCmd>,
                                      std::optional<vxSetSpindleSpeedCmd>, std::optional<vxSetRapidModeCmd>,
                                      std::optional<vxSetCutPartsCmd>, std::optional<vxSetMoveCommentCmd>>;

/// What holds for the cuts that follow.
struct vxBufferedMachiningState
{
    // Tool and tag stand apart from the settings because the queue stores them with each cut, but
    // shares one entry of settings among successive cuts that agree in them.
    std::uint64_t tool = 0;
    double tag = 0;
    vxBufferedSettings settings;
};
