// The types of controls that a user interface supports, and their default widths.
#pragma once

struct LayoutOptions
{
    // If false, layouts cannot contain tabbed pages, radio buttons or IP address fields.
    bool supportsTabsAndRadioButtons;

    // The default widths of controls, in pixels.
    int fieldWidth; // Text fields, drop-down lists and IP address fields.
    int unitLabelWidth;
    int buttonWidth;
    int captionWidth;
};
inline constexpr LayoutOptions c_onlineLayoutOptions{false, 200, 70, 180, 450};
inline constexpr LayoutOptions c_addressSettingLayoutOptions{false, 150, 50, 150, 400};

// The layout options of the instrument list and the configuration user interface.
inline constexpr LayoutOptions c_instrumentListLayoutOptions{true, 150, 50, 150, 400};
