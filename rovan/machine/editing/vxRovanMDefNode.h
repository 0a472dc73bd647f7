#pragma once

#include <cadcam/values/vxMatrix.h>
#include <cadcam/values/vxTPoint3d.h>

#include <misc/core/vxstring.h>

#include <cstdint>
#include <vector>

/// A part of a machine as hosts see and edit it through vxRovanMDef.
///
/// It is a copy: nothing changes until the record is handed back. Which fields count depends on the kind of the part.
/// Lengths are in the machine's unit, angles in degrees, transparency and reflectivity in percent, and colours are
/// 0x00BBGGRR.
///
/// Two fields are called like their types, which are then written `enum vxRovanMDefNode::Type`, or NodeType.
class ROVAN_API vxRovanMDefNode
{
public:
    using Matrix = cadcam::vxMatrix<float, 4, 4>;
    using Point = cadcam::vxTPoint3d<float>;

    enum Type : std::uint32_t
    {
        Machine, ///< the top of the tree, which has no name
        TranslationalAxis,
        RotationalAxis,
        Geometry,
        Tool,
        CoordinateTransform,
        Workpiece,
        Stock,
        Toolpath,
        InitialStock,
        CollisionCheck, ///< two groups of objects that must not touch each other
        SubDefinitions, ///< holds the next ones
        SubDefinition,  ///< a magazine, whose objects can be mounted on the machine
        Fixture,
        MountAdapter,
        RevolvingSet,
        WireEDMHead,
        TailStock,
        ToolArbor, ///< this and the next ones are parts of the held tool that has the name
        ToolHolder,
        ToolCutting,
        ToolNonCutting
    };
    using NodeType = enum Type;

    enum VisibilityState : std::uint32_t
    {
        Undefined, ///< as the appearance of the object says
        Opaque,
        Transparent,
        Hidden
    };

    enum Type Type = Machine;
    misc::vxstring Name;
    misc::vxstring OwnerName; ///< the magazine that holds the object; empty for the machine itself
    misc::vxstring NewName;   ///< the one that it shall get
    misc::vxstring MachineName;
    bool Visible = true;
    std::uint32_t Color = 0x808080;

    Point AxisDirection = {1, 0, 0};
    Point RotationCenter;
    double MinValue = -1000;
    double MaxValue = 1000;
    double InitialValue = 0;
    std::int32_t DiscreteKind = 0;        ///< 0 for any value between the limits, 1 for steps, 2 for listed values
    double DiscreteStep = 1;              ///< from the lower limit on
    misc::vxstring DiscreteValues = u"0"; ///< with commas between them

    std::uint32_t CuttingColor = 0xACC7D3;
    std::uint32_t NonCuttingColor = 0x808080;
    std::uint32_t ArborColor = 0x646464;
    std::uint32_t HolderColor = 0xB0925E;

    Matrix Transform; ///< of a transform or mount adapter; how the machine is looked at; where a workpiece stands
    Matrix AdjustingTransform; ///< where a shape stands within its object; only read
    Matrix ProgramTransform;
    bool UseProgramTransform = false; ///< moves the machine by the one above, which is not saved
    bool ExtraFlag1 = false;          ///< the extra fields are the host's own

    enum VisibilityState VisibilityState = Undefined;
    float Transparency = 0;
    float InitialTransparency = 0;
    float Reflectivity = 0;

    std::vector<misc::vxstring> CollisionGroup1;
    std::vector<misc::vxstring> CollisionGroup2;

    misc::vxstring FileName;
    misc::vxstring AssociatedHeadName; ///< the one that guides the other end of the wire
    misc::vxstring ReflectivityBitmapFileName;

    std::int32_t ToolType = 10;
    double ToolDiameter = 10; ///< -1 for a tool that isn't round
    bool HasTriangles = false;
    bool ShowSlider = true;
    bool HasStlColor = false;
    bool IsWorkpieceSpindle = true;
    bool ReverseSpindle = false;

    bool ExtraFlag2 = false;
    Matrix ProgramTransformCopy;
    std::int32_t ExtraValue = 0;
    misc::vxstring ExtraText;

    // Who is moved from stays as he was.
    vxRovanMDefNode() = default;
    vxRovanMDefNode(const vxRovanMDefNode&) = default;
    vxRovanMDefNode& operator=(const vxRovanMDefNode&) = default;
    ~vxRovanMDefNode() = default;

    bool operator==(const vxRovanMDefNode&) const = default;

    /// Records that come from the component, or go to it for good, are made and freed by it.
    [[nodiscard]] static vxRovanMDefNode* Alloc();
    [[nodiscard]] static vxRovanMDefNode* Alloc(const vxRovanMDefNode& source);
    /// Null is allowed.
    static void Free(vxRovanMDefNode* node);
};
