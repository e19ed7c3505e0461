#include "engine/motion/ClipTracks.h"

#include <stdexcept>

#include "base/Numbers.h"
#include "engine/drawing/AnimationCurve.h"

namespace Orvane {

namespace {
    struct Keys {
        std::vector<float> times;
        std::vector<std::string> names;    // "root" or a bone
        std::vector<Vector3> values;       // pose after pose

        explicit Keys(const Value& poses, float length) {
            for (auto& pose : poses.list()) {
                float time = pose[0].ToFloat(-1);
                if (!(time >= 0) || time > length + 0.001f || (!times.empty() && time <= times.back()))
                    throw std::runtime_error("the pose at " + pose[0].ToText() + " s is out of order");
                if (times.empty())
                    for (auto& [name, value] : pose[1].map()) names.push_back(name);
                if (pose[1].size() != names.size()) Complain(time, "has other bones than the first");
                times.push_back(time);
                for (auto& name : names) values.push_back(Read(pose[1][name], name, time));
            }
            if (times.empty() || names.empty()) throw std::runtime_error("it has no poses");
        }

    private:
        [[noreturn]] static void Complain(float time, const std::string& what) {
            throw std::runtime_error("the pose at " + Value(time).ToText() + " s " + what);
        }
        static Vector3 Read(const Value& from, const std::string& name, float time) {
            Vector3 value;
            for (int i = 0; i < 3; ++i) {
                value[i] = from.size() == 3 && from[i].IsNumber() ? from[i].ToFloat() : NAN;
                if (!std::isfinite(value[i])) Complain(time, "has no three numbers for " + name);
            }
            return value;
        }
    };

    // The curve of one angle or place through all poses. A loop goes on behind its last pose with its second.
    class Curve {
    public:
        Curve(const Keys& keys, size_t track, int axis, bool isLoop) : mKeys(keys), mTrack(track), mAxis(axis) {
            size_t last = keys.times.size() - 1;
            mSlopes.resize(last + 1);
            for (size_t i = 1; i < last; ++i) mSlopes[i] = AnimationCurve::Slope(Secant(i - 1), Secant(i));
            if (isLoop && last > 0) mSlopes[0] = mSlopes[last] = AnimationCurve::Slope(Secant(last - 1), Secant(0));
        }
        float At(size_t key, float part) const {
            if (key + 1 >= mSlopes.size()) return Key(key);
            return AnimationCurve::Between(Key(key), mSlopes[key], Key(key + 1), mSlopes[key + 1],
                                           mKeys.times[key + 1] - mKeys.times[key], part);
        }

    private:
        float Key(size_t i) const { return mKeys.values[i * mKeys.names.size() + mTrack][mAxis]; }
        float Secant(size_t i) const { return (Key(i + 1) - Key(i)) / (mKeys.times[i + 1] - mKeys.times[i]); }
        const Keys& mKeys;
        size_t mTrack;
        int mAxis;
        std::vector<float> mSlopes;
    };
}

std::shared_ptr<const ClipTracks> ClipTracks::Read(const Value& poses, float length, bool isLoop) {
    Keys keys(poses, length);
    auto made = std::make_shared<ClipTracks>();
    made->mLength = length;
    made->mPoses = size_t(std::max(Round<int>(length * RATE), 1)) + 1;

    std::vector<std::pair<size_t, float>> places;    // of each pose between the keys
    for (size_t i = 0, key = 0; i < made->mPoses; ++i) {
        float time = length * float(i) / float(made->mPoses - 1);
        while (key + 1 < keys.times.size() && keys.times[key + 1] <= time) ++key;
        float width = key + 1 < keys.times.size() ? keys.times[key + 1] - keys.times[key] : 1;
        places.emplace_back(key, std::clamp((time - keys.times[key]) / width, 0.0f, 1.0f));
    }
    std::vector<std::vector<Vector3>> values;
    for (size_t track = 0; track < keys.names.size(); ++track) {
        std::vector<Vector3> all(made->mPoses);
        for (int axis = 0; axis < 3; ++axis) {
            Curve curve(keys, track, axis, isLoop);
            for (size_t i = 0; i < made->mPoses; ++i) all[i][axis] = curve.At(places[i].first, places[i].second);
        }
        if (keys.names[track] == "root") made->mPlaces = std::move(all);
        else {
            made->mTracks.push_back({keys.names[track], std::hash<std::string_view>()(keys.names[track])});
            values.push_back(std::move(all));
        }
    }
    for (size_t i = 0; i < made->mPoses; ++i) {
        for (size_t track = 0; track < values.size(); ++track) {
            Quaternion turn = FromEuler(values[track][i]);
            if (i > 0 && glm::dot(turn, made->mTurns[made->mTurns.size() - values.size()]) < 0) turn = -turn;
            made->mTurns.push_back(turn);
        }
    }
    return made;
}

ClipTracks::Moment ClipTracks::At(float time) const {
    float place = time > 0 ? std::min(time / mLength, 1.0f) * float(mPoses - 1) : 0;
    auto pose = size_t(place);
    return {pose, pose + 1 < mPoses ? place - float(pose) : 0};
}

}
