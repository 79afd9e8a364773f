#pragma once

#include "core/Scope.h"
#include "engine/scene/Component.h"

namespace Dravelin::Assistant {

/// One message of the conversation. It owns its picture, with the download and a pending save, until it is hidden.
class UlmarChatMessageItem : public Component {
    Q_OBJECT

public:
    /// What became of a text that the player sent.
    enum Delivery { NotOurs, Waiting, Answered, Refused, Unconfirmed };
    Q_ENUM(Delivery)

    /// That many rows of the whole client hold a picture; an older one gives its own back, and offers to fetch it.
    static constexpr int MaxLiveImages = 4;

    SHOWN_VALUE(QString, sender, {})
    SHOWN_VALUE(QString, body, {})
    SHOWN_VALUE(QString, time, {})
    /// A web address; empty when the message has none that may be opened.
    SHOWN_VALUE(QString, link, {})
    SHOWN_VALUE(Delivery, delivery, NotOurs)
    /// Empty when no picture comes with the message.
    SHOWN_VALUE(QString, imageStatus, {})
    SHOWN_VALUE(bool, canReload, false)
    SHOWN_VALUE(bool, actionPending, false)
    Q_PROPERTY(QString deliveryText READ DeliveryText NOTIFY published)
    Q_PROPERTY(QImage image READ Image NOTIFY published)
    Q_PROPERTY(QSize imageSize READ ImageSize NOTIFY published)

public:
    void Bind(const QString& from, const QString& text, const QString& url = {}, Delivery state = NotOurs);
    void BindImage(const QString& url, const QString& fileName);
    void SetDelivery(Delivery state) { Publish(delivery, state); }

    Q_INVOKABLE void OpenLink();
    Q_INVOKABLE void ReloadImage();
    Q_INVOKABLE void SaveImage() { Forget(RunImageAction(false)); }
    Q_INVOKABLE void ShareImage() { Forget(RunImageAction(true)); }

    QString DeliveryText() const;
    QImage Image() const { return m_image; }
    QSize ImageSize() const { return m_image.size(); }

protected:
    void OnHidden() override;

private:
    void SetImageState(const QString& status, bool retry);
    Task<> LoadImage();
    Task<> RunImageAction(bool share);
    void KeepImage(const QImage& image);
    void EvictImage();
    void ReleaseImage();

    static inline QList<UlmarChatMessageItem*> LiveImages;

    QString m_imageUrl;
    QString m_imageFileName;
    QImage m_image;
    LoadScope m_download{this};
    LoadScope m_action{this};
};

} // namespace Dravelin::Assistant
