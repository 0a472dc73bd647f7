#pragma once

#include <rovan/report/vxRovanSimulationEventVisitor.h>

#include <engines/collision/vxRovObjectInterferenceEvent.h>

#include <misc/core/vxstring.h>
#include <misc/messages/vxWarningMessage.h>

#include <cstdint>

/// Something that a report tells of, with its place in the programme. It never changes, so that reports can share it.
class ROVAN_API vxRovanSimulationEvent
{
public:
    virtual ~vxRovanSimulationEvent() = default;
    virtual void AcceptVisitor(const vxRovanSimulationEventVisitor& visitor) const = 0;

    /// Counts all moves of the programme from 1; 0 for what belongs to no move.
    [[nodiscard]] std::uint32_t GetNciNr() const noexcept { return m_nciNr; }
    /// Counts the moves as users do; 0 for what belongs to no move.
    [[nodiscard]] std::uint32_t GetBlockNr() const noexcept { return m_blockNr; }
    /// The share of the move that was done: 1 at its end.
    [[nodiscard]] double GetCompletionFactor() const noexcept { return m_completionFactor; }
    /// The comment of the move.
    [[nodiscard]] const misc::vxstring& GetCustomInformation() const noexcept { return m_customInformation; }
    /// Counts from 1. Only for what belongs to an operation but to no move, else 0.
    [[nodiscard]] std::uint32_t GetOperationNumber() const noexcept { return m_operationNumber; }

protected:
    vxRovanSimulationEvent(std::uint32_t nciNr, std::uint32_t blockNr, double completionFactor,
                           const misc::vxstring& customInformation, std::uint32_t operationNumber = 0)
        : m_nciNr(nciNr),
          m_blockNr(blockNr),
          m_completionFactor(completionFactor),
          m_customInformation(customInformation),
          m_operationNumber(operationNumber)
    {
    }
    vxRovanSimulationEvent(const vxRovanSimulationEvent&) = default;
    vxRovanSimulationEvent& operator=(const vxRovanSimulationEvent&) = default;

private:
    std::uint32_t m_nciNr;
    std::uint32_t m_blockNr;
    double m_completionFactor;
    misc::vxstring m_customInformation;
    std::uint32_t m_operationNumber;
};

/// Two objects that touch.
class ROVAN_API vxRovanSimulationCollisionEvent final : public vxRovanSimulationEvent
{
public:
    vxRovanSimulationCollisionEvent(std::uint32_t nciNr, std::uint32_t blockNr, const double& completionFactor,
                                    const misc::vxstring& customInformation, const vxRovCollisionEvent& event)
        : vxRovanSimulationEvent(nciNr, blockNr, completionFactor, customInformation), m_event(event)
    {
    }
    void AcceptVisitor(const vxRovanSimulationEventVisitor& visitor) const override { visitor.Visit(*this); }
    [[nodiscard]] const vxRovCollisionEvent& GetEvent() const noexcept { return m_event; }

private:
    vxRovCollisionEvent m_event;
};

/// A near miss.
class ROVAN_API vxRovanSimulationProximityEvent final : public vxRovanSimulationEvent
{
public:
    vxRovanSimulationProximityEvent(std::uint32_t nciNr, std::uint32_t blockNr, const double& completionFactor,
                                    const misc::vxstring& customInformation, const vxRovProximityEvent& event)
        : vxRovanSimulationEvent(nciNr, blockNr, completionFactor, customInformation), m_event(event)
    {
    }
    void AcceptVisitor(const vxRovanSimulationEventVisitor& visitor) const override { visitor.Visit(*this); }
    [[nodiscard]] const vxRovProximityEvent& GetEvent() const noexcept { return m_event; }

private:
    vxRovProximityEvent m_event;
};

/// An axis that was told to go beyond its limits.
class ROVAN_API vxRovanSimulationOutOfRangeEvent final : public vxRovanSimulationEvent
{
public:
    /// @param kind one of vxRovanPluginNotificationHandler::oorType
    vxRovanSimulationOutOfRangeEvent(std::uint32_t nciNr, std::uint32_t blockNr, double completionFactor,
                                     const misc::vxstring& customInformation, std::uint32_t kind,
                                     const misc::vxstring& axis)
        : vxRovanSimulationEvent(nciNr, blockNr, completionFactor, customInformation), m_kind(kind), m_axis(axis)
    {
    }
    void AcceptVisitor(const vxRovanSimulationEventVisitor& visitor) const override { visitor.Visit(*this); }
    [[nodiscard]] std::uint32_t GetKind() const noexcept { return m_kind; }
    [[nodiscard]] const misc::vxstring& GetAxis() const noexcept { return m_axis; }

private:
    std::uint32_t m_kind;
    misc::vxstring m_axis;
};

