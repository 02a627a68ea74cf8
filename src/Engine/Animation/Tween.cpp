/*
 * Runs tweens and sequences from one shared pool of nodes, which handles address by index and
 * version, so that the handle of an ended tween finds nothing. Once a frame Tweens::Update frees
 * the ended nodes, adds the frame time to each playing root and sends it through Move and Show to
 * the driver's Apply; Settle then removes a finished tween or parks it. A sequence has no driver:
 * Show passes its time to MoveParts, which moves the parts with the same Move. Callbacks run in
 * the middle of these steps, so Move and MoveParts check after them whether their node is still
 * alive.
 */
#include "Engine/Animation/Tween.h"
#include <deque>

// Object pool: all tweens are nodes of one list and never move, so callbacks may create, kill or restart any of them.
// Ended nodes are freed at the start of the next frame, when no call can be inside them any more.

namespace Engine {

namespace Detail {

struct TweenNode {
    // Index belongs to the slot for good; Version grows each time the slot is taken, which tells
    // its tweens apart.
    uint32_t Index = 0, Version = 0;
    bool Dead = true;
    bool Root = true; // false: a part of a sequence, which moves it
    bool Playing = true, Unscaled = false, Keep = false;
    bool Begun = false;   // the start value has been read
    bool Started = false; // OnPlay has been called
    bool Completed = false;

    double Duration = 0; // of one loop
    double Delay = 0;
    int Loops = 1;
    ELoop LoopKind = ELoop::Restart;
    Engine::Ease Ease = Ease::OutQuad;
    float Strength = 0;
    Engine::Curve Curve;

    double Elapsed = 0; // since its start, including the delay
    int Loop = 0;       // index of the current loop
    std::unique_ptr<TweenDriver> Driver;

    // The parts of a sequence, sorted by time.
    struct Part {
        double At;
        uint32_t Index, Version; // handle of the tween; 0 for none
        std::function<void()> Call;
        bool Passed;
    };
    bool IsSequence = false;
    std::vector<Part> Parts;
    double Joined = 0; // start of the last appended part, for Join
    // The time inside the loop that MoveParts showed last. A smaller new time means that the
    // sequence runs backwards.
    double Local = 0;

    const void* Target = nullptr;
    std::function<bool()> Alive;
    std::function<void()> OnPlay, OnUpdate, OnStep, OnComplete, OnKill;
    std::vector<TweenWait*> Waiting;

