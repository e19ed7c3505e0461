#include "engine/drawing/RecordingDevice.h"

#include "engine/system/Screen.h"

namespace Orvane {

RecordingDevice::Record& RecordingDevice::Add(Kind kind) {
    if (mIsComplete) Forget();
    mIsComplete = false;
    Record& record = mRecords.emplace_back();
    record.kind = kind;
    record.target = mTarget;
    record.isScreen = mIsScreen;
    return record;
}

void RecordingDevice::SetTarget(const RenderTarget& target) {
    const Resource* to = target.color ? target.color.get() : target.depth.get();
    if (mTarget.get() == to && mIsScreen == !to) return;
    mTarget = to;
    mIsScreen = !to;
    Add(TARGET);
}

void RecordingDevice::SetScissor(const std::optional<Rect>& pixels) {
    if (pixels == mScissor) return;
    mScissor = pixels;
    Add(SCISSOR).rect = pixels.value_or(Rect{});
}

void RecordingDevice::Clear(bool color, bool depth, const Color&) {
    Record& record = Add(CLEAR);
    record.color = color;
    record.depth = depth;
}

void RecordingDevice::Draw(const DrawCall& call) {
    Record& record = Add(DRAW);
    record.mesh = call.mesh;
    record.material = call.material;
    record.shader = call.shader;
    record.placement = call.instances[0].placement;
    record.instances = call.instances.size();
    record.pass = call.pass;
    record.firstCorner = mCorners.size();
    record.corners = call.quads.size();
    mCorners.insert(mCorners.end(), call.quads.begin(), call.quads.end());
}

std::span<StreamVertex> RecordingDevice::Stream(size_t quads) {
    mStream.resize(quads * 4);
    return mStream;
}

void RecordingDevice::CopyDepth(RenderTexture& target) { Add(COPY).mesh = &target; }
void RecordingDevice::CopyTexture(const Texture&, const Rect&, RenderTexture& target, int, int) {
    Add(COPY).mesh = &target;
}

Picture RecordingDevice::Read(const RenderTexture* source) {
    int width = source ? source->width() : Screen::width(), height = source ? source->height() : Screen::height();
    return {width, height, std::vector<uint8_t>(size_t(width) * size_t(height) * 4)};
}

void RecordingDevice::Present() { mIsComplete = true; }

std::string RecordingDevice::NameOf(const Ref<const Resource>& resource) {
    if (!resource) return "(gone)";
    return resource->name.empty() ? "#" + std::to_string(resource->id()) : resource->name;
}

std::string RecordingDevice::ShapeOf(const Record& record) {
    return record.corners ? std::to_string(record.corners / 4) + " quads" : NameOf(record.mesh);
}

std::vector<std::string> RecordingDevice::Lines() const {
    std::vector<std::string> lines;
    for (const Record& record : mRecords) {
        switch (record.kind) {
            case TARGET: lines.push_back("target " + (record.isScreen ? "screen" : NameOf(record.target))); break;
            case CLEAR:
                lines.push_back(std::string("clear") + (record.color ? " color" : "") + (record.depth ? " depth" : ""));
                break;
            case COPY: lines.push_back("copy to " + NameOf(record.mesh)); break;
            case SCISSOR: lines.push_back(record.rect.width > 0 ? "scissor" : "scissor off"); break;
            case DRAW:
                lines.push_back("draw " + ShapeOf(record) + " " + NameOf(record.shader) +
                                (record.instances > 1 ? " x" + std::to_string(record.instances) : ""));
        }
    }
    return lines;
}

std::vector<RecordingDevice::Drawn> RecordingDevice::Draws() const {
    std::vector<Drawn> draws;
    for (const Record& record : mRecords)
        if (record.kind == DRAW)
            draws.push_back({ShapeOf(record),
                             NameOf(record.material),
                             NameOf(record.shader),
                             record.isScreen ? "screen" : NameOf(record.target),
                             record.placement,
                             record.instances,
                             record.pass,
                             {mCorners.begin() + std::ptrdiff_t(record.firstCorner),
                              mCorners.begin() + std::ptrdiff_t(record.firstCorner + record.corners)}});
    return draws;
}

}
