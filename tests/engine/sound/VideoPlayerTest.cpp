#include <gmock/gmock.h>
#include <gtest/gtest.h>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
}

#include "base/Clock.h"
#include "base/File.h"
#include "engine/bundles/Bundle.h"
#include "engine/bundles/BundleFile.h"
#include "engine/bundles/Template.h"
#include "engine/drawing/Graphics.h"
#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "engine/sound/VideoPlayer.h"
#include "engine/system/Http.h"
#include "engine/system/Screen.h"

using namespace Orvane;

namespace {
constexpr int SIDE = 32, RATE = 10;

// Ten pictures in a second, each a brighter grey, with a sound track beside them.
void WriteVideo(const std::string& path, int pictures = 10) {
    AVFormatContext* file = nullptr;
    ASSERT_GE(avformat_alloc_output_context2(&file, nullptr, "matroska", path.c_str()), 0);
    auto open = [&](AVCodecID id, auto setUp) {
        const AVCodec* codec = avcodec_find_encoder(id);
        AVCodecContext* context = avcodec_alloc_context3(codec);
        setUp(*context);
        context->flags |= AV_CODEC_FLAG_GLOBAL_HEADER;
        EXPECT_GE(avcodec_open2(context, codec, nullptr), 0);
        AVStream* stream = avformat_new_stream(file, nullptr);
        avcodec_parameters_from_context(stream->codecpar, context);
        stream->time_base = context->time_base;
        return context;
    };
    AVCodecContext* video = open(AV_CODEC_ID_MPEG4, [](AVCodecContext& context) {
        context.width = context.height = SIDE;
        context.pix_fmt = AV_PIX_FMT_YUV420P;
        context.time_base = {1, RATE};
        context.framerate = {RATE, 1};
        context.bit_rate = 1000000;
    });
    AVCodecContext* audio = open(AV_CODEC_ID_PCM_S16LE, [](AVCodecContext& context) {
        context.sample_fmt = AV_SAMPLE_FMT_S16;
        context.sample_rate = 8000;
        context.time_base = {1, 8000};
        av_channel_layout_default(&context.ch_layout, 1);
    });
    ASSERT_GE(avio_open(&file->pb, path.c_str(), AVIO_FLAG_WRITE), 0);
    ASSERT_GE(avformat_write_header(file, nullptr), 0);
    AVPacket* packet = av_packet_alloc();
    auto encode = [&](AVCodecContext* context, int stream, AVFrame* frame) {
        avcodec_send_frame(context, frame);
        while (avcodec_receive_packet(context, packet) >= 0) {
            packet->stream_index = stream;
            av_packet_rescale_ts(packet, context->time_base, file->streams[stream]->time_base);
            av_interleaved_write_frame(file, packet);
        }
    };
    for (int i = 0; i < pictures; ++i) {
        AVFrame* picture = av_frame_alloc();
        picture->width = picture->height = SIDE;
        picture->format = video->pix_fmt;
        av_frame_get_buffer(picture, 0);
        for (int plane = 0; plane < 3; ++plane)
            memset(picture->data[plane], plane ? 128 : 30 + i * 20,
                   size_t(picture->linesize[plane]) * size_t(plane ? SIDE / 2 : SIDE));
        picture->pts = i;
        encode(video, 0, picture);
        av_frame_free(&picture);
        AVFrame* sound = av_frame_alloc();
        sound->nb_samples = 800;
        sound->format = audio->sample_fmt;
        sound->sample_rate = 8000;
        av_channel_layout_copy(&sound->ch_layout, &audio->ch_layout);
        av_frame_get_buffer(sound, 0);
        memset(sound->data[0], 0, 1600);
        sound->pts = i * 800;
        encode(audio, 1, sound);
        av_frame_free(&sound);
    }
    encode(video, 0, nullptr);
    av_write_trailer(file);
    av_packet_free(&packet);
    avcodec_free_context(&video);
    avcodec_free_context(&audio);
    avio_closep(&file->pb);
    avformat_free_context(file);
}

class VideoPlayerTest : public testing::Test {
protected:
    VideoPlayerTest() {
        Clock::Set(0, 0);
        player->errorReceived.Add([this](VideoPlayer*, std::string reason) { error = reason; });
        player->loopPointReached.Add([this](VideoPlayer*) { ++ends; });
    }
    int Grey() { return player->texture() ? player->texture()->GetPixel(SIDE / 2, SIDE / 2).g : -1; }

