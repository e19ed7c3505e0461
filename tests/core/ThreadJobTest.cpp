/*
 * Runs background jobs to their end and checks what they report. A job does its work on another
 * thread while Execute waits for it frame by frame, so a test has to keep frames running until the
 * task is done. Failures don't escape from the thread: their text is kept and read through Error.
 * Decompression and file writing are tested with real files in the temporary folder.
 */
#include "core/ThreadJob.h"

#include <gtest/gtest.h>

#include <thread>

#include "base/Clock.h"
#include "base/File.h"
#include "core/CommonHelper.h"
#include "core/GlobalConstant.h"
#include "engine/objects/Frame.h"
#include "engine/system/App.h"
#include "support/Archive.h"

using namespace Orvane;

namespace {
std::string At(std::string_view name) { return JoinPath(App::temporaryPath, name); }

// Turns frames so that the waiting task can go on, and yields so that the worker gets processor
// time. A job that doesn't end keeps this loop going forever.
void Finish(const std::shared_ptr<ThreadJob>& job) {
    auto task = job->Execute();
    while (!task.IsDone()) {
        Frame::Run(0.01);
        std::this_thread::yield();
    }
}

struct Counter : ThreadJob {
    std::atomic<int> runs = 0;
    // Holds the worker inside Run, so the test can look at a job that is surely unfinished. Set it
    // before calling Finish.
    std::atomic<bool> mayEnd = false;
    void Run() override {
        ++runs;
        while (!mayEnd) std::this_thread::yield();
        throw std::runtime_error("no more");
    }
};

std::string ArchiveOf(const std::string& name) {    // with one file of that name
    MakeArchive(At(name + ".7z"), {{name, name}});
    return At(name + ".7z");
}
}

TEST(ThreadJob, RunsOnceAndTellsItsError) {
    auto job = std::make_shared<Counter>();
    // A job that hasn't been started counts as finished.
    EXPECT_TRUE(job->Finished());
    job->Start();
    EXPECT_FALSE(job->Finished());
    EXPECT_EQ(job->Error(), "");
    job->mayEnd = true;
    // Execute joins the run already begun by Start, so the count stays at 1.
    Finish(job);
    EXPECT_EQ(job->runs, 1);
    EXPECT_EQ(job->Error(), "no more");
}

TEST(DecompressJob, StopsAtTheFirstBadArchive) {
    std::string one = ArchiveOf("one"), two = At("two.7z"), three = ArchiveOf("three");
    // The order matters: the pass with false leaves the archives in place, while the one with true
    // removes at least one of the first two.
    for (bool isTestUpdate : {false, true}) {
        WriteFile(two, "no archive");
        GlobalConstant::isTestUpdate = isTestUpdate;
        auto job = std::make_shared<DecompressJob>(At("out"), std::vector{one, two, three}, isTestUpdate);
        EXPECT_EQ(job->TotalCount(), 3);
        EXPECT_EQ(job->Progress(), 0);
        Finish(job);
        EXPECT_EQ(job->ProcessedCount(), 1);
        // After the end the total falls to 0 and progress to 1, even though one archive of three
        // was unpacked.
        EXPECT_EQ(job->TotalCount(), 0);
        EXPECT_EQ(job->Progress(), 1);
        EXPECT_EQ(job->Error(),
                  "DecompressJob failed. Can not decompress " + two + ", result:" + (isTestUpdate ? "999." : "1."));
        EXPECT_EQ(ReadFile(At("out/one")), "one");
        EXPECT_FALSE(FileExists(At("out/three")));
        EXPECT_EQ(FileExists(one) && FileExists(two), !isTestUpdate);
        EXPECT_TRUE(FileExists(three));
    }
    auto nothing = std::make_shared<DecompressJob>(At("out"), std::vector<std::string>(), false);
    Finish(nothing);
    EXPECT_EQ(nothing->Error(), "");
    EXPECT_EQ(nothing->Progress(), 1);
}

TEST(WriteFileJob, WritesAllOrTellsWhy) {
    Bytes data(25 << 20, 'x');
    auto job = std::make_shared<WriteFileJob>(At("file"), data);
    Finish(job);
    EXPECT_EQ(job->Progress(), 1);
    EXPECT_EQ(job->Error(), "");
    EXPECT_EQ(ReadFile(At("file"))->size(), data.size());

    auto empty = std::make_shared<WriteFileJob>(At("file"), Bytes());
    Finish(empty);
    // Nothing was written, so progress stays 0 although the job succeeded; the earlier 25 MiB are
    // still gone from the file.
    EXPECT_EQ(empty->Progress(), 0);
    EXPECT_EQ(ReadFile(At("file")), "");

    // Linux offers this device to simulate a full disk: writing to it fails with "no space left".
    auto full = std::make_shared<WriteFileJob>("/dev/full", data);
    Finish(full);
    EXPECT_EQ(full->Error(), "WriteFileJob failed. dst:/dev/full error:No space left on device.");
}

TEST(ThreadJob, UnderATestsClockItIsDoneAtOnce) {
    Clock::Set(0, 0);
    auto job = std::make_shared<WriteFileJob>(At("file"), ToBytes("text"));
    job->Start();
    // With the clock set by hand no frames are needed, as Start returns with the work done.
    EXPECT_TRUE(job->Finished());
}
