/*
 * Fills a key mapping sheet with the pairs that a test passes in, keeping them so that
 * InitActionStrings can add them from the constructor.
 */
#pragma once

#include <misc/input/vxKeyMappingActionStringSheet.h>

#include <utility>
#include <vector>

namespace tests
{

class Sheet final : public misc::vxKeyMappingActionStringSheet
{
public:
    explicit Sheet(std::vector<std::pair<misc::vxstring, misc::vxstring>> actions) : m_actions(std::move(actions))
    {
        InitActionStrings();
    }

    void InitActionStrings() override
    {
        for (const auto& action : m_actions)
            AddAction(action);
    }

private:
    std::vector<std::pair<misc::vxstring, misc::vxstring>> m_actions;
};

} // namespace tests
