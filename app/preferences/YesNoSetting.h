#pragma once

/// A setting that is on or off, stored as "Y" or "N". Anything else counts as nothing stored. Any
/// thread.
struct YesNoSetting
{
    const char *group;
    const char *key;
    bool usually;  // while nothing is stored

    bool isOn() const;
    void store(bool on) const;
};

namespace YesNoSettings {

constexpr YesNoSetting kUpdateAutomatically{"UPDATES_ITEM", "bIsAutoUpdate", false};
/// Else closing the window minimises it.
constexpr YesNoSetting kExitOnClose{"CLOSE_ITEM", "IsCloseDlg", true};

// Questions that the user can switch off
constexpr YesNoSetting kAskOnClose{"REMIND_CLOSE_ITEM", "IsCloseRemind", true};
constexpr YesNoSetting kAskBeforeListGoes{"SUBTITLE_LIST", "isShowRemind", true};
constexpr YesNoSetting kAskBeforeTrackGoes{"TIMELINE_WGT", "isShowRemind", true};

}  // namespace YesNoSettings