/// What the cutting of the stock has run into.
class ROVAN_API vxRovanSimulationVerifierCollision final : public vxRovanSimulationEvent
{
public:
    vxRovanSimulationVerifierCollision(std::uint32_t nciNr, std::uint32_t blockNr, double completionFactor,
                                       const misc::vxstring& customInformation, const misc::vxstring& message)
        : vxRovanSimulationEvent(nciNr, blockNr, completionFactor, customInformation), m_message(message)
    {
    }
    void AcceptVisitor(const vxRovanSimulationEventVisitor& visitor) const override { visitor.Visit(*this); }
    [[nodiscard]] const misc::vxstring& GetMessage() const noexcept { return m_message; }

private:
    misc::vxstring m_message;
};

/// A place where the stock and the wanted part differ. It counts as found at the end of the move.
class ROVAN_API vxRovanSimulationDeviation : public vxRovanSimulationEvent
{
public:
    [[nodiscard]] float GetSize() const noexcept { return m_size; }
    [[nodiscard]] float GetX() const noexcept { return m_x; }
    [[nodiscard]] float GetY() const noexcept { return m_y; }
    [[nodiscard]] float GetZ() const noexcept { return m_z; }
    [[nodiscard]] std::int32_t GetToolNumber() const noexcept { return m_toolNumber; }

protected:
    vxRovanSimulationDeviation(std::uint32_t nciNr, std::uint32_t blockNr, const misc::vxstring& customInformation,
                               float size, float x, float y, float z, std::int32_t toolNumber)
        : vxRovanSimulationEvent(nciNr, blockNr, 1, customInformation),
          m_size(size),
          m_x(x),
          m_y(y),
          m_z(z),
          m_toolNumber(toolNumber)
    {
    }

private:
    float m_size;
    float m_x;
    float m_y;
    float m_z;
    std::int32_t m_toolNumber;
};

/// Material that should have been cut.
class ROVAN_API vxRovanSimulationVerifierExcess final : public vxRovanSimulationDeviation
{
public:
    vxRovanSimulationVerifierExcess(std::uint32_t nciNr, std::uint32_t blockNr, const misc::vxstring& customInformation,
                                    float size, float x, float y, float z, std::int32_t toolNumber)
        : vxRovanSimulationDeviation(nciNr, blockNr, customInformation, size, x, y, z, toolNumber)
    {
    }
    void AcceptVisitor(const vxRovanSimulationEventVisitor& visitor) const override { visitor.Visit(*this); }
};

/// Material of the part that has been cut away.
class ROVAN_API vxRovanSimulationVerifierGouge final : public vxRovanSimulationDeviation
{
public:
    vxRovanSimulationVerifierGouge(std::uint32_t nciNr, std::uint32_t blockNr, const misc::vxstring& customInformation,
                                   float size, float x, float y, float z, std::int32_t toolNumber)
        : vxRovanSimulationDeviation(nciNr, blockNr, customInformation, size, x, y, z, toolNumber)
    {
    }
    void AcceptVisitor(const vxRovanSimulationEventVisitor& visitor) const override { visitor.Visit(*this); }
};

/// What the simulation has warned of while the report was written.
class ROVAN_API vxRovanSimulationWarningEvent final : public vxRovanSimulationEvent
{
public:
    vxRovanSimulationWarningEvent(std::uint32_t nciNr, std::uint32_t blockNr, double completionFactor,
                                  const misc::vxstring& customInformation, std::uint32_t operationNumber,
                                  const misc::vxWarningMessage& warning)
        : vxRovanSimulationEvent(nciNr, blockNr, completionFactor, customInformation, operationNumber),
          m_warning(warning)
    {
    }
    void AcceptVisitor(const vxRovanSimulationEventVisitor& visitor) const override { visitor.Visit(*this); }
    [[nodiscard]] const misc::vxWarningMessage& GetWarning() const noexcept { return m_warning; }

private:
    misc::vxWarningMessage m_warning;
};
