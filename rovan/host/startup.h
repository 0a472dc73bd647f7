#pragma once

class vxRovanShell;
class vxRovanStartUpParams;

/// Tells a new simulation what the host wants. Without a picture, that is all but the picture.
void ApplyStartUpParams(vxRovanShell& shell, const vxRovanStartUpParams& params);
