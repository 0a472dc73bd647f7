#pragma once

#include <cadcam/values/vxTPoint3d.h>

#include <misc/core/vxMeasurable.h>
#include <misc/core/vxstring.h>

#include <cstdint>
#include <vector>

namespace rovan
{

/// All values of vxRovanVerificationParams, as they are when nobody has set them. Lengths are in no unit of their own.
struct VerificationSettings
{
    using Point = cadcam::vxTPoint3d<float>;
    using Units = measures::vxMeasurable::Units;

    static constexpr float NotSet = 3e38F;

    enum class KeyTolerance : std::int32_t
    {
        Accuracy,
        Precision
    };

    enum class WorkpieceRepresentations : std::int32_t
    {
        Field = 1,     ///< for cuts from above
        DexelBlock = 3 ///< for any
    };

    /// What a pick in the picture selects.
    enum class SelectionMode : std::int32_t
    {
        Off,
        Points,
        Distances,
        ZoomBox,
        KeepChunk,
        DeleteChunk,
        AutomaticChunk = 7,
        TestChunk,
        DeleteChunksByVolume
    };

    /// By what the stock is coloured.
    enum class WorkpieceDrawModes : std::int32_t
    {
        Solid,
        Deviation,
        Tool,
        Operation,
        ToolpathLength,
        Height,
        Orientation,
        Chunks,
        Textures,
        TexturesAndCollisions,
        RemovedMaterial = 12,
        GougeAndExcess
    };

    // Gouges after a fast-forward
    bool gougesAfterFastForward3 = false; ///< in work with 3 axes
    bool gougesAfterFastForward5 = false;
    bool gougesAfterFastForward32 = false; ///< with 3 axes, and 2 that only set the direction
    bool indicatesInvalidGougeList = false;
    bool disablesMenuWindows = false;

    // How deep parts of the tool may get into the stock before that is a collision
    float fluteTolerance = NotSet;
    float shaftTolerance = NotSet;
    float arborTolerance = NotSet;
    float holderTolerance = NotSet;
    float rapidTolerance = NotSet; ///< in rapid moves

    // The model of the stock
    WorkpieceRepresentations workpieceRepresentation =
        WorkpieceRepresentations::DexelBlock; ///< unless it is chosen automatically
    bool isModelAutomatic = true;
    bool isDataModelEnabled = true;

    // Parts of the tool
    bool checksEdge = true;
    bool checksNCEdge = true; ///< that doesn't cut
    bool checksArbor = true;
    bool checksHolder = true;
    bool cutsWithEdge = true;
    bool cutsWithNCEdge = false;
    bool cutsWithArbor = false;
    bool cutsWithHolder = false;
    bool changesFluteColor = false;

    // Gouges and excess material
    bool showsDeviationsOfUncut = false; ///< also where nothing was cut
    std::int32_t maxGouges = 0;          ///< 0 for all, as below
    std::int32_t maxExcesses = 0;
    float deviationOffset = 0; ///< by which the surface that counts lies outside the part
    float deviationThreshold = NotSet;
    float deviationGraphicOffset = 0;

    // How finely the stock is kept: by an accuracy from 0 to 100, which stands for a number of samples, or by a
    // precision
    KeyTolerance keyTolerance = KeyTolerance::Accuracy; ///< which of both counts
    std::int32_t accuracy = 50;
    float precision = 5000;
    std::int32_t minSamples = 500;
    std::int32_t mediumSamples = 1000;
    std::int32_t maxSamples = 2000;
    std::int32_t minSamples32 = 200; ///< in work with 3 axes, and 2 that only set the direction
    std::int32_t mediumSamples32 = 400;
    std::int32_t maxSamples32 = 800;
    bool adjustsPrecision = true; ///< finer where the job allows it

    // The picture
    bool isEnabled = true; ///< whether stocks are cut at all
    SelectionMode selectionMode = SelectionMode::Off;
    Point labelBackColor{0.75F, 0.75F, 0.75F}; ///< red, green and blue, as below
    Point labelTextColor;
    float labelTransparency = 0.5F;
    bool adjustsQuality = true;
    WorkpieceDrawModes drawMode = WorkpieceDrawModes::Operation;
    float uncutTextureWidth = 80;
    float uncutTextureHeight = 80;
    float cutTextureWidth = 16;
    float cutTextureHeight = 16;
    bool showsTextureAndCollisions = false;
    Units displayUnits = measures::vxUnitsFactory::Metric;

    // Colour schemes, as text: "key,red,green,blue;" for each colour, or without the keys
    misc::vxstring toolNumberColors;
    misc::vxstring operationNumberColors;
    misc::vxstring comparisonColors;
    misc::vxstring deviationColors;
    misc::vxstring markPartsColors;
    misc::vxstring lengthColors;
    misc::vxstring heightChangeColors;
    misc::vxstring orientationChangeColors;
    misc::vxstring removedMaterialColors;

    // Stocks saved as STL files
    double manualStlResolution = 0;
    double toolChangeStlResolution = 0; ///< at tool changes, as below
    bool isToolChangeStlResolutionUsed = false;
    bool namesToolChangeStl = false;
    misc::vxstring manualStlFile;

    // The section plane, and what falls off
    bool isSectionPlaneEnabled = false;
    Point sectionPlaneNormal{0, 1, 0};
    float sectionPlaneShift = 0;   ///< along the normal
    std::vector<Point> partPoints; ///< within the part that stays
    bool removesSmallChips = false;
    std::int32_t chipSelectionMode = 1;
    float chipVolume = 0;               ///< up to which a chip is small
    bool restoresProgramValues = false; ///< reading takes what is kept for one program
};

} // namespace rovan
