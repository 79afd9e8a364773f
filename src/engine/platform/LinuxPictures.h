#pragma once

#include "engine/platform/Platform.h"

namespace Dravelin {

/// Saves into the desktop's folder for pictures, and shares by having the desktop open a copy.
class LinuxPictures : public IPictures {
public:
    static constexpr int KeptDays = 1;
    /// An application that has not failed by then counts as opened.
    static constexpr double SecondsToOpen = 2;

    void Save(const QByteArray& png, const QString& fileName, Finished finished) override;
    void Share(const QByteArray& png, const QString& fileName, Finished finished) override;
    void RemoveOldShares() override;
};

} // namespace Dravelin
