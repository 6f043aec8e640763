/*
 * Plays animations on a game object: Animator runs layers of states from a controller's graph,
 * Animation a single clip. In each frame OnAnimate moves the playheads on, calls the methods named
 * by the clips' events and then writes the pose. Animator's working state is built by Prepare when
 * first needed and dropped by OnDeactivate, so calls on an inactive object find no layers. An
 * event may stop or redirect the very player that is calling it, which is why counters are
 * compared around those calls.
 */
#include "platform/animation/animator.h"

#include <cmath>

#include "platform/core/log.h"
#include "platform/core/time.h"

namespace platform {

// ---- the controller

void Animator::SetController(std::shared_ptr<const AnimatorController> next) {
    controller = next;
    if (!current_) return; // taken up when it is first needed
    // A controller with the same graph only exchanges clips, so states and parameters stay.
    // Another graph drops everything, and the next Prepare starts afresh.
    if (!next || &next->Graph() != graph_) {
        OnDeactivate();
        return;
    }
    current_ = std::move(next);
    for (size_t i = 0; i < layers_.size(); ++i) {
        auto& layer = layers_[i];
        if (layer.state < 0) continue;
        auto clip = current_->ClipOf(graph_->layers[i].states[layer.state]);
        if (clip == layer.playhead.clip()) continue;
        // The position carries over as a fraction: halfway through a clip of 2 seconds becomes 1.5
        // seconds into one of 3.
        layer.playhead = Playhead(clip, layer.playhead.NormalizedTime());
        ++layer.entries;
    }
    stale_ = true;
}

void Animator::OnDeactivate() {
    current_ = nullptr;
    graph_ = nullptr;
    parameters_.clear();
    layers_.clear();
    // Tells a RunEvents further up the call stack that its layer no longer exists.
    ++restarts_;
    stale_ = true;
}

const AnimatorController* Animator::Prepare() {
    if (graph_) return graph_;
    auto object = gameObject();
    if (!object || !object->activeInHierarchy() || !controller) return nullptr;
    current_ = controller;
    // A bare pointer, so current_ is held beside it and both are cleared together. Not being null,
    // it also marks the animator as prepared.
    graph_ = &current_->Graph();
    for (auto& parameter : graph_->parameters.list) parameters_.push_back(parameter.value);
    layers_.resize(graph_->layers.size());
    for (size_t i = 0; i < layers_.size(); ++i)
        if (!graph_->layers[i].states.empty()) Enter(i, 0, 0, false);
    return graph_;
}

// ---- states

Animator::Layer* Animator::At(int layer) {
    Prepare();
    return layer >= 0 && static_cast<size_t>(layer) < layers_.size() ? &layers_[layer] : nullptr;
}

void Animator::Play(std::string_view state, int layer, float normalizedTime) {
    if (!At(layer)) return;
    int found = graph_->layers[layer].Find(state);
    if (found >= 0) Enter(layer, found, normalizedTime, false);
    else log::Warning("{}: the animator has no state \"{}\"", gameObject()->name(), state);
}

const std::string& Animator::CurrentState(int layer) {
    static const std::string none;
    auto* at = At(layer);
    return at && at->state >= 0 ? graph_->layers[layer].states[at->state].name : none;
}

float Animator::NormalizedTime(int layer) {
    auto* at = At(layer);
    return at ? at->playhead.NormalizedTime() : 0;
}

bool Animator::InTransition(int layer) {
    auto* at = At(layer);
    return at && at->byTransition && at->pose.blend < 1;
}

void Animator::Enter(size_t index, int state, float normalizedTime, bool byTransition) {
    auto& layer = layers_[index];
    auto& to = graph_->layers[index].states[state];
    bool first = layer.state < 0;
    layer.state = state;
    layer.playhead = Playhead(current_->ClipOf(to), normalizedTime);
    layer.byTransition = byTransition;
    layer.blended = 0;
    // Fades in only from an earlier state with a pose already made, and only when the new state
    // has a blend time and begins at its start. Otherwise it counts in full at once.
    layer.pose.blend = to.blend > 0 && !first && pose_ && normalizedTime <= 0 ? 0 : 1;
    if (layer.pose.blend < 1) pose_->Hold(layer.pose);
    // Goes up even when the same state is entered again, so RunEvents notices a restart too.
    ++layer.entries;
    stale_ = true;
}

// ---- parameters

bool Animator::HasParameter(std::string_view name) {
    // Asks the controller rather than the prepared graph, so it answers for an inactive object as
    // well.
    return controller && controller->Graph().parameters.Find(name) >= 0;
}

// Without effect on an inactive object. Values last until the next deactivation, after which
// Prepare takes the graph's own again.
void Animator::SetFloat(std::string_view name, float value) {
    if (!Prepare()) return;
    if (int index = graph_->parameters.Find(name); index >= 0) parameters_[index] = value;
}

float Animator::GetFloat(std::string_view name) {
    int index = Prepare() ? graph_->parameters.Find(name) : -1;
    return index >= 0 ? parameters_[index] : 0;
}

// ---- running

float Animator::Rate(const AnimatorState& state) const {
    int factor = state.speedParameter.empty() ? -1 : graph_->parameters.Find(state.speedParameter);
    // Never negative, so clips don't run backwards. A speed of 2 with a parameter at 0.5 gives 1;
    // a parameter that isn't found counts as 1.
    return std::max(0.0f, state.speed * (factor >= 0 ? parameters_[factor] : 1));
}

bool Animator::Fits(const AnimatorTransition& transition) const {
    // True for an empty list, so a transition without conditions depends on its exit time alone.
    return std::ranges::all_of(transition.when, [&](auto& condition) {
        float value = parameters_[condition.index];
        switch (condition.test) {
        case AnimatorCondition::Less: return value < condition.value;
        case AnimatorCondition::LessEqual: return value <= condition.value;
        case AnimatorCondition::Equal: return value == condition.value;
        case AnimatorCondition::NotEqual: return value != condition.value;
        case AnimatorCondition::GreaterEqual: return value >= condition.value;
        default: return value > condition.value;
        }
    });
}

bool Animator::IsTrigger(const AnimatorCondition& condition) const {
    return graph_->parameters.list[condition.index].trigger;
}

// The transition to take now. When another one only waits for its time, `wait` is how long, in normalised time.
const AnimatorTransition* Animator::FindTransition(size_t index, std::optional<float>& wait) const {
    auto& layer = layers_[index];
    float now = layer.playhead.NormalizedTime();
    for (auto& transition : graph_->layers[index].transitions) {
        bool fromEvery = transition.fromIndex < 0;
        if (!fromEvery && transition.fromIndex != layer.state) continue;
        bool restarts = std::ranges::any_of(transition.when, [&](auto& condition) { return IsTrigger(condition); });
        // While its conditions hold, such a transition would restart its own state again and
        // again. A trigger may do so, since Advance resets it when it is taken.
        if (fromEvery && transition.toIndex == layer.state && !restarts) continue;
        if (!Fits(transition)) continue;
        // The tolerance absorbs rounding after Advance has stepped right up to the exit time.
        if (now >= transition.exitTime - 1e-4f) return &transition;
        // At 0.6 with an exit time of 0.9 the wait is 0.3, and the shortest one counts. A playhead
        // that is over gets no further, so it waits for nothing.
        if (!layer.playhead.Over()) wait = std::min(wait.value_or(INFINITY), transition.exitTime - now);
    }
    return nullptr;
}

// A layer with a `during` list rests in its state 0 unless layer 0 is in one of the states listed.
bool Animator::Rests(size_t index) const {
    auto& during = graph_->layers[index].during;
    if (during.empty()) return false;
    return layers_[0].state < 0 ||
           std::ranges::find(during, graph_->layers[0].states[layers_[0].state].name) == during.end();
}

void Animator::Advance(size_t index, double seconds) {
    bool rests = Rests(index);
    if (rests && layers_[index].state != 0) Enter(index, 0, 0, true);
    for (int changes = 0; changes < 8; ++changes) { // a circle of transitions goes on in the next frame
        std::optional<float> wait;
        if (auto* transition = rests ? nullptr : FindTransition(index, wait)) {
            for (auto& condition : transition->when)
                if (IsTrigger(condition)) parameters_[condition.index] = 0;
            Enter(index, transition->toIndex, 0, true);
            continue;
        }
        auto& layer = layers_[index];
        auto& state = graph_->layers[index].states[layer.state];
        double rate = Rate(state), step = seconds;
        // Stops the step at the exit time, so the rest of the frame goes to the next state. A wait
        // of 0.3 in a clip of 2 seconds at rate 1.5 takes 0.4 seconds of the frame.
        if (wait && rate > 0) step = std::min(step, *wait * layer.playhead.Length() / rate);
        seconds -= step;
        layer.blended += static_cast<float>(step);
        // Enter begins below 1 only with a positive blend time, so this never divides by zero. The
        // fade follows the frame's time, not the state's rate.
        if (layer.pose.blend < 1) layer.pose.blend = std::min(layer.blended / state.blend, 1.0f);
        if (!RunEvents(layer, step * rate) || seconds <= 0) return;
    }
}

// False when an event led elsewhere: what is left of the state and of the frame is dropped.
bool Animator::RunEvents(Layer& layer, double seconds) {
    auto clip = layer.playhead.clip(); // outlives its events
    while (auto* event = layer.playhead.Advance(seconds)) {
        auto restarts = restarts_, entries = layer.entries;
        CallMethods(*gameObject(), event->call);
        // restarts_ comes before the entries: after a reset `layer` refers to a destroyed element
        // and must not be read.
        if (!Alive() || restarts_ != restarts || layer.entries != entries) return false;
    }
    return true;
}

void Animator::OnAnimate() {
    if (!Prepare()) return;
    double seconds = static_cast<double>(unscaled ? time::UnscaledDelta() : time::Delta()) * std::max(speed, 0.0f);
    if (seconds > 0) {
        for (size_t i = 0; i < layers_.size(); ++i) {
            if (layers_[i].state < 0) continue;
            // Looked at before the step, so the frame in which a clip or a fade ends still writes
            // its last pose.
            stale_ |= !layers_[i].playhead.Over() || layers_[i].pose.blend < 1;
            Advance(i, seconds);
            if (!Alive() || !graph_) return; // destroyed or switched off by one of its events
        }
    }
    if (!stale_) return;
    stale_ = false;
    if (!pose_) pose_ = std::make_unique<Pose>(transform());
    pose_->Begin();
    for (auto& layer : layers_) {
        layer.pose.clip = layer.playhead.clip();
        layer.pose.seconds = layer.playhead.Seconds();
        pose_->Apply(layer.pose);
    }
    pose_->Write();
}

// ---- the player of single clips

void Animation::Play() {
    playhead_ = Playhead(clip);
    playing_ = playhead_.clip() && gameObject()->activeInHierarchy();
    // Lets OnAnimate notice that one of its events has started the clip anew.
    ++plays_;
}

void Animation::Stop() {
    playing_ = false;
    ++plays_;
}

void Animation::OnEnable() {
    if (playAutomatically) Play();
}

void Animation::OnAnimate() {
    if (!playing_) return;
    auto playing = playhead_.clip(); // outlives its events
    double seconds = time::Delta();
    while (auto* event = playhead_.Advance(seconds)) {
        auto before = plays_;
        CallMethods(*gameObject(), event->call);
        if (!Alive() || plays_ != before || !playing_) return;
    }
    if (!pose_) pose_ = std::make_unique<Pose>(transform());
    pose_->Show(playhead_.clip(), playhead_.Seconds());
    // After the pose is shown, so the clip's end is still written once before playing stops.
    playing_ = !playhead_.Over();
}

} // namespace platform

RECORD(platform::Animator)
RECORD(platform::Animation)
