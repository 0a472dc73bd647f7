#pragma once

#include <misc/core/vxAutoPointer.h>
#include <misc/input/vxActionKeyBinding.h>
#include <misc/input/vxKeyMappingActionStringSheet.h>

#include <utility>

namespace misc
{

/// The keys that trigger the actions of a view: those in force, and the defaults. A derived class knows the defaults.
class vxKeyMappingService
{
public:
    explicit vxKeyMappingService(const vxAutoPointer<vxKeyMappingActionStringSheet>& sheet);
    vxKeyMappingService(const vxKeyMappingService&) = delete;
    vxKeyMappingService& operator=(const vxKeyMappingService&) = delete;
    virtual ~vxKeyMappingService() = default;

    /// Fills the default bindings.
    virtual void InitDefaultBindings() = 0;

    /// An action that the target has keeps its binding there.
    /// @throws vxmiscException ActionNotInSheet for an action that the sheet doesn't know
    void AddBinding(BindingMap& target, const std::pair<vxstring, vxActionKeyBinding>& entry) const;

    /// Actions that the source lacks keep their bindings.
    void MergeIntoCurrent(const BindingMap& source);
    void MergeIntoDefault(const BindingMap& source);

    /// Merges a key-map file. False, with nothing changed, when it can't be read.
    bool LoadCurrentBindings(const vxstring& file);

    /// The same for the defaults. They also come into force where there are no bindings yet and none were loaded.
    bool LoadDefaultBindings(const vxstring& file);

    /// @throws vxException as vxKeyMappingParser::Write
    void SaveCurrentBindings(const vxstring& file) const;

    /// "Action_Unknown" when nothing is bound to it. Of several actions, the first in the order of their texts.
    [[nodiscard]] vxstring GetAction(const vxActionKeyBinding& binding) const;

    [[nodiscard]] BindingMap& GetCurrentBindings() noexcept { return m_current; }
    [[nodiscard]] const BindingMap& GetCurrentBindings() const noexcept { return m_current; }
    [[nodiscard]] BindingMap& GetDefaultBindings() noexcept { return m_default; }
    [[nodiscard]] const BindingMap& GetDefaultBindings() const noexcept { return m_default; }

private:
    [[nodiscard]] bool Load(const vxstring& file, BindingMap& target) const;

    BindingMap m_current;
    BindingMap m_default;
    vxAutoPointer<vxKeyMappingActionStringSheet> m_sheet;
    bool m_isCurrentLoaded = false;
};

} // namespace misc
