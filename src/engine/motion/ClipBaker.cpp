#include "engine/motion/ClipBaker.h"

#include <glm/gtc/matrix_access.hpp>

#include "base/Numbers.h"
#include "engine/motion/ClipTracks.h"
#include "engine/motion/Skeleton.h"
#include "engine/system/Background.h"

namespace Orvane {

namespace {
    // A copy of the objects from the model down to the bones of a mesh, for use on another thread.
    struct Tree {
        struct Node {
            std::string name;
            int parent;    // before it in the list; -1: the model itself
            Vector3 place, scale;
            Quaternion turn;
        };
        std::vector<Node> nodes;
        std::vector<int> bones;    // the node of each bone of the mesh; -1: it stands as the model
        std::vector<Matrix4> bindPoses;

        Tree(const Mesh& mesh, const std::vector<Ref<Transform>>& from, const Transform& model)
            : bindPoses(mesh.bindPoses()) {
            std::vector<const Transform*> known;
            for (size_t i = 0; i < bindPoses.size(); ++i)
                bones.push_back(i < from.size() ? Add(from[i].get(), model, known) : -1);
        }

        void Pose(const ClipTracks& tracks, float time, std::vector<Matrix4>& poses) const {
            auto at = tracks.At(time);
            std::vector<Matrix4> places;
            for (auto& node : nodes) {
                Vector3 place = node.place;
                Quaternion turn = node.turn;
                for (size_t i = 0; i < tracks.tracks().size(); ++i)
                    if (tracks.tracks()[i].bone == node.name) turn = glm::normalize(tracks.Turn(i, at));
                if (tracks.movesRoot() && node.name == ClipTracks::ROOT) place += tracks.Place(at);
                Matrix4 local = Trs(place, turn, node.scale);
                places.push_back(node.parent < 0 ? local : places[size_t(node.parent)] * local);
            }
            for (size_t i = 0; i < bones.size(); ++i)
                poses.push_back(bones[i] < 0 ? Matrix4(1) : places[size_t(bones[i])] * bindPoses[i]);
        }

    private:
        int Add(const Transform* bone, const Transform& model, std::vector<const Transform*>& known) {
            if (!bone || bone == &model) return -1;
            auto found = std::find(known.begin(), known.end(), bone);
            if (found != known.end()) return int(found - known.begin());
            int parent = Add(bone->parent(), model, known);
            auto rest = Skeleton::RestOf(*bone);
            known.push_back(bone);
            nodes.push_back({bone->object().name, parent, rest.place, bone->localScale(), rest.turn});
            return int(nodes.size() - 1);
        }
    };

    struct Part {
        std::shared_ptr<const ClipTracks> tracks;
        BakedClips::Clip clip;
    };

    bool IsMoving(const Asset<AnimationClip>& clip) { return clip && clip->tracks(); }

    std::vector<Matrix4> PoseAll(const Tree& tree, const std::vector<Part>& parts) {
        std::vector<Matrix4> poses;
        for (auto& [tracks, clip] : parts) {
            // A loop's last frame leads to its first; others end with their last pose.
            int steps = clip.wrapMode == WrapMode::Loop ? clip.frames : std::max(clip.frames - 1, 1);
            for (int i = 0; i < clip.frames; ++i) tree.Pose(*tracks, clip.length * float(i) / float(steps), poses);
        }
        return poses;
    }

    std::shared_ptr<Texture2D> Paint(const std::vector<Matrix4>& poses) {
        constexpr size_t WIDTH = 1024;
        std::vector<Vector4> pixels;
        pixels.reserve(poses.size() * 3 + WIDTH);
        for (auto& pose : poses)
            for (int row = 0; row < 3; ++row) pixels.push_back(glm::row(pose, row));
        auto height = int((pixels.size() + WIDTH - 1) / WIDTH);
        if (height == 0 || height > Texture2D::MAX_SIDE) throw std::runtime_error("these motions fit no texture");
        pixels.resize(WIDTH * size_t(height));
        auto texture = Make<Texture2D>(int(WIDTH), height, PixelFormat::RgbaFloat);
        texture->filter = Filter::Point;
        texture->wrap = Wrap::Clamp;
        texture->SetVectors(0, 0, int(WIDTH), height, pixels);
        texture->Apply();
        return texture;
    }
}

std::vector<BakedClips::Clip> ClipBaker::Plan(const std::vector<Asset<AnimationClip>>& clips, int bones) {
    std::vector<BakedClips::Clip> plan;
    int pixels = 0;
    for (auto& clip : clips) {
        if (!IsMoving(clip)) continue;
        int frames = std::max(Round<int>(clip->length * ClipTracks::RATE), 1);
        plan.push_back({clip->name, clip->length, clip->wrapMode, frames, pixels});
        pixels += frames * bones * 3;
    }
    return plan;
}

Task<BakedClips> ClipBaker::Bake(Asset<Mesh> mesh, std::vector<Ref<Transform>> bones,
                                 std::vector<Asset<AnimationClip>> clips, Ref<Transform> model) {
    BakedClips baked;
    if (!mesh || !model) co_return baked;
    Tree tree(*mesh, bones, *model);
    baked.bones = int(tree.bones.size());
    baked.clips = Plan(clips, baked.bones);
    std::vector<Part> parts;
    for (auto& clip : clips)
        if (IsMoving(clip)) parts.push_back({clip->tracks(), baked.clips[parts.size()]});
    baked.poses =
        co_await Background([tree = std::move(tree), parts = std::move(parts)] { return PoseAll(tree, parts); });
    if (!baked.poses.empty()) baked.texture = Paint(baked.poses);
    co_return baked;
}

}
