// The differences between the user interfaces that use this framework. Each user interface passes its revision to the
// constructor of FdtActiveXControl.
#pragma once

struct UIRevision
{
    bool hasTabsAndOptions; // Whether layouts can contain tabbed views, radio buttons and IP address fields.

    // The default widths of controls, in pixels.
    int fieldWidth; // Text fields and drop-down lists.
    int textUnitWidth;
    int buttonWidth;
    int captionWidth;
};
inline constexpr UIRevision c_onlineRevision{false, 200, 70, 180, 450};
inline constexpr UIRevision c_addressSettingRevision{false, 150, 50, 150, 400};
inline constexpr UIRevision c_instrumentListRevision{true, 150, 50, 150, 400}; // Also for the configuration UI.