    std::string path = testing::TempDir() + "a video " + std::to_string(getpid()) + ".mkv";
    VideoPlayer* player = SceneObject::Create("player")->AddComponent<VideoPlayer>();
    std::string error;
    int ends = 0;
    void TearDown() override { RemoveFile(path); }
};
}

TEST_F(VideoPlayerTest, ShowsThePictureOfEachMoment) {
    WriteVideo(path);
    player->set_url(Http::FileUrl(path));    // starts by itself
    EXPECT_FALSE(player->texture());
    Frame::Run(0.1);
    EXPECT_TRUE(player->isPrepared());
    EXPECT_NEAR(player->length(), 1, 0.05);
    EXPECT_EQ(player->audioTrackCount(), 1);
    int first = Grey();
    Frame::Run(0.1, 3);
    int fourth = Grey();
    EXPECT_NEAR(fourth - first, 70, 8);    // 3 * 20, stretched from video range to full range
    player->playbackSpeed = NAN;    // a script has divided by 0
    Frame::Run(0.1);
    player->playbackSpeed = 1;
    player->Pause();
    Frame::Run(0.1, 5);
    EXPECT_EQ(Grey(), fourth);
    player->Play();
    Frame::Run(0.1, 10);
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(player->isPlaying());
    EXPECT_NEAR(Grey() - first, 210, 15);    // the last one stays
    player->Play();
    Frame::Run(0.1);
    EXPECT_NEAR(Grey(), first, 3);
    player->isLooping = true;
    Frame::Run(0.1, 25);
    EXPECT_EQ(ends, 3);
    EXPECT_TRUE(player->isPlaying());
    EXPECT_EQ(error, "");
}

TEST_F(VideoPlayerTest, PlaysAClipOfABundle) {
    WriteVideo(path);
    std::string file = path + ".bundle";
    WriteFile(file, BundleFile::Write({{{"Assets/Video/Intro.mp4", {}, {}}, ReadFile(path).value()},
                                       {{"Assets/Video/Cut.mp4", {}, {}}, "this is no video"}}));
    Bundle* bundle = Bundle::LoadFile(file);
    RemoveFile(file);
    ASSERT_TRUE(bundle);
    testing::internal::CaptureStderr();
    EXPECT_FALSE(bundle->Load<VideoClip>("Assets/Video/Cut"));
    EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::HasSubstr("Cut.mp4"));
    auto clip = bundle->Load<VideoClip>("Assets/Video/Intro");
    ASSERT_TRUE(clip);
    EXPECT_NEAR(clip->length(), 1, 0.05);
    player->set_clip(clip);
    Frame::Run(0.1);
    int first = Grey();
    bundle->Unload(true);    // who plays it goes on
    Frame::Run(0.1, 3);
    EXPECT_NEAR(Grey() - first, 70, 8);
    player->isLooping = true;
    Frame::Run(0.1, 12);    // it begins anew
    EXPECT_EQ(ends, 1);
    EXPECT_LT(Grey() - first, 150);
    player->Stop();
    player->Play();
    EXPECT_FALSE(player->isPlaying());
    EXPECT_EQ(error, "");
}

TEST_F(VideoPlayerTest, TemplatesNameNoFilesOfTheUser) {
    for (std::string url : {"/home/u/x.png", "file:///home/u/x.png", "http://a/x.mp4"}) {
        WriteFile(path, BundleFile::Write({{{"a.prefab", {}, {}}, R"({"VideoPlayer": {"url": ")" + url + R"("}})"}}));
        Bundle* bundle = Bundle::LoadFile(path);
        auto* made = bundle->Load<Template>("a.prefab")->root().GetComponent<VideoPlayer>();
        EXPECT_EQ(made->url(), url.starts_with("http") ? url : "");
        bundle->Unload(true);
    }
}

