/*
 * A state machine that walks through a playlist, commands an output and takes its events back.
 * SetClips starts the first preparation; after that Reconcile takes the step that is due, playing
 * a prepared clip or going on from an ended one, so the wish to play and the events may come in
 * either order. Each preparation raises the generation, and events with another number are
 * dropped. A failed clip waits for Retry, and a disposed machine stays disposed.
 */
#pragma once

#include <QList>

#include <functional>
#include <optional>
#include <stdexcept>

namespace Dravelin {

// Commands come from within the machine's own methods, after state and generation are set, so an
// event raised inside a command meets the new state.
template <class T>
class IHomeVideoOutput {
public:
    virtual ~IHomeVideoOutput() = default;
    /// The later events of this preparation must carry `generation`.
    virtual void Prepare(const T& clip, int generation) = 0;
    virtual void Play(bool resetEffect) = 0;
    virtual void Pause() = 0;
    virtual void Stop() = 0;
};

/// Decides which clip of a playlist comes next, when it is prepared, played, paused and stopped, and which events of
/// the output are stale. A default-made T is a missing clip. The output must outlive it.
template <class T>
class HomeVideoPlaybackMachine {
public:
    /// `chooseRandom` gives an index below its argument.
    HomeVideoPlaybackMachine(IHomeVideoOutput<T>& target, std::function<int(int)> chooseRandom, bool randomMode,
                             bool loopPlaylist, int maxSameRepeat)
        : output(target), randomIndex(std::move(chooseRandom)), random(randomMode), loop(loopPlaylist),
          maxRepeat(std::max(1, maxSameRepeat)) {
        if (!randomIndex)
            throw std::invalid_argument("chooseRandom");
    }

    int CurrentIndex() const { return m_currentIndex; }
    int Generation() const { return m_generation; }
    bool WantsPlayback() const { return m_wantsPlayback; }
    bool IsPlaying() const { return m_state == State::Playing; }
    bool IsPreparing() const { return m_state == State::Preparing; }
    bool HasError() const { return m_state == State::Failed; }
    int PrepareCommands() const { return m_prepareCommands; }
    int PlayCommands() const { return m_playCommands; }
    int PauseCommands() const { return m_pauseCommands; }

    void SetClips(const QList<T>& value) {
        if (!clips.isEmpty())
            throw std::logic_error("Clips are assigned once per playback controller.");
        if (value.isEmpty())
            throw std::invalid_argument("Clips are required.");
        if (value.contains(T()))
            throw std::invalid_argument("Missing clip.");
        clips = value;
        if (m_state != State::Disposed)
            StartNext();
    }

    void SetShouldPlay(bool value) {
        // A repeated wish is ignored, so the caller may send it with every visibility check
        // without issuing commands.
        if (m_state == State::Disposed || std::exchange(m_wantsPlayback, value) == value)
            return;
        if (value)
            return Reconcile();
        ++m_pauseCommands;
        // Prepared also stands for paused: the next true plays the same clip on without preparing
        // it again.
        if (IsPlaying())
            m_state = State::Prepared;
        output.Pause();
    }

    void Prepared(int generation) {
        if (generation != m_generation || !IsPreparing())
            return;
        m_state = State::Prepared;
        Reconcile();
    }

    void Ended(int generation) {
        // An end can arrive just after a pause, so a prepared clip is accepted too. The next clip
        // then waits until playback is wanted.
        if (generation != m_generation || !HoldsClip())
            return;
        m_state = State::Ended;
        Reconcile();
    }

    /// Whether the error was the current clip's.
    bool Failed(int generation) {
        if (generation != m_generation || m_state == State::Disposed)
            return false;
        // Makes further events of the failed clip stale, so a second error from it returns false.
        ++m_generation;
        m_state = State::Failed;
        output.Stop();
        return true;
    }

    void Retry() {
        // Keeps the index and the repeat count, since the same clip is tried again.
        if (HasError() && m_wantsPlayback && m_currentIndex >= 0)
            StartPrepare(true);
    }

    void DecoderLost() {
        // During a preparation nothing is done, as one is already under way. False lets the effect
        // go on, because the clip is resumed and not begun anew.
        if (HoldsClip())
            StartPrepare(false);
    }

    void Dispose() {
        // The state is exchanged before Stop is called, so a second or nested Dispose returns
        // here.
        if (std::exchange(m_state, State::Disposed) == State::Disposed)
            return;
        m_wantsPlayback = false;
        ++m_generation;
        output.Stop();
        clips.clear();
    }

private:
    enum class State { Empty, Preparing, Prepared, Playing, Ended, Failed, Disposed };

    bool HoldsClip() const { return m_state == State::Prepared || IsPlaying() || m_state == State::Ended; }

    void Reconcile() {
        // Once a playlist without loop has run out, exhausted stays set and a new wish to play has
        // no effect.
        if (!m_wantsPlayback || exhausted)
            return;
        if (m_state == State::Ended) {
            StartNext();
        } else if (m_state == State::Prepared) {
            m_state = State::Playing;
            ++m_playCommands;
            // The flag is used up by the first play, so going on after a pause does not restart
            // the effect.
            output.Play(std::exchange(resetEffect, false));
        }
    }

    std::optional<int> NextIndex() const {
        const int count = int(clips.size());
        if (m_currentIndex < 0)
            return random ? randomIndex(count) : 0;
        // With several clips random mode does not run out, whatever loop says. A single clip falls
        // through to the ordered rule below.
        if (random && count > 1) {
            if (repeats < maxRepeat)
                return randomIndex(count);
            // Chooses among the other clips by skipping the current index: with 3 clips and index
            // 1, a pick of 0 stays 0 and a pick of 1 becomes 2.
            const int other = randomIndex(count - 1);
            return other >= m_currentIndex ? other + 1 : other;
        }
        if (m_currentIndex + 1 < count)
            return m_currentIndex + 1;
        return loop ? std::optional(0) : std::nullopt;
    }

    void StartNext() {
        const std::optional<int> index = NextIndex();
        if (!index) {
            exhausted = true;
            return output.Pause();
        }
        // Counts plays in a row, the first included. With a maximum of 1 the limit is reached at
        // once, so two clips in random mode alternate.
        repeats = *index == m_currentIndex ? repeats + 1 : 1;
        m_currentIndex = *index;
        StartPrepare(true);
    }

    void StartPrepare(bool shouldResetEffect) {
        m_state = State::Preparing;
        resetEffect = shouldResetEffect;
        ++m_prepareCommands;
        output.Prepare(clips[m_currentIndex], ++m_generation);
    }

    IHomeVideoOutput<T>& output;
    const std::function<int(int)> randomIndex;
    const bool random;
    const bool loop;
    const int maxRepeat;
    QList<T> clips;
    bool resetEffect = false;
    bool exhausted = false;
    int repeats = 0;

    State m_state = State::Empty;
    int m_currentIndex = -1;
    int m_generation = 0;
    bool m_wantsPlayback = false;
    int m_prepareCommands = 0;
    int m_playCommands = 0;
    int m_pauseCommands = 0;
};

} // namespace Dravelin
