// The settings in which the user interfaces differ: what their layouts can contain, and how wide their controls are.
// Each user interface passes its settings to the constructor of FdtActiveXControl.
#pragma once

struct UIRevision
{
    bool hasTabsAndOptions; // Whether layouts can contain tabbed pages, radio buttons and IP address fields.

    // The default widths of controls, in pixels.
    int fieldWidth;    // Text fields, drop-down lists and IP address fields.
    int textUnitWidth; // The unit next to a text field.
    int buttonWidth;
    int captionWidth;
};
inline constexpr UIRevision c_onlineRevision{false, 200, 70, 180, 450};
inline constexpr UIRevision c_addressSettingRevision{false, 150, 50, 150, 400};
inline constexpr UIRevision c_instrumentListRevision{true, 150, 50, 150, 400}; // Also used for the configuration.
