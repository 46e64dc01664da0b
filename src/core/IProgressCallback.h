// Receives the progress and the result of an instrument scan. All text is in the user's language.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class IProgressCallback
{
public:
    virtual void ReportProgress(const Text& text, std::int32_t percent) = 0;
    virtual void ReportCancelled(const Text& text) = 0;
    virtual void ReportFinished(const Text& text, bool hasSucceeded) = 0;

protected:
    ~IProgressCallback() = default;
};
