#pragma once

#include <rovan/toolpath/colouring/ColouringJob.h>

/// One function for each way of colouring a toolpath.
namespace tpgraphic
{

// These give each operation one colour.

void ColourByTool(const ColouringJob& job);
void ColourByOperation(const ColouringJob& job);
void ColourCurrentOperation(const ColouringJob& job);
void ColourByRemovedMaterial(const ColouringJob& job);

// These two put the colours of their schemes into the settings, too, from which what changes later takes its colours.

void ColourByInterference(const ColouringJob& job);
void ColourByFeed(const ColouringJob& job);

/// From the scheme's first colour to its last, as the tools go through the programme.
void ColourBySequence(const ColouringJob& job);

/// By what is measured: the value of an axis, a length, an angle. The values of the scheme part the range.
void ColourByMeasurement(const ColouringJob& job);

// These mark where something turns back, also with thick lines.

void ColourByAxisReversal(const ColouringJob& job);
void ColourByLinearReversal(const ColouringJob& job);

/// Shows how steeply the tool goes up or down along its own axis. Plunges have thick lines.
void ColourByHeight(const ColouringJob& job);

} // namespace tpgraphic
