/*
 * Turns the text of a controller into a graph that can be followed by index, and finds the clip
 * that a state plays. The two field types parse conditions and parameters; OnRead then needs both,
 * with the states, to replace names by indices and drop transitions that lead nowhere. An override
 * has no graph of its own: Graph goes down to the controller at the bottom, while Replace asks
 * from the top down.
 */
#include "platform/animation/controller.h"

#include <charconv>
#include <fmt/format.h>
#include <nlohmann/json.hpp>

namespace platform {
namespace {

using Json = nlohmann::ordered_json;

struct ConditionType final : FieldType {
    void Read(void* to, const Json& from, ReadContext& context) const override {
        if (!from.is_string() || !Parse(from.get_ref<const std::string&>(), *static_cast<AnimatorCondition*>(to)))
            context.Problem("expected a condition such as \"Speed > 0.1\", \"IsDead\" or \"!IsDead\"");
    }
    void Copy(void* to, const void* from, CopyContext&) const override {
        *static_cast<AnimatorCondition*>(to) = *static_cast<const AnimatorCondition*>(from);
    }

    // With a blank the text must be three words with single blanks between them: "Speed > 0.1"
    // gives the parameter "Speed", then ">" at index 5, which is Greater, then 0.1. Without one it
    // is all a name, so "Speed>0.1" passes here and is reported by OnRead as an unknown parameter.
    static bool Parse(std::string_view text, AnimatorCondition& condition) {
        if (auto blank = text.find(' '); blank != text.npos) {
            // In the order of AnimatorCondition::Test, as the index is cast to it.
            static constexpr std::string_view tests[] = {"<", "<=", "==", "!=", ">=", ">"};
            condition.parameter = text.substr(0, blank);
            text.remove_prefix(blank + 1);
            blank = text.find(' ');
            auto test = std::ranges::find(tests, text.substr(0, blank));
            if (blank == text.npos || test == std::end(tests)) return false;
            condition.test = static_cast<AnimatorCondition::Test>(test - tests);
            text.remove_prefix(blank + 1);
            // The number must reach to the end, so "0.1s" fails. An empty rest, as in "Speed > ",
            // would also count as read to its end and is ruled out separately.
            return std::from_chars(text.begin(), text.end(), condition.value).ptr == text.end() && !text.empty();
        }
        condition.test = text.starts_with('!') ? AnimatorCondition::Equal : AnimatorCondition::NotEqual; // to 0
        condition.parameter = text.starts_with('!') ? text.substr(1) : text;
        condition.value = 0;
        return !condition.parameter.empty();
    }
};

struct ParametersType final : FieldType {
    void Read(void* to, const Json& from, ReadContext& context) const override {
        auto& list = static_cast<AnimatorParameters*>(to)->list;
        // Cleared before the check, so a value of the wrong kind leaves no parameters from an
        // earlier read.
        list.clear();
        if (!from.is_object()) return context.Problem("expected names with their first values");
        for (auto& [name, value] : from.items()) {
            // Added before its value is looked at: one with an unusable value is reported but
            // stays in the list at 0, and conditions can still refer to it.
            auto& parameter = list.emplace_back();
            parameter.name = name;
            if (value.is_number()) parameter.value = value.get<float>();
            else if (value.is_boolean()) parameter.value = value.get<bool>();
            else if (value == "trigger") parameter.trigger = true;
            else context.Problem(fmt::format("{} is a number, true or false, or \"trigger\"", name));
        }
    }
    void Copy(void* to, const void* from, CopyContext&) const override {
        *static_cast<AnimatorParameters*>(to) = *static_cast<const AnimatorParameters*>(from);
    }
};

// Where a name occurs twice, the first one counts.
template <class List> int IndexOf(const List& list, std::string_view name) {
    for (size_t i = 0; i < list.size(); ++i)
        if (list[i].name == name) return static_cast<int>(i);
    return -1;
}

} // namespace

const FieldType& AnimatorCondition::GetFieldType() {
    // Never deleted, so the reference also holds while other statics are destroyed at exit.
    static const auto& type = *new ConditionType;
    return type;
}
const FieldType& AnimatorParameters::GetFieldType() {
    static const auto& type = *new ParametersType;
    return type;
}

int AnimatorLayer::Find(std::string_view state) const { return IndexOf(states, state); }
int AnimatorParameters::Find(std::string_view name) const { return IndexOf(list, name); }

void AnimatorController::OnRead(ReadContext& context) {
    // Reports a missing name and returns -1. For a state's speed parameter that is all that
    // happens; a transition is dropped for it below.
    auto parameter = [&](const std::string& name) {
        int index = parameters.Find(name);
        if (index < 0) context.Problem(fmt::format("no parameter \"{}\"", name));
        return index;
    };
    for (auto& layer : layers) {
        for (auto& name : layer.during)
            if (layers[0].Find(name) < 0) context.Problem(fmt::format("the first layer has no state \"{}\"", name));
        for (auto& state : layer.states)
            if (!state.speedParameter.empty()) parameter(state.speedParameter);
        for (auto& transition : layer.transitions) {
            transition.fromIndex = layer.Find(transition.from);
            transition.toIndex = layer.Find(transition.to);
            if (transition.toIndex < 0) context.Problem(fmt::format("no state \"{}\" to go to", transition.to));
            if (transition.fromIndex < 0 && !transition.from.empty())
                context.Problem(fmt::format("no state \"{}\" to come from", transition.from));
            for (auto& condition : transition.when) condition.index = parameter(condition.parameter);
        }
        // Afterwards the target and all condition indices are valid, and a fromIndex of -1 only
        // means "from every state". Without this, a transition from a misspelt "Idel" would look
        // just like that. The others keep their order, which decides between several that fit.
        std::erase_if(layer.transitions, [](auto& transition) {
            return transition.toIndex < 0 || (transition.fromIndex < 0 && !transition.from.empty()) ||
                   std::ranges::any_of(transition.when, [](auto& condition) { return condition.index < 0; });
        });
    }
}

std::shared_ptr<AnimatorController>
AnimatorController::MakeOverride(std::shared_ptr<const AnimatorController> original) {
    auto controller = std::make_shared<AnimatorController>();
    controller->original_ = std::move(original);
    return controller;
}

void AnimatorController::SetClip(std::string_view name, std::shared_ptr<const AnimationClip> clip) {
    // Removing the old entry first keeps one per name, and with no clip given it is all that is
    // needed to bring back the one below.
    std::erase_if(clips, [&](auto& entry) { return entry.name == name; });
    if (clip) clips.push_back({std::string(name), std::move(clip)});
}

const AnimatorController& AnimatorController::Graph() const { return original_ ? original_->Graph() : *this; }

// The outermost replacement wins: if an override and its original both replace "Idle", the
// override's clip is taken. An entry without a clip is passed over. The name stays the same all
// the way down, so a replacement is not itself replaced by its own name.
std::shared_ptr<const AnimationClip> AnimatorController::Replace(std::shared_ptr<const AnimationClip> clip,
                                                                 std::string_view name) const {
    for (auto& entry : clips)
        if (entry.name == name && entry.clip) return entry.clip;
    return original_ ? original_->Replace(std::move(clip), name) : clip;
}

std::shared_ptr<const AnimationClip> AnimatorController::ClipOf(const AnimatorState& state) const {
    auto clip = state.clip.get();
    // A state without a clip, or with a nameless one, goes by its own name, so an override can
    // give a clip to a state that had none.
    return Replace(clip, clip && !clip->name.empty() ? clip->name : state.name);
}

std::vector<std::shared_ptr<const AnimationClip>> AnimatorController::AllClips() const {
    std::vector<std::shared_ptr<const AnimationClip>> all;
    // The states come from the graph at the bottom, but ClipOf is asked here, so replacements of
    // this controller are included.
    for (auto& layer : Graph().layers)
        for (auto& state : layer.states)
            if (auto clip = ClipOf(state); clip && std::ranges::find(all, clip) == all.end()) all.push_back(clip);
    return all;
}

} // namespace platform

RECORD(platform::AnimatorState)
RECORD(platform::AnimatorTransition)
RECORD(platform::AnimatorLayer)
RECORD(platform::ClipOverride)
RECORD(platform::AnimatorController)
