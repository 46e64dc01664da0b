// What differs between the user interfaces that share this framework. Each names its revision once, in its class.
#pragma once

struct UIRevision
{
    bool hasTabsAndOptions; // Tabbed views, and the controls for options and IP addresses.
    int fieldWidth;         // Of texts and lists, in pixels like the others.
    int textUnitWidth;
    int buttonWidth;
    int captionWidth;
};
inline constexpr UIRevision c_onlineRevision{false, 200, 70, 180, 450};
inline constexpr UIRevision c_earlierRevision{false, 150, 50, 150, 400}; // For address settings.
inline constexpr UIRevision c_laterRevision{true, 150, 50, 150, 400};    // For instrument list and configuration.
