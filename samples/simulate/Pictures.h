#pragma once

#include <rovan/host/vxRovanFacade.h>

#include <string_view>

constexpr int Width = 1200; // of pictures and films
constexpr int Height = 900;

/// Of the tool that works, where the picture shows it.
/// @throws misc::vxException when there is none
[[nodiscard]] vxRovanFacade::Point FindToolTip(vxRovanFacade& simulation);

/// Looks at the tool from near by. All that could be in the way is seen through.
void ShowCollision(vxRovanFacade& simulation);

/// Looks at the work from near by, and stands still. What is around it is seen through.
void ShowWork(vxRovanFacade& simulation);

/// Looks at what is left of the stock, and at what holds it.
void ShowPart(vxRovanFacade& simulation);

/// Also says what the colours mean.
/// @param colouring "feed", say
void ShowToolpath(vxRovanFacade& simulation, std::string_view colouring);

/// @param show one of these functions
void SavePicture(vxRovanFacade& simulation, const char* file, void (*show)(vxRovanFacade&));
