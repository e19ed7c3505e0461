#include "engine/sound/VideoDecoder.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libavutil/opt.h>
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}

#include "engine/system/Http.h"

namespace Orvane {

namespace {
    constexpr int MAX_SIDE = 8192;

    void Check(int result, const char* doing) {
        if (result >= 0) return;
        char reason[AV_ERROR_MAX_STRING_SIZE];
        throw std::runtime_error(std::string(doing) + ": " + av_make_error_string(reason, sizeof reason, result));
    }
}

struct VideoDecoder::Parts {
    std::shared_ptr<const std::string> bytes;    // of a file in memory, with the place where it is read
    int64_t at = 0;
    AVIOContext* reader = nullptr;    // of these bytes, or of a file on the disk; null for a web address
    AVFormatContext* file = nullptr;
    decltype(AVFormatContext::io_open) openUrl = nullptr;    // libavformat's own, see OpenUrl
    AVCodecContext* video = nullptr;
    AVCodecContext* audio = nullptr;
    AVPacket* packet = av_packet_alloc();
    AVFrame* picture = av_frame_alloc();
    AVFrame* sound = av_frame_alloc();
    SwsContext* scaler = nullptr;
    SwrContext* resampler = nullptr;
    AVChannelLayout soundLayout{};    // what the resampler takes, with the next two
    int soundFormat = -1, soundRate = 0;
    int videoStream = -1, audioStream = -1;
    bool isAtEnd = false;
    std::vector<int16_t> samples;
    // The picture from its top, in rows of whole vectors: the scaler writes on to their end.
    std::vector<uint8_t> scaled;

    ~Parts() {
        swr_free(&resampler);
        av_channel_layout_uninit(&soundLayout);
        sws_freeContext(scaler);
        av_frame_free(&sound);
        av_frame_free(&picture);
        av_packet_free(&packet);
        avcodec_free_context(&audio);
        avcodec_free_context(&video);
        avformat_close_input(&file);
        if (!bytes) avio_closep(&reader);
        if (reader) av_freep(&reader->buffer);
        avio_context_free(&reader);
    }

