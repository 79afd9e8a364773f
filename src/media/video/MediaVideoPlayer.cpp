#include "media/video/MediaVideoPlayer.h"

#include "core/Setting.h"
#include "engine/scene/Component.h"

#include <QMediaPlayer>
#include <QVideoSink>

namespace Dravelin {

static const int registeredInterface = qmlRegisterAnonymousType<IVideoPlayer>(DRAVELIN_QML_MODULE, 1);
QML_TYPE(MediaVideoPlayer)

namespace {
struct SystemDecoder {
    bool isUsed = false;
};

constexpr double Millisecond = 0.001;
constexpr double SecondsUntilRelease = 5;
} // namespace

void MediaVideoPlayer::UseSystemDecoder() {
    // The default backend of Qt 6.4, GStreamer, fails the stream when a clip is paused.
    if (qEnvironmentVariableIsEmpty("QT_MEDIA_BACKEND"))
        qputenv("QT_MEDIA_BACKEND", "ffmpeg");
    Setting<SystemDecoder>().isUsed = true;
}

MediaVideoPlayer::MediaVideoPlayer(QObject* parent) : IVideoPlayer(parent) {}
MediaVideoPlayer::~MediaVideoPlayer() = default;

bool MediaVideoPlayer::IsAvailable() const {
    return Setting<SystemDecoder>().isUsed;
}

void MediaVideoPlayer::Prepare(const VideoClip& clip) {
    const QUrl source = QUrl::fromLocalFile(clip.path);
    LeaveClip();
    m_listener = std::make_unique<QObject>();
    if (m_player && m_player->source() != source)
        std::swap(m_player, m_previous);
    if (!m_player && IsAvailable())
        m_player = std::make_unique<QMediaPlayer>();
    if (!m_player || !m_player->isAvailable())
        return Later([this] { Fail("There is no video decoder."); });

    if (!m_player->videoSink())
        m_player->setVideoSink(new QVideoSink(m_player.get()));
    Listen();
    if (m_player->source() == source)
        Later([this] { FinishPreparing(); });
    else
        m_player->setSource(source);
}

void MediaVideoPlayer::Later(std::function<void()> action) {
    QMetaObject::invokeMethod(m_listener.get(), std::move(action), Qt::QueuedConnection);
}

void MediaVideoPlayer::Listen() {
    const auto listen = [this](auto* sender, auto signal, auto handler) {
        connect(sender, signal, m_listener.get(), handler, Qt::QueuedConnection);
    };
    listen(m_player->videoSink(), &QVideoSink::videoFrameChanged,
           [this](const QVideoFrame& frame) { TakeFrame(frame); });
    listen(m_player.get(), &QMediaPlayer::errorOccurred,
           [this](QMediaPlayer::Error, const QString& message) { Fail(message); });
    listen(m_player.get(), &QMediaPlayer::mediaStatusChanged, [this](QMediaPlayer::MediaStatus status) {
        if (status == QMediaPlayer::LoadedMedia)
            FinishPreparing();
        else if (status == QMediaPlayer::InvalidMedia)
            Fail("The clip cannot be decoded.");
        else if (status == QMediaPlayer::EndOfMedia)
            ReachEnd();
    });
}

void MediaVideoPlayer::FinishPreparing() {
    if (m_player->error() == QMediaPlayer::NoError && !std::exchange(m_isPrepared, true))
        emit prepared();
}

void MediaVideoPlayer::Fail(const QString& message) {
    Stop();
    emit failed(message);
}

void MediaVideoPlayer::ReachEnd() {
    m_isPlaying = false;
    if (isLooping) {
        Seek(0);
        Play();
    }
    emit ended();
}

/// Converts only the newest of the frames that have queued up, so that a slow machine skips instead of falling behind.
void MediaVideoPlayer::TakeFrame(const QVideoFrame& frame) {
    if (frame.isValid() && !std::exchange(m_waitingFrame, frame).isValid())
        Later([this] { emit frameReady(std::exchange(m_waitingFrame, {}).toImage()); });
}

void MediaVideoPlayer::Play() {
    if (!m_isPrepared || std::exchange(m_isPlaying, true))
        return;
    m_release.Stop();
    m_player->play();
}

void MediaVideoPlayer::Pause() {
    if (!std::exchange(m_isPlaying, false))
        return;
    // Paused, the decoder of Qt 6.4 would wake up 500 times a second.
    const qint64 position = m_player->position();
    m_player->stop();
    m_player->setPosition(position);
    // Even at its end it goes on waking up, and keeps a dozen threads. Each clip is paused for a moment as it begins.
    m_release.Start(SecondsUntilRelease, [this] { m_previous.reset(); });
}

void MediaVideoPlayer::LeaveClip() {
    m_listener.reset();
    m_waitingFrame = {};
    m_isPlaying = false;
    // At its end it has stopped by itself. Told to once more, the decoder of Qt 6.4 would wake up as above, for good.
    if (std::exchange(m_isPrepared, false) && m_player->mediaStatus() != QMediaPlayer::EndOfMedia)
        m_player->stop();
}

void MediaVideoPlayer::Stop() {
    LeaveClip();
    m_player.reset();
    m_previous.reset();
}

double MediaVideoPlayer::Position() const {
    return m_isPrepared ? double(m_player->position()) * Millisecond : 0;
}

double MediaVideoPlayer::Length() const {
    return m_isPrepared ? double(m_player->duration()) * Millisecond : 0;
}

void MediaVideoPlayer::Seek(double position) {
    if (m_isPrepared && m_player->isSeekable())
        m_player->setPosition(qRound64(position / Millisecond));
}

} // namespace Dravelin
