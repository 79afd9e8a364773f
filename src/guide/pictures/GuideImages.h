#pragma once

#include "core/Task.h"
#include "engine/scene/Component.h"
#include "protocol/records/Guide.h"

#include <QImage>

namespace Dravelin::Guide {

/// Holds a picture for as long as somebody shows it.
struct GuideImageLease {
    QImage Sprite;
    std::shared_ptr<void> Hold;

    explicit operator bool() const { return bool(Hold); }
};

/// The pictures of the guide. Those from the web are fetched once, however many views show them, and the last ones stay
/// in memory for a while. Hiding the guide's window ends every download and frees them all.
class GuideImages : public Component {
    Q_OBJECT
    SCENE_INSTANCE(GuideImages, instance)

public:
    static constexpr int Downloads = 2;
    static constexpr qint64 MaxDownloadBytes = 4 * 1024 * 1024;
    /// The most pixels on a side, as it comes and as it is kept.
    static constexpr int MaxSide = 2048;
    static constexpr int KeptSide = 768;
    /// What may stay in memory while nobody shows it.
    static constexpr qint64 KeptBytes = 16 * 1024 * 1024;
    static constexpr size_t KeptCount = 40;

    /// Throws when there is no such picture, or OperationCancelled. `scenario` is the one it belongs to.
    Task<GuideImageLease> Acquire(GuideImage image, int scenario, bool isRole, CancellationToken token);

    /// The pictures from the web that are in memory or on their way.
    size_t Count() const { return m_entries.size(); }

protected:
    void OnHidden() override { Dispose(); }
    void OnDestroyed() override { Dispose(); }

private:
    struct Entry;

    std::shared_ptr<Entry> Find(const QString& address);
    void Release(const std::shared_ptr<Entry>& entry);
    void Trim();
    void Dispose();

    std::map<QString, std::shared_ptr<Entry>> m_entries;
    qint64 m_clock = 0;
};

} // namespace Dravelin::Guide
