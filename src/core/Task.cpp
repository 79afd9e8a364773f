#include "core/Task.h"

#include "core/Time.h"

#include <QThread>

#include <condition_variable>
#include <thread>

namespace Dravelin {

namespace {

/// Threads for short work, started as they are needed. Built on std::mutex, which the thread sanitizer can follow.
class Pool {
public:
    void Start(Action work) {
        std::lock_guard lock(m_mutex);
        m_jobs.push_back({std::move(work), {}});
        if (++m_unfinished > m_threads.size() && m_threads.size() < size_t(std::max(2, QThread::idealThreadCount())))
            m_threads.emplace_back([this](std::stop_token stop) { Work(stop); });
        m_hasJobs.notify_one();
    }

    void WaitUntilIdle() {
        std::unique_lock lock(m_mutex);
        m_isIdle.wait(lock, [this] { return m_unfinished == 0; });
    }

private:
    struct Job {
        Action work;
        BackgroundWork mark;
    };

    void Work(std::stop_token stop) {
        std::unique_lock lock(m_mutex);
        while (m_hasJobs.wait(lock, stop, [this] { return !m_jobs.empty(); })) {
            {
                const Job job = std::move(m_jobs.front());
                m_jobs.pop_front();
                lock.unlock();
                job.work();
            }
            lock.lock();
            if (--m_unfinished == 0)
                m_isIdle.notify_all();
        }
    }

    std::mutex m_mutex;
    std::condition_variable_any m_hasJobs;
    std::condition_variable m_isIdle;
    std::deque<Job> m_jobs;
    size_t m_unfinished = 0;
    std::vector<std::jthread> m_threads;
};

Pool pool;
CancellationSource stageClosing;

} // namespace

Task<> Yield() {
    Completion<> next;
    MainThread::Post([next] { next.TrySet(); });
    co_await next;
}

Task<> Delay(double seconds, CancellationToken token) {
    Completion<> elapsed;
    Timer timer;
    timer.Start(seconds, [elapsed] { elapsed.TrySet(); });
    const auto end = CancellationSource::LinkedTo({token, stageClosing.Token()});
    co_await WaitOrCancel(elapsed, end.Token());
}

void Detail::StartInPool(Action work) {
    pool.Start(std::move(work));
}

void Detail::EndTasks() {
    // Each pass lets the tasks take one more step towards their end; the bound is for one that never gives up.
    constexpr int MostPasses = 1000;
    stageClosing.Cancel();
    int passes = 0;
    do
        pool.WaitUntilIdle();
    while (MainThread::RunArrivals() && ++passes < MostPasses);
    stageClosing = {};
}

} // namespace Dravelin
