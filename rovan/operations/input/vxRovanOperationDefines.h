#pragma once

#include <cadcam/values/vxMatrix.h>

#include <misc/core/vxAutoPointer.h>
#include <misc/core/vxstring.h>

#include <cstddef>
#include <cstdint>
#include <map>

/// The small records of which operations consist. Moving one copies it.
class ROVAN_API vxRovanOperationDefines
{
public:
    enum class TurningSpindleType : std::int32_t
    {
        Undefined = 0,
        Tool = 1,
        Stock = 2
    };

    enum class TurningSpindleMode : std::int32_t
    {
        NotTurning = 0,
        Turning = 1,
        Undefined = 2, ///< as if it did not turn
        TurningClockwise = 3,
        TurningCounterClockwise = 4
    };

    enum class TurningSpindleSpeedMode : std::int32_t
    {
        Undefined = 0,
        ConstantRPM = 1,
        ConstantSurfaceSpeed = 2
    };

    /// Puts a part of the machine definition, such as a vice with its stock, onto the machine for an operation.
    struct ROVAN_API Mounting
    {
        Mounting() = default;
        Mounting(const misc::vxstring& mountPoint, const misc::vxstring& object, bool transfersStock)
            : mountPoint(mountPoint), object(object), transfersStock(transfersStock)
        {
        }
        Mounting(const Mounting&) = default;
        Mounting& operator=(const Mounting&) = default;

        /// The source of the stock doesn't count.
        bool operator==(const Mounting& other) const noexcept
        {
            return mountPoint == other.mountPoint && object == other.object && transfersStock == other.transfersStock;
        }

        misc::vxstring mountPoint;   ///< an object of the machine, for example a mount adapter
        misc::vxstring object;       ///< the name of the part (sub-definition) that is mounted there
        bool transfersStock = false; ///< brings the cut stock along from where the object was mounted before
        misc::vxstring stockSource;  ///< the mount point from which the stock comes, where it is another one
    };

    /// What one spindle does during an operation.
    class ROVAN_API SpindleInformation
    {
    public:
        SpindleInformation() = default;
        SpindleInformation(const SpindleInformation&) = default;
        SpindleInformation& operator=(const SpindleInformation&) = default;

        [[nodiscard]] TurningSpindleType GetType() const noexcept { return m_type; }
        void SetType(TurningSpindleType type) noexcept { m_type = type; }
        [[nodiscard]] TurningSpindleMode GetMode() const noexcept { return m_mode; }
        void SetMode(TurningSpindleMode mode) noexcept { m_mode = mode; }
        [[nodiscard]] TurningSpindleSpeedMode GetSpeedMode() const noexcept { return m_speedMode; }

        /// The name of the spindle or of the stock that it turns.
        [[nodiscard]] misc::vxstring GetId() const { return m_id; }
        void SetId(const misc::vxstring& id) { m_id = id; }

        /// Turns per minute; 0 says nothing about the speed.
        /// @throws exceptions::vxRovanException 188 for less. The surface speed is 0 all the same
        void SetConstantRPM(double speed);
        [[nodiscard]] double GetConstantRPM() const noexcept { return m_revolutions; }

        /// The spindle turns the faster, the smaller the diameter that is cut. If either number is 0, nothing is said
        /// about the speed.
        /// @throws exceptions::vxRovanException 188 for less
        void SetConstantSurfaceSpeed(double surfaceSpeed, double maxRPM);
        [[nodiscard]] double GetConstantSurfaceSpeed() const noexcept { return m_surfaceSpeed; }
        [[nodiscard]] double GetMaxRPM() const noexcept { return m_revolutions; }

        /// Clockwise is how a spindle turns when nothing else is said, and a stock spindle is what turns.
        bool operator==(const SpindleInformation& other) const noexcept;

    private:
        TurningSpindleType m_type = TurningSpindleType::Undefined;
        TurningSpindleMode m_mode = TurningSpindleMode::Turning;
        TurningSpindleSpeedMode m_speedMode = TurningSpindleSpeedMode::Undefined;
        misc::vxstring m_id;
        double m_revolutions = 0; ///< constant, or the most that the surface speed may ask for
        double m_surfaceSpeed = 0;
    };

    /// The zero points of a workpiece, by number.
    class ROVAN_API WorkCoordinatePoint
    {
    public:
        using Transforms = std::map<std::uint64_t, cadcam::vxMatrix<double, 4, 4>>;

        WorkCoordinatePoint() : WorkCoordinatePoint(misc::vxstring()) {}
        explicit WorkCoordinatePoint(const misc::vxstring& workpieceName)
            : m_transforms(misc::MakeAutoPointer<Transforms>()), m_workpieceName(workpieceName)
        {
        }
        WorkCoordinatePoint(const WorkCoordinatePoint&) = default;
        WorkCoordinatePoint& operator=(const WorkCoordinatePoint&) = default;

        [[nodiscard]] const misc::vxstring& GetWorkpieceName() const noexcept { return m_workpieceName; }

        /// Never empty. Copies of the point share it: what is added to one is in all.
        [[nodiscard]] const misc::vxAutoPointer<Transforms>& GetTransforms() const noexcept { return m_transforms; }

        /// Only copies of one point are equal, not points with equal contents.
        bool operator==(const WorkCoordinatePoint& other) const noexcept = default;

    private:
        misc::vxAutoPointer<Transforms> m_transforms;
        misc::vxstring m_workpieceName;
    };

    /// Which tool works on which object of the machine.
    struct ROVAN_API ToolJob
    {
        ToolJob() = default;
        ToolJob(const misc::vxstring& toolName, const misc::vxstring& objectName)
            : toolName(toolName), objectName(objectName)
        {
        }
        ToolJob(const ToolJob&) = default;
        ToolJob& operator=(const ToolJob&) = default;

        /// What the simulation fills in doesn't count.
        bool operator==(const ToolJob& other) const noexcept
        {
            return toolName == other.toolName && objectName == other.objectName;
        }

        misc::vxstring toolName;
        misc::vxstring objectName;

        // Filled in when the operation is loaded.
        misc::vxstring kinematicBranch; ///< which carries the object
        misc::vxstring mountingObject;  ///< the mount point through which the object was found
        misc::vxstring mountingTarget;  ///< and what is mounted there
        misc::vxstring workpieceName;   ///< that belongs to the object
    };

    /// By which posting, with which tool and on which workpiece the operation came to be.
    struct ROVAN_API PostConfig
    {
        PostConfig() = default;
        PostConfig(const misc::vxstring& configuration, const misc::vxstring& toolName,
                   const misc::vxstring& workpieceName)
            : configuration(configuration), toolName(toolName), workpieceName(workpieceName)
        {
        }
        PostConfig(const PostConfig&) = default;
        PostConfig& operator=(const PostConfig&) = default;

        bool operator==(const PostConfig&) const noexcept = default;

        misc::vxstring configuration;
        misc::vxstring toolName; ///< the object of the machine that holds the tool
        misc::vxstring workpieceName;
    };
};
