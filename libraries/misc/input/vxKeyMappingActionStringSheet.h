#pragma once

#include <misc/core/vxstring.h>

#include <map>
#include <utility>

namespace misc
{

/// The actions that keys can be bound to, each with the keyword by which key-map files speak of it: "Action_Zoom_In"
/// has the keyword "ZOOMIN", say. A derived class knows them and adds them.
class vxKeyMappingActionStringSheet
{
public:
    /// What stands for no action at all.
    static constexpr const char16_t* UnknownAction = u"Action_Unknown";

    vxKeyMappingActionStringSheet() = default;
    vxKeyMappingActionStringSheet(const vxKeyMappingActionStringSheet&) = delete;
    vxKeyMappingActionStringSheet& operator=(const vxKeyMappingActionStringSheet&) = delete;
    virtual ~vxKeyMappingActionStringSheet() = default;

    /// The first action in the order of the texts, when several have the keyword.
    /// @throws vxmiscException UnknownFileKeyword when none has it
    [[nodiscard]] virtual vxstring GetActionString(const vxstring& keyword) const;

    /// @throws vxmiscException ActionWithoutKeyword for an unknown action
    [[nodiscard]] virtual vxstring GetFileKeyword(const vxstring& action) const;

    [[nodiscard]] virtual bool IsValidAction(const vxstring& action) const;
    [[nodiscard]] virtual bool IsValidKeyword(const vxstring& keyword) const;

    /// Adds all actions, once.
    virtual void InitActionStrings() = 0;

    /// @param entry the action and its keyword
    /// @throws vxmiscException ActionHasKeyword when the action has a keyword already, which it keeps
    void AddAction(const std::pair<vxstring, vxstring>& entry);

private:
    [[nodiscard]] const vxstring* FindAction(const vxstring& keyword) const;

    std::map<vxstring, vxstring> m_keywords; ///< by action
};

} // namespace misc