    // libavformat's way to the bytes.
    void ReadFrom(std::shared_ptr<const std::string> memory) {
        constexpr int BUFFER = 1 << 15;
        bytes = std::move(memory);
        reader = avio_alloc_context(static_cast<uint8_t*>(av_malloc(BUFFER)), BUFFER, 0, this, Read, nullptr, Seek);
    }
    static int Read(void* data, uint8_t* to, int size) {
        auto& parts = *static_cast<Parts*>(data);
        int64_t count = std::min<int64_t>(size, int64_t(parts.bytes->size()) - parts.at);
        if (count <= 0) return AVERROR_EOF;
        memcpy(to, parts.bytes->data() + parts.at, size_t(count));
        parts.at += count;
        return int(count);
    }
    static int64_t Seek(void* data, int64_t offset, int from) {
        auto& parts = *static_cast<Parts*>(data);
        auto size = int64_t(parts.bytes->size());
        if (from & AVSEEK_SIZE) return size;
        from &= ~AVSEEK_FORCE;
        int64_t start = from == SEEK_SET ? 0 : from == SEEK_CUR ? parts.at : size;
        return parts.at = std::clamp<int64_t>(start + offset, 0, size);
    }
    // libavformat calls this for a web address and for those that its playlist names (not for those of an ffconcat list).
    // Without these options it would take any certificate, and wait forever for a silent server.
    static int OpenUrl(AVFormatContext* file, AVIOContext** to, const char* url, int flags, AVDictionary** options) {
        if (options) {
            av_dict_set(options, "tls_verify", "1", 0);
            av_dict_set(options, "rw_timeout", "60000000", 0);    // microseconds
        }
        return static_cast<Parts*>(file->opaque)->openUrl(file, to, url, flags, options);
    }
    bool IsHeard(const AVFrame& next) const {
        return next.format == soundFormat && next.sample_rate == soundRate &&
               av_channel_layout_compare(&next.ch_layout, &soundLayout) == 0;
    }
    AVCodecContext* Open(int stream) {
        const AVCodecParameters* parameters = file->streams[stream]->codecpar;
        const AVCodec* codec = avcodec_find_decoder(parameters->codec_id);
        AVCodecContext* context = codec ? avcodec_alloc_context3(codec) : nullptr;
        if (!context) return nullptr;
        context->thread_count = 2;
        context->max_pixels = int64_t(MAX_SIDE) * MAX_SIDE;
        if (avcodec_parameters_to_context(context, parameters) >= 0 && avcodec_open2(context, codec, nullptr) >= 0)
            return context;
        avcodec_free_context(&context);
        return nullptr;
    }
};

VideoDecoder::VideoDecoder(const std::string& url, const std::atomic<bool>& isStopped)
    : mParts(std::make_unique<Parts>()) {
    std::string path = Http::PathOf(url).value_or(url);
    bool isFile = path.find("://") == path.npos;
    if (isFile) Check(avio_open(&mParts->reader, ("file:" + path).c_str(), AVIO_FLAG_READ), "can not open it");
    Open(path, isFile ? "none" : "http,https,httpproxy,tcp,tls", isStopped);
}

VideoDecoder::VideoDecoder(std::shared_ptr<const std::string> file, const std::atomic<bool>& isStopped)
    : mParts(std::make_unique<Parts>()) {
    mParts->ReadFrom(std::move(file));
    Open("", "none", isStopped);
}

void VideoDecoder::Open(const std::string& url, const char* protocols, const std::atomic<bool>& isStopped) {
    Parts& parts = *mParts;
    parts.file = avformat_alloc_context();
    parts.file->pb = parts.reader;
    parts.file->opaque = &parts;
    parts.openUrl = std::exchange(parts.file->io_open, Parts::OpenUrl);
    parts.file->interrupt_callback = {
        [](void* stopped) { return int(static_cast<const std::atomic<bool>*>(stopped)->load()); },
        const_cast<std::atomic<bool>*>(&isStopped)};
    AVDictionary* options = nullptr;
    // What is opened may be a playlist: one in a file may name neither files nor addresses, one from the web no files.
    av_dict_set(&options, "protocol_whitelist", protocols, 0);
    int opened = avformat_open_input(&parts.file, url.c_str(), nullptr, &options);
    av_dict_free(&options);
    Check(opened, "can not open it");
    Check(avformat_find_stream_info(parts.file, nullptr), "can not read it");

    parts.videoStream = av_find_best_stream(parts.file, AVMEDIA_TYPE_VIDEO, -1, -1, nullptr, 0);
    if (parts.videoStream < 0 || !(parts.video = parts.Open(parts.videoStream)))
        throw std::runtime_error("it has no pictures that can be shown");
    parts.audioStream = av_find_best_stream(parts.file, AVMEDIA_TYPE_AUDIO, -1, parts.videoStream, nullptr, 0);
    if (parts.audioStream >= 0) parts.audio = parts.Open(parts.audioStream);
    for (unsigned i = 0; i < parts.file->nb_streams; ++i)
        mAudioTracks += parts.file->streams[i]->codecpar->codec_type == AVMEDIA_TYPE_AUDIO;

    const AVStream* stream = parts.file->streams[parts.videoStream];
    if (double rate = av_q2d(av_guess_frame_rate(parts.file, const_cast<AVStream*>(stream), nullptr));
        rate > 0 && rate < 1000)
        mFrameRate = rate;
    if (parts.file->duration > 0) mLength = double(parts.file->duration) / AV_TIME_BASE;
}

VideoDecoder::~VideoDecoder() = default;

// Reads on in the file until there is a picture.
bool VideoDecoder::Decode() {
    Parts& parts = *mParts;
    while (avcodec_receive_frame(parts.video, parts.picture) < 0) {
        if (parts.isAtEnd) return false;
        if (av_read_frame(parts.file, parts.packet) < 0) {
            parts.isAtEnd = true;
            avcodec_send_packet(parts.video, nullptr);    // the end: the decoder gives out its last pictures
            continue;
        }
        if (parts.packet->stream_index == parts.videoStream) avcodec_send_packet(parts.video, parts.packet);
        else if (parts.audio && parts.packet->stream_index == parts.audioStream &&
                 avcodec_send_packet(parts.audio, parts.packet) >= 0)
            ReadSound();
        av_packet_unref(parts.packet);
    }
    return true;
}

void VideoDecoder::ReadSound() {
    Parts& parts = *mParts;
    while (avcodec_receive_frame(parts.audio, parts.sound) >= 0) {
        AVFrame& sound = *parts.sound;
        if (!parts.IsHeard(sound)) swr_free(&parts.resampler);    // it goes from stereo to mono, say
        if (!parts.resampler) {
            AVChannelLayout stereo;
            av_channel_layout_default(&stereo, 2);
            if (swr_alloc_set_opts2(&parts.resampler, &stereo, AV_SAMPLE_FMT_S16, SOUND_RATE, &sound.ch_layout,
                                    AVSampleFormat(sound.format), sound.sample_rate, 0, nullptr) < 0 ||
                swr_init(parts.resampler) < 0) {
                swr_free(&parts.resampler);
                continue;
            }
            parts.soundFormat = sound.format;
            parts.soundRate = sound.sample_rate;
            av_channel_layout_copy(&parts.soundLayout, &sound.ch_layout);
        }
        size_t before = parts.samples.size();
        int room = swr_get_out_samples(parts.resampler, sound.nb_samples);
        if (room <= 0) continue;
        parts.samples.resize(before + size_t(room) * 2);
        uint8_t* target = reinterpret_cast<uint8_t*>(&parts.samples[before]);
        int made = swr_convert(parts.resampler, &target, room, const_cast<const uint8_t**>(sound.extended_data),
                               sound.nb_samples);
        parts.samples.resize(before + size_t(std::max(made, 0)) * 2);
    }
}

bool VideoDecoder::Read(VideoFrame& frame) {
    Parts& parts = *mParts;
    if (!Decode()) return false;
    const AVFrame& picture = *parts.picture;
    if (picture.width < 1 || picture.height < 1 || picture.width > MAX_SIDE || picture.height > MAX_SIDE)
        throw std::runtime_error("its pictures are too large");
    const AVStream* stream = parts.file->streams[parts.videoStream];
    int64_t start = stream->start_time == AV_NOPTS_VALUE ? 0 : stream->start_time;
    if (picture.best_effort_timestamp != AV_NOPTS_VALUE)
        frame.time = double(picture.best_effort_timestamp - start) * av_q2d(stream->time_base);
    frame.width = picture.width;
    frame.height = picture.height;
    frame.pixels.resize(size_t(frame.width) * size_t(frame.height));

    parts.scaler =
        sws_getCachedContext(parts.scaler, frame.width, frame.height, AVPixelFormat(picture.format), frame.width,
                             frame.height, AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr, nullptr, nullptr);
    if (!parts.scaler) throw std::runtime_error("its pictures are of an unknown kind");
    const size_t width = size_t(frame.width) * 4, stride = (width + 63) / 64 * 64 + 64;
    parts.scaled.resize(stride * size_t(frame.height));
    uint8_t* rows[4] = {parts.scaled.data(), nullptr, nullptr, nullptr};
    int strides[4] = {int(stride), 0, 0, 0};
    sws_scale(parts.scaler, picture.data, picture.linesize, 0, frame.height, rows, strides);
    uint8_t* target = reinterpret_cast<uint8_t*>(frame.pixels.data());    // whose first row is the lowest
    for (size_t y = size_t(frame.height); y-- > 0; target += width) memcpy(target, &parts.scaled[y * stride], width);
    std::swap(frame.sound, parts.samples);
    parts.samples.clear();
    return true;
}

void VideoDecoder::Rewind() {
    Parts& parts = *mParts;
    av_seek_frame(parts.file, parts.videoStream, 0, AVSEEK_FLAG_BACKWARD);
    avcodec_flush_buffers(parts.video);
    if (parts.audio) avcodec_flush_buffers(parts.audio);
    parts.samples.clear();
    parts.isAtEnd = false;
}

}
