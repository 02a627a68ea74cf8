/*
 * Reads tracks of keys from text and applies them to a root object and those below it. Read adds
 * one channel per call; Show samples the channels at a time and writes each value to the object
 * that the path names. Move, scale and turn are relative to the pose that RestOf stores at first
 * use, so repeated calls do not add up. Play keys are events instead: they start when the time
 * passes them, which is why Show also takes the time shown before.
 */
#include "Engine/Animation/Motion.h"
#include "Engine/Animation/SkeletonView.h"
#include "Engine/Base/LineReader.h"

namespace Engine {

namespace {

// "1,2,3"; a single number is used for all three.
Vector3 ToVector(const LineReader& line, std::string_view text) {
    float numbers[3] = {};
    int count = 0;
    SplitText(text, ',', [&](std::string_view part) {
        if (count == 3) line.Fail("\"{0}\" has more than three numbers", text);
        numbers[count++] = line.ToNumber(part);
    });
    if (count == 1) return {numbers[0], numbers[0], numbers[0]};
    return {numbers[0], numbers[1], numbers[2]};
}

} // namespace

bool Motion::Read(LineReader& line) {
    constexpr std::string_view kinds[] = {"fade", "scale", "move", "turn", "show", "play"};
    // The position in `kinds` becomes the EKind, so both must have the same order. An unknown word
    // is left unread, so that the caller can report it or try something else.
    auto kind = std::find(std::begin(kinds), std::end(kinds), line.Peek());
    if (kind == std::end(kinds)) return false;
    line.Word();
    Channel channel;
    channel.Kind = static_cast<EKind>(kind - kinds);
    channel.Path = line.Word();
    // At least one key is read, so Show can rely on a first value.
    do {
        std::string_view key = line.Word();
        size_t colon = key.find(':');
        if (colon == std::string_view::npos) line.Fail("a key is written time:value, not \"{0}\"", key);
        float time = line.ToNumber(key.substr(0, colon));
        // Strictly rising times keep Show from dividing by 0 between two keys.
        if (!channel.Times.empty() && time <= channel.Times.back()) line.Fail("keys stand in order of time");
        channel.Times.push_back(time);
        std::string_view value = key.substr(colon + 1);
        if (channel.Kind == Play) {
            channel.Names.emplace_back(value);
        } else {
            Vector3 vector = ToVector(line, value);
            // ToVector copies a single number to all axes, but here it means z alone for a turn
            // and x alone for a move: `turn . 0:90` gives {0, 0, 90}.
            if (channel.Kind == Turn && value.find(',') == std::string_view::npos) vector.x = vector.y = 0;
            if (channel.Kind == Move && value.find(',') == std::string_view::npos) vector.y = vector.z = 0;
            channel.Values.push_back(vector);
        }
    } while (!line.AtEnd());
    Length = std::max(Length, channel.Times.back());
    Channels.push_back(std::move(channel));
    return true;
}

// The first call for an object must come before the player changes it, or the changed pose would
// count as rest. Use the reference at once: the next call may move the entries.
const MotionPlayer::Rest& MotionPlayer::RestOf(Object& object) {
    for (const Rest& rest : rests) {
        if (rest.Target.Get() == &object) return rest;
    }
    std::erase_if(rests, [](const Rest& rest) { return !rest.Target; });
    return rests.emplace_back(Rest{&object, object.LocalPosition(), object.LocalScale(), object.LocalEuler()});
}

void MotionPlayer::Show(Object& root, const Motion& motion, float time, float before, float weight) {
    for (const Motion::Channel& channel : motion.Channels) {
        Object* object = channel.Path == "." ? &root : root.Find(channel.Path);
        if (!object) continue;
        if (channel.Kind == Motion::Play) {
            auto* figure = object->Get<SkeletonView>();
            for (size_t i = 0; figure && i < channel.Times.size(); ++i) {
                // With `before` 0.4 and `time` 0.5, a key at 0.5 starts and one at 0.4 does not,
                // so consecutive calls start a key once.
                if (channel.Times[i] <= before || channel.Times[i] > time) continue;
                std::string_view name = channel.Names[i];
                bool loops = name.ends_with('+');
                if (loops) name.remove_suffix(1);
                figure->Animation().Set(0, name, loops)->MixDuration = 0.15f;
            }
            continue;
        }
        size_t next = static_cast<size_t>(std::upper_bound(channel.Times.begin(), channel.Times.end(), time) -
                                          channel.Times.begin());
        // The first value also holds before its key, and the last one after its key. Show channels
        // switch at their keys and are not interpolated.
        Vector3 value = channel.Values[next > 0 ? next - 1 : 0];
        if (channel.Kind != Motion::Show && next > 0 && next < channel.Times.size()) {
            float t = (time - channel.Times[next - 1]) / (channel.Times[next] - channel.Times[next - 1]);
            value = Lerp(value, channel.Values[next], t * t * (3 - 2 * t));
        }
        switch (channel.Kind) {
        case Motion::Fade:
            if (float* opacity = OpacityOf(*object)) *opacity = Lerp(*opacity, value.x, weight);
            break;
        case Motion::Scale:
            object->SetLocalScale(Lerp(object->LocalScale(), RestOf(*object).Scale * value, weight));
            break;
        case Motion::Move:
            object->SetLocalPosition(Lerp(object->LocalPosition(), RestOf(*object).Position + value, weight));
            break;
        case Motion::Turn: {
            Quaternion turn = Quaternion::Euler(RestOf(*object).Euler + value);
            object->SetLocalRotation(weight < 1 ? Slerp(object->LocalRotation(), turn, weight) : turn);
            break;
        }
        // The weight has no effect here: the object is switched at once, even while states blend.
        case Motion::Show: object->SetActive(value.x > 0); break;
        case Motion::Play: break;
        }
    }
}

// A float `Alpha` in any live component wins over colours, so the search goes on after a colour is
// found; among colours the first one wins. The field's type is compared before the cast, as a name
// alone does not tell it. Null when no field fits.
float* OpacityOf(Object& object) {
    float* found = nullptr;
    for (Component* component : object.Components()) {
        if (!component->IsAlive()) continue;
        const TypeInfo& type = component->Class().Fields();
        void* fields = component->Class().FieldsOf(*component);
        for (const FieldInfo& field : type.Fields) {
            if (field.Name == "Alpha" && field.Type().Key == KeyOf<float>())
                return static_cast<float*>(field.In(fields));
            bool color = (field.Name == "Color" || field.Name == "Tint") && field.Type().Key == KeyOf<Color>();
            if (color && !found) found = &static_cast<Color*>(field.In(fields))->a;
        }
    }
    return found;
}

} // namespace Engine