    // Infinity keeps an endless tween from reaching its end in Move.
    double Total() const { return Loops < 0 ? std::numeric_limits<double>::infinity() : Duration * Loops; }
};

} // namespace Detail

namespace {

using Detail::TweenDriver;
using Detail::TweenNode;

std::deque<TweenNode> nodes;
// Ended nodes wait in `dead` with their contents intact until GiveBack clears them and moves their
// indices to `unused`. `running` may still hold dead nodes and parts of sequences, so its loops
// check for them.
std::vector<uint32_t> unused, dead, running;
int inside = 0; // nesting depth of calls that may be inside a node

struct Inside {
    Inside() { ++inside; }
    ~Inside() { --inside; }
};

// By value: the callback may replace itself.
void Call(std::function<void()> action) {
    if (action) action();
}

// Reuses a free slot or adds one to the deque, which leaves references to the other nodes valid.
// Raising the version makes all handles to the slot's former tween stale.
TweenNode& Take() {
    if (unused.empty()) {
        unused.push_back(static_cast<uint32_t>(nodes.size()));
        nodes.emplace_back().Index = unused.back();
    }
    uint32_t index = unused.back();
    unused.pop_back();
    running.push_back(index);
    nodes[index].Dead = false;
    ++nodes[index].Version; // version 0 is reserved for empty handles
    return nodes[index];
}

// A coroutine that continues may cancel another one that waits, which then removes itself from the list.
void Resume(TweenNode& node, bool cancel = false) {
    while (!node.Waiting.empty()) {
        Detail::TweenWait* first = node.Waiting.front();
        node.Waiting.erase(node.Waiting.begin());
        first->GoOn(cancel);
    }
}

// Null for a stale handle, and also for a node that has ended but isn't freed yet. An empty handle
// has version 0, which no taken node has.
TweenNode* Find(uint32_t index, uint32_t version) {
    return index < nodes.size() && nodes[index].Version == version && !nodes[index].Dead ? &nodes[index] : nullptr;
}

void Move(TweenNode& node, double time);
void End(TweenNode& node, bool orphaned = false);

bool Orphaned(const TweenNode& node) { return node.Alive && !node.Alive(); }

// The time that a part takes in its sequence.
double LengthOf(const TweenNode& node) { return node.Delay + node.Total(); }

// Brings all parts to the sequence time `to`. Forwards they are visited by rising start time,
// backwards by falling start time, so that callbacks run in the order in which their times are
// crossed.
void MoveParts(TweenNode& node, double to) {
    uint32_t version = node.Version;
    auto visit = [&](TweenNode::Part& part, bool back) {
        if (part.Call) {
            // Runs once per crossing, in both directions: forwards only if it hasn't passed yet,
            // backwards only if it has.
            if (part.Passed == back) {
                part.Passed = !back;
                part.Call();
            }
            return;
        }
        TweenNode* child = Find(part.Index, part.Version);
        if (!child) return;
        if (Orphaned(*child)) return End(*child, true);
        // For a part at 1 with a delay of 0.5 and a duration of 2, `length` is 2.5. Sequence time
        // 2 gives 1 here and moves the part to 0.5 after its delay; time 4 is clamped to 2.5, its
        // end.
        double length = LengthOf(*child), time = std::clamp(to - part.At, 0.0, length);
        // A finished part stays at its end, so it isn't applied again in each frame and can't
        // overwrite a later part that changes the same value.
        if (part.Passed && time == child->Elapsed) return;
        part.Passed = true;
        child->Elapsed = time;
        if (time >= length) {
            // Passes the total itself instead of time minus delay, so that rounding can't leave
            // the part just short of completion.
            Move(*child, child->Total());
        } else if (time >= child->Delay || child->Begun) {
            // A part still in its first delay isn't touched, since moving it would read its start
            // value too early. One that has begun is held at its start when time runs back into
            // the delay.
            Move(*child, std::max(time - child->Delay, 0.0));
        }
    };
    bool back = to < node.Local;
    node.Local = to;
    // A callback may end the sequence, or its current loop.
    auto gone = [&] { return node.Dead || node.Version != version; };
    if (back) {
        for (size_t i = node.Parts.size(); i-- > 0 && !gone();) {
            // Tween parts are visited again as long as they have passed, because they may still be
            // moving. A callback (version 0) counts only when `to` lies before it, not exactly on
            // it.
            if (node.Parts[i].Passed && (node.Parts[i].Version || node.Parts[i].At > to)) visit(node.Parts[i], true);
        }
    } else {
        for (size_t i = 0; i < node.Parts.size() && node.Parts[i].At <= to && !gone(); ++i) visit(node.Parts[i], false);
    }
}

// Applies the start state, without callbacks.
void Reset(TweenNode& node) {
    // Begun stays set: a second run uses the start value that the first one read.
    node.Started = node.Completed = false;
    node.Loop = 0;
    node.Elapsed = node.Local = 0;
    // Without a start value that has been read, Apply(0) would write a meaningless one.
    if (!node.Begun) return;
    // Last part first: when several parts change the same value, the start state of the earliest
    // one is applied last and remains.
    for (size_t i = node.Parts.size(); i-- > 0;) {
        node.Parts[i].Passed = false;
        if (TweenNode* child = Find(node.Parts[i].Index, node.Parts[i].Version)) Reset(*child);
    }
    if (node.Driver) node.Driver->Apply(0);
}

// Turns the time within the current loop into eased progress. A tween without a duration shows its
// end.
void Show(TweenNode& node, double inLoop) {
    float t = node.Duration > 0 ? static_cast<float>(inLoop / node.Duration) : 1;
    bool back = node.LoopKind == ELoop::Yoyo && node.Loop % 2 == 1;
    if (node.IsSequence && node.Ease == Ease::Linear && node.Curve.Keys.empty()) {
        // Skips the conversion to float, which could miss parts at the very end. In a backward
        // loop of a sequence of 2 seconds, 0.5 becomes 1.5.
        return MoveParts(node, back ? node.Duration - inLoop : inLoop); // the exact end time
    }
    // Mirrored before easing, so the way back retraces the same curve.
    if (back) t = 1 - t;
    float eased = node.Curve.Keys.empty() ? Evaluate(node.Ease, t, node.Strength) : node.Curve.Evaluate(t);
    if (node.IsSequence) {
        MoveParts(node, eased * node.Duration);
    } else {
        // Adds one whole range per finished loop: halfway through loop 2 with linear easing the
        // progress is 2.5.
        if (node.LoopKind == ELoop::Incremental) eased += static_cast<float>(node.Loop);
        node.Driver->Apply(eased);
    }
}

// Moves a tween to a time after its delay, through the ends of all loops in between.
void Move(TweenNode& node, double time) {
    uint32_t version = node.Version;
    auto gone = [&] { return node.Dead || node.Version != version; };
    Inside guard;
    // The start value is read before OnPlay, so a change made by that callback doesn't affect it.
    if (!std::exchange(node.Begun, true) && node.Driver) node.Driver->Begin();
    if (!std::exchange(node.Started, true)) Call(node.OnPlay);
    double total = node.Total();
    bool ends = time >= total;
    // With a duration of 0.5 and 4 loops, time 1.2 gives loop 2, and 0.2 remains for Show. The cap
    // keeps the result within int. An endless tween without a duration advances one loop per move.
    int loop = ends                ? std::max(node.Loops, 1) - 1
               : node.Duration > 0 ? static_cast<int>(std::min(time / node.Duration, 2e9))
                                   : node.Loop + 1;
    // Rounding in the division could otherwise give an index one past the last loop.
    if (node.Loops > 0) loop = std::min(loop, node.Loops - 1);
    while (node.Loop < loop && !gone()) {
        // A long frame passes many loops; only sequences need each of them.
        if (node.IsSequence) Show(node, node.Duration);
        if (gone()) return;
        // Each new loop starts from the start state with its callbacks armed again. Yoyo goes on
        // from the end state instead, and its callbacks run again on the way back.
        if (node.IsSequence && node.LoopKind != ELoop::Yoyo) {
            int at = node.Loop;
            double elapsed = node.Elapsed;
            Reset(node);
            // Reset has cleared these, but only the parts start anew. The sequence keeps its
            // position and doesn't call OnPlay again.
            node.Started = true;
            node.Loop = at;
            node.Elapsed = elapsed;
        }
        ++node.Loop;
        Call(node.OnStep);
    }
    if (gone()) return;
    node.Loop = loop;
    // Moved back from its end, as a part of a sequence can be: it may complete again.
    if (!ends) node.Completed = false;
    Show(node, ends                ? node.Duration
               : node.Duration > 0 ? std::clamp(time - loop * node.Duration, 0.0, node.Duration)
                                   : 0);
    if (gone()) return;
    if (node.OnUpdate) node.OnUpdate(); // in every frame, also when the value stays the same
    if (!ends || gone() || node.Completed) return;
    // Set before the callbacks, so that a call of Complete from one of them does nothing. The loop
    // above stops before the last loop, whose OnStep is called here.
    node.Completed = true;
    Call(node.OnStep);
    if (!gone()) Call(node.OnComplete);
}

// `orphaned`: the owner was destroyed. Callbacks may refer to it, so they aren't called.
void End(TweenNode& node, bool orphaned) {
    if (node.Dead) return;
    Inside guard;
    // Marked first: handles stop finding the node, and a Kill from one of the callbacks below
    // can't end it twice.
    node.Dead = true;
    dead.push_back(node.Index);
    for (size_t i = 0; i < node.Parts.size(); ++i) {
        // Parts end before their sequence, so their OnKill comes first. Until then even completed
        // parts stay alive, since the sequence may loop or rewind.
        if (TweenNode* child = Find(node.Parts[i].Index, node.Parts[i].Version)) End(*child, orphaned);
    }
    if (!orphaned) Call(node.OnKill);
    Resume(node, orphaned);
}

// After a move: a tween at its end is removed, or waits for a restart.
void Settle(TweenNode& node) {
    // A part is left alone here; its sequence decides when it ends.
    if (node.Dead || !node.Completed || !node.Root) return;
    if (!node.Keep) return End(node);
    node.Playing = false;
    Resume(node);
}

void Jump(TweenNode& node, double time) {
    node.Elapsed = node.Delay + time;
    Move(node, std::max(time, 0.0));
    Settle(node);
}

void GiveBack() {
    if (dead.empty() || inside > 0) return;
    // Has to happen before the indices become free. An index taken again while its old entry is
    // still here would be listed twice and move twice per frame.
    std::erase_if(running, [](uint32_t index) { return nodes[index].Dead || !nodes[index].Root; });
    // Destroying a tween's callbacks can end other tweens: those are freed in the next round.
    static std::vector<uint32_t> leaving;
    leaving.swap(dead);
    for (uint32_t index : leaving) {
        TweenNode old = std::exchange(nodes[index], {});
        nodes[index].Index = index;
        // Kept over the clearing, so that the next Take gives a version that no old handle has.
        nodes[index].Version = old.Version;
        unused.push_back(index);
    }
    leaving.clear();
}

} // namespace

Tween Tween::Create(float seconds, std::unique_ptr<TweenDriver> driver) {
    TweenNode& node = Take();
    node.Duration = std::max(seconds, 0.0f);
    node.Driver = std::move(driver);
    Tween tween;
    tween.index = node.Index;
    tween.version = node.Version;
    return tween;
}

TweenNode* Tween::Node() const { return Find(index, version); }

// Applies a change if the tween is still active. The result is a plain Tween even for a Sequence,
// so in a chain the parts come before such calls.
template<class F> Tween Tween::With(F&& change) const {
    if (TweenNode* node = Node()) change(*node);
    return *this;
}

Tween Tween::SetEase(Ease ease, float strength) const {
    return With([&](TweenNode& node) {
        node.Ease = ease;
        node.Strength = strength;
        // Show prefers a curve that has keys, so an old one would hide the new ease.
        node.Curve.Keys.clear();
    });
}
Tween Tween::SetEase(Curve curve) const {
    return With([&](TweenNode& node) { node.Curve = std::move(curve); });
}
Tween Tween::SetLoops(int count, ELoop kind) const {
    return With([&](TweenNode& node) {
        // Any negative count means endless, and 0 plays once.
        node.Loops = count < 0 ? -1 : std::max(count, 1);
        node.LoopKind = kind;
    });
}
Tween Tween::SetDelay(float seconds) const {
    return With([&](TweenNode& node) { node.Delay = std::max(seconds, 0.0f); });
}
Tween Tween::SetUnscaled(bool unscaled) const {
    return With([&](TweenNode& node) { node.Unscaled = unscaled; });
}
Tween Tween::SetKeep(bool keep) const {
    return With([&](TweenNode& node) { node.Keep = keep; });
}
Tween Tween::SetTarget(const void* target) const {
    return With([&](TweenNode& node) { node.Target = target; });
}
Tween Tween::SetAlive(std::function<bool()> alive) const {
    return With([&](TweenNode& node) { node.Alive = std::move(alive); });
}
Tween Tween::From() const {
    return With([](TweenNode& node) {
        if (!node.Driver) return;
        node.Driver->Flip();
        node.Driver->Apply(0);
    });
}
Tween Tween::OnPlay(std::function<void()> action) const {
    return With([&](TweenNode& node) { node.OnPlay = std::move(action); });
}
Tween Tween::OnUpdate(std::function<void()> action) const {
    return With([&](TweenNode& node) { node.OnUpdate = std::move(action); });
}
Tween Tween::OnStep(std::function<void()> action) const {
    return With([&](TweenNode& node) { node.OnStep = std::move(action); });
}
Tween Tween::OnComplete(std::function<void()> action) const {
    return With([&](TweenNode& node) { node.OnComplete = std::move(action); });
}
Tween Tween::OnKill(std::function<void()> action) const {
    return With([&](TweenNode& node) { node.OnKill = std::move(action); });
}

void Tween::Kill(bool complete) const {
    if (complete) Complete();
    // Looked up again, because Complete may already have removed it. What is left is a kept or
    // endless tween, or a part of a sequence.
    if (TweenNode* node = Node()) End(*node);
}
void Tween::Complete() const {
    TweenNode* node = Node();
    if (node && node->Loops >= 0 && !node->Completed) Jump(*node, node->Total());
}
void Tween::Pause() const {
    With([](TweenNode& node) { node.Playing = false; });
}
void Tween::Play() const {
    // A completed tween has to be rewound before it can play.
    With([](TweenNode& node) { node.Playing = !node.Completed; });
}
void Tween::Rewind(bool withDelay) const {
    With([&](TweenNode& node) {
        Reset(node);
        // Starting at Delay lets the next update move it at once.
        node.Elapsed = withDelay ? 0 : node.Delay;
        node.Playing = false;
    });
}
void Tween::Restart(bool withDelay) const {
    Rewind(withDelay);
    // Applying the start state runs the tween's setter, which may have killed it, hence the second
    // lookup.
    With([](TweenNode& node) { node.Playing = true; });
}

bool Tween::IsActive() const { return Node(); }
bool Tween::IsPlaying() const {
    TweenNode* node = Node();
    return node && node->Playing && !node->Completed;
}
bool Tween::IsComplete() const {
    TweenNode* node = Node();
    return node && node->Completed;
}
float Tween::Duration() const {
    TweenNode* node = Node();
    return node ? static_cast<float>(node->Total()) : 0;
}
float Tween::Elapsed() const {
    TweenNode* node = Node();
    return node ? static_cast<float>(std::clamp(node->Elapsed - node->Delay, 0.0, node->Total())) : 0;
}

namespace Detail {

TweenWait::~TweenWait() { Leave(); }

// Returns false when it wasn't waiting any more. An ending tween has to be checked as well, since it may be resuming
// others.
bool TweenWait::Leave() {
    if (tween.index >= nodes.size() || nodes[tween.index].Version != tween.version) return false;
    return std::erase(nodes[tween.index].Waiting, this) > 0;
}

// The coroutine goes on without suspending if it is cancelled or the tween has ended or is
// complete. await_suspend can therefore rely on an active node.
bool TweenWait::await_ready() {
    cancelled = IsCancelled();
    return cancelled || !tween.IsActive() || tween.IsComplete();
}

void TweenWait::await_suspend(std::coroutine_handle<> waiting) {
    task = waiting;
    tween.Node()->Waiting.push_back(this);
    Listen();
}

void TweenWait::GoOn(bool cancel) {
    cancelled = cancel;
    // This object lives in the frame of the coroutine and may be gone after the call, so nothing
    // may follow it.
    task.resume();
}

void TweenWait::OnCancel() {
    // If Resume has already taken it off the list, the coroutine is being continued and mustn't be
    // resumed a second time.
    if (Leave()) GoOn(true);
}

} // namespace Detail

Sequence Sequence::Create() {
    // Linear replaces the default OutQuad: parts run at their own pace, and Show can use the exact
    // time.
    Tween tween = Tween::Create(0, nullptr).SetEase(Ease::Linear);
    tween.Node()->IsSequence = true;
    Sequence sequence;
    static_cast<Tween&>(sequence) = tween;
    return sequence;
}

// The length of the part is read here, so a delay or loop count set later doesn't extend the
// sequence. With a duration of 1, a part of 1.2 seconds inserted at 0.5 extends it to 1.7.
Sequence Sequence::Insert(float at, Tween tween) const {
    TweenNode *node = Node(), *child = tween.Node();
    if (!node || !child || node == child) return *this;
    if (child->Loops < 0) child->Loops = 1; // an endless part would keep the sequence from ending
    child->Root = false;
    node->Duration = std::max(node->Duration, at + LengthOf(*child));
    // Parts with the same time keep the order in which they were added.
    auto place = std::upper_bound(node->Parts.begin(), node->Parts.end(), static_cast<double>(at),
                                  [](double time, const TweenNode::Part& part) { return time < part.At; });
    node->Parts.insert(place, {at, child->Index, child->Version, nullptr, false});
    return *this;
}
Sequence Sequence::Append(Tween tween) const {
    TweenNode* node = Node();
    if (!node) return *this;
    // Appending A (1 s) and B (2 s) and joining C (3 s) starts both B and C at 1. The sequence
    // then lasts 4 seconds, and the next append starts there.
    node->Joined = node->Duration;
    return Insert(static_cast<float>(node->Joined), tween);
}
Sequence Sequence::Join(Tween tween) const {
    TweenNode* node = Node();
    return node ? Insert(static_cast<float>(node->Joined), tween) : *this;
}
Sequence Sequence::AppendInterval(float seconds) const {
    if (TweenNode* node = Node()) {
        // A Join after this starts together with the pause. AppendCallback leaves Joined alone.
        node->Joined = node->Duration;
        node->Duration += std::max(seconds, 0.0f);
    }
    return *this;
}
Sequence Sequence::AppendCallback(std::function<void()> action) const {
    TweenNode* node = Node();
    return node ? InsertCallback(static_cast<float>(node->Duration), std::move(action)) : *this;
}
Sequence Sequence::InsertCallback(float at, std::function<void()> action) const {
    TweenNode* node = Node();
    if (!node || !action) return *this;
    node->Duration = std::max(node->Duration, static_cast<double>(at));
    auto place = std::upper_bound(node->Parts.begin(), node->Parts.end(), static_cast<double>(at),
                                  [](double time, const TweenNode::Part& part) { return time < part.At; });
    node->Parts.insert(place, {at, 0, 0, std::move(action), false});
    return *this;
}

void Tweens::Update(float delta, float unscaledDelta) {
    GiveBack();
    // Tweens created by callbacks of this frame start with the next one.
    size_t count = running.size();
    // Goes by index, since callbacks may add to the list while it is walked.
    for (size_t i = 0; i < std::min(count, running.size()); ++i) {
        TweenNode& node = nodes[running[i]];
        if (node.Dead || !node.Root) continue;
        if (Orphaned(node)) {
            End(node, true);
            continue;
        }
        if (!node.Playing || node.Completed) continue;
        node.Elapsed += node.Unscaled ? unscaledDelta : delta;
        if (node.Elapsed < node.Delay) continue;
        // The time beyond the delay isn't lost: with a delay of 0.3 and 0.33 elapsed, the tween
        // starts at 0.03.
        Move(node, node.Elapsed - node.Delay);
        Settle(node);
    }
}

int Tweens::Kill(const void* target, bool complete) {
    int count = 0;
    for (size_t i = 0; i < running.size(); ++i) {
        TweenNode& node = nodes[running[i]];
        // Parts aren't matched by their own target; they end with their sequence. A null target
        // matches the tweens that have none.
        if (node.Dead || !node.Root || node.Target != target) continue;
        Tween tween;
        tween.index = node.Index;
        tween.version = node.Version;
        tween.Kill(complete);
        ++count;
    }
    return count;
}

void Tweens::KillAll() {
    // The size is read anew each time, so tweens created by OnKill callbacks end too.
    for (size_t i = 0; i < running.size(); ++i) End(nodes[running[i]]);
    GiveBack();
}

int Tweens::Count() {
    return static_cast<int>(std::count_if(running.begin(), running.end(),
                                          [](uint32_t index) { return !nodes[index].Dead && nodes[index].Root; }));
}

} // namespace Engine
