#pragma once
class QRect;

// Screens are laid out for 1024 x 738 pixels. With scaling switched on, the whole program grows with the
// screen: windows, fonts, lists and dialogs alike. The switch belongs to the workstation and works from the
// next start.
bool ReadScaleOption();
void WriteScaleOption(bool on);

double ComputeScreenScale(const QRect& workArea);

// Switches scaling on for this run; before the application object is made.
void startScaling(int& argc, char** argv);
bool IsScalingOn();