TEST_F(VideoPlayerTest, AsksNothingOfAServerWithAnUnknownCertificate) {
    const std::string command = R"(
        openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:prime256v1 -nodes -subj /CN=localhost \
            -keyout "$FILE" -out "$FILE" 2>&1
        timeout 20 openssl s_server -accept 127.0.0.1:0 -naccept 1 -cert "$FILE" -HTTP 2>&1)";
    FILE* server = popen(("FILE='" + path + "'" + command).c_str(), "r");
    std::string heard;
    int port = 0;
    for (char line[1000]; fgets(line, sizeof line, server); heard += line)
        if (sscanf(line, "ACCEPT 127.0.0.1:%d", &port) == 1) {
            player->set_url("https://localhost:" + std::to_string(port) + "/README.md");
            Frame::Run(0.1);
        }
    pclose(server);
    EXPECT_NE(error, "");
    EXPECT_THAT(heard, testing::HasSubstr("1 server accepts"));
    EXPECT_THAT(heard, testing::Not(testing::HasSubstr("FILE:README.md")));
}

// Scripts can write playlists, which must not show them the films of the user.
TEST_F(VideoPlayerTest, PlaylistsOpenNoOtherFile) {
    WriteVideo(path);
    std::string inner = testing::TempDir() + "inner.m3u8", outer = testing::TempDir() + "outer.ffconcat";
    WriteFile(inner, "#EXTM3U\n#EXT-X-TARGETDURATION:9\n#EXTINF:9,\nfile://" + path + "\n#EXT-X-ENDLIST\n");
    WriteFile(outer, "ffconcat version 1.0\nfile 'inner.m3u8'\n");
    for (auto& list : {inner, outer}) {
        error = "";
        player->set_url(list);
        Frame::Run(0.1, 3);
        EXPECT_NE(error, "") << list;
        EXPECT_FALSE(player->texture()) << list;
    }
    RemoveFile(inner);
    RemoveFile(outer);
}

TEST_F(VideoPlayerTest, CoversWhatItsCameraShows) {
    Graphics::Start(Output::Headless);
    Screen::SetResolution(400, 300);
    WriteVideo(path);
    auto* camera = player->object().AddComponent<Camera>();
    camera->backgroundColor = {0, 0, 0, 1};
    player->set_url(path);
    Frame::Run(0.1, 6);
    auto greyAt = [picture = Graphics::Capture()](int x) { return int(picture.pixels[size_t(150 * 400 + x) * 4]); };
    EXPECT_EQ(greyAt(45), 0);    // a square picture in the middle
    EXPECT_NEAR(greyAt(55), Grey(), 2);
    EXPECT_NEAR(greyAt(345), Grey(), 2);
    EXPECT_EQ(greyAt(355), 0);
    auto isCovered = [] {
        Frame::Run(0.1);
        return Graphics::Capture().pixels[size_t(150 * 400 + 200) * 4] > 0;
    };
    player->Stop();
    EXPECT_FALSE(isCovered());
    player->Play();
    EXPECT_TRUE(isCovered());
    player->set_enabled(false);
    EXPECT_FALSE(isCovered());
}

TEST_F(VideoPlayerTest, TellsOfDamagedFiles) {
    WriteVideo(path);
    std::string whole = ReadFile(path).value();
    struct {
        const char* what;
        std::string content;
        bool isPlayable;
    } cases[] = {{"foreign", "this is no video", false},
                 {"empty", "", false},
                 {"only its beginning", whole.substr(0, 300), false},
                 {"cut in the middle", whole.substr(0, whole.size() / 2), true}};
    for (auto& c : cases) {
        WriteFile(path, c.content);
        error = "";
        testing::internal::CaptureStderr();
        player->set_url(path);
        Frame::Run(0.1, 15);
        std::string logged = testing::internal::GetCapturedStderr();
        EXPECT_EQ(error == "", c.isPlayable) << c.what;
        if (!c.isPlayable) EXPECT_THAT(logged, testing::HasSubstr(path)) << c.what;
        EXPECT_FALSE(player->isPlaying());
        player->set_url("");
    }
    player->set_url(path + ".missing");
    Frame::Run(0.1);
    EXPECT_NE(error, "");
}
