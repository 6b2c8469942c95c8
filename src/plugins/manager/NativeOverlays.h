#pragma once
#include <string>
#include <vector>

#include "engine/base/Enum.h"

// What stands on the screen before the game's own panels do: the start picture and, in a corner, a turning mark. The
// state only; the window draws it.

ENUM(ProgressBarPosition, RIGHT_TOP, RIGHT_BOTTOM, LEFT_TOP, LEFT_BOTTOM, CENTER)
ENUM(RotationDirection, Forward, Reverse)

class ZuvioBGImageManager {
public:
    static void ShowImage(const std::string& imageName) { shown = imageName; }
    static void HideAndDestroyImage() { shown.clear(); }

private:
    static inline std::string shown;
};

class QVProgressBar_Circle {
public:
    static void ShowProgressBar(ProgressBarPosition layoutPosition, int imageToRotateCount,
                                std::vector<RotationDirection> rotationDirection, int rotateDegreeConstant, int edge) {
        position = layoutPosition, padding = edge, step = rotateDegreeConstant;
        images = imageToRotateCount;
        directions = std::move(rotationDirection);
        ShowProgressBar();
    }
    static void ShowProgressBar() { IsProgressBarActive = true; }
    static void HideProgressBar() { IsProgressBarActive = false; }

    static inline bool IsProgressBarActive = false;
    static inline ProgressBarPosition position = ProgressBarPosition::RIGHT_BOTTOM;
    static inline int padding = 0, images = 1, step = 0;  // `step`: degrees that each image turns a frame
    static inline std::vector<RotationDirection> directions;
};

// The same mark as a row of pictures, one after another.
class QVProgressBar {
public:
    static void ShowFrameProgressBar(ProgressBarPosition layoutPosition, int totalImagesNumber,
                                     float timeInSecToCompleteAnimation, int edge) {
        position = layoutPosition, padding = edge;
        images = totalImagesNumber, seconds = timeInSecToCompleteAnimation;
        ShowProgressBar();
    }
    static void ShowProgressBar() { IsProgressBarActive = true; }
    static void HideProgressBar() { IsProgressBarActive = false; }

    static inline bool IsProgressBarActive = false;
    static inline ProgressBarPosition position = ProgressBarPosition::RIGHT_BOTTOM;
    static inline int padding = 0, images = 0;
    static inline float seconds = 1;
};

// A phone's store may deliver part of the content apart from the program. Here everything comes with it.
class OBBDownloader {
public:
    static bool StartOBBDownload() { return false; }
};
