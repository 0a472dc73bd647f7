#pragma once

#include <functional>

class IniSection;
class vxRovanIniParams;

/// How a setting is read from the application's ini file and written there. Most have one key, some a few.
struct IniSetting
{
    std::function<void(vxRovanIniParams&, const IniSection&)> read;
    std::function<void(const vxRovanIniParams&, IniSection&)> write;
};

enum class Store
{
    Always,
    UnlessRead,    ///< only where the file would give another value
    UnlessDefault, ///< for values whose default stands for none
    Never          ///< only people write it
};

/// What can be written alone.
enum class IniPart
{
    Rest,
    Background,
    UserInterface ///< what users change while they look at the machine
};

struct IniRule
{
    Store store = Store::Always;
    bool isOfSection = false; ///< whatever the section "defaults" says
    IniPart part = IniPart::Rest;
};
