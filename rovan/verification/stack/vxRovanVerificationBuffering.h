/*
 * Stands before a verifier and stores cuts instead of making them. Setters update one running
 * state, and each cut takes a copy of it into the queue, so later changes don't touch cuts that
 * already wait. ExecuteCuts replays the queue into the verifier and then has that execute. While
 * the queue is empty, settings also reach the verifier at once.
 */
#pragma once

#include <rovan/verification/stack/vxBufferedCmdQueue.h>

#include <engines/verifier/vxKervaDecorator.h>

/// Holds cuts back until they are executed, each with the settings that were made before it.
///
/// All else goes straight on, and sees the stock without them.
class vxRovanVerificationBuffering final : public vxKervaDecorator
{
public:
    using vxKervaDecorator::vxKervaDecorator;

    void SetCurrentTool(std::uint64_t index) override;
    void SetCutTag(double tag) override;
    void SetOperation(std::uint32_t operation) override;
    void SetFeed(float feed) override { Set(vxSetFeedCmd{feed}); }
    void SetSpindleSpeed(float speed) override { Set(vxSetSpindleSpeedCmd{speed}); }
    void SetTurningRotaryAxis(std::uint32_t axis) override { Set(vxSetTurningRotaryAxisCmd{axis}); }
    void SetTurningSpindleMode(std::uint32_t mode) override { Set(vxSetTurningSpindleModeCmd{mode}); }
    [[nodiscard]] std::uint32_t GetTurningSpindleMode() const override;
    void SetRapidMode(bool isRapid) override { Set(vxSetRapidModeCmd{isRapid}); }
    void SetCutParts(const Parts& parts) override { Set(vxSetCutPartsCmd{parts}); }
    [[nodiscard]] Parts GetToolPartFlagsA() const override;
    void SetMoveComment(const misc::vxstring& comment) override { Set(vxSetMoveCommentCmd{comment}); }

    // The inner braces fill the tuple by position: from and to have the same type, so swapping
    // them would compile and reverse the cut.
    void Cut(const vxRigidFrame& from, const vxRigidFrame& to) override { Hold(vxBufferedCutCmd{{from, to}}); }
    void TurningCut(const vxRigidFrame& from, const vxRigidFrame& to) override
    {
        Hold(vxBufferedTurningCutCmd{{from, to}});
    }
    void ThreadCut(const vxRigidFrame& from, const vxRigidFrame& to, float value2, float value3, bool value4) override
    {
        Hold(vxBufferedThreadCutCmd{{from, to, value2, value3, value4}});
    }
    void CircularCut(const vxRigidFrame& from, const vxRigidFrame& to, const Point& centre, const Point& axis) override
    {
        Hold(vxBufferedCircularCutCmd{{from, to, centre, axis}});
    }
    void CircularSweepCut(const vxRigidFrame& pose, float value1, const Point& value2, const Point& value3,
                          float value4, float value5) override
    {
        Hold(vxBufferedCircularSweepCutCmd{{pose, value1, value2, value3, value4, value5}});
    }

    /// @throws what the verifier refuses of the cuts that were held back, too
    std::vector<CutRecord> ExecuteCuts() override;
    bool EndPieces(bool areKept) override;

    // These drop what is held back.

    void StopCutting() override;
    void ResetCutState(std::int32_t value) override;
    void SetStockModel(const Mesh& mesh, float tolerance, const Point& minimum, const Point& maximum) override;
    void LoadWorkpieceFile(const misc::vxstring& path) override;

private:
    template <class Setting>
    void Set(const Setting& setting)
    {
        // With cuts waiting, passing the setting on now would apply it to them too. After
        // SetFeed(100), a cut, SetFeed(200) and another cut with the same tool, the 200 reaches
        // the verifier only in the replay, between the two cuts.
        if (m_queue.IsEmpty())
            setting.Execute(GetVerifier());
        // Finds the slot by type, so each setting must occur exactly once in vxBufferedSettings,
        // or this doesn't compile.
        std::get<std::optional<Setting>>(m_state.settings) = setting;
    }
    // Setters must be called before the cut they are meant for, as the state is copied here.
    void Hold(const vxBufferedCmd& command) { m_queue.AppendCut(m_state, command); }

    vxBufferedCmdQueue m_queue;
    // Outlives the queue's contents: a setting that was noted while cuts waited still goes with
    // the next cut after they are replayed or dropped.
    vxBufferedMachiningState m_state;
};
