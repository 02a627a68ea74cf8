/*
 * Changes scene objects for a tutorial step: shows or hides them, raises them above a dark
 * overlay, puts a spotlight on them, blocks their buttons and attaches effects.
 * SetObjectStateSystem finds an object by its path, applies the wanted flags and stores the change
 * in CachedObjectStates, one entry per path. When the step of a temporary change has ended, or
 * another state is wanted for the path, Undo reverses the stored change. Temporary changes whose
 * object doesn't exist yet wait in awaited and are tried again. UIObjectSpawnerInfo is itself an
 * effect, which spawns an object on its target and starts further effects there.
 */
#include "Foundation/TutorialSystem/ObjectStates.h"

#include "Engine/Async/Timers.h"
#include "Engine/Base/Log.h"
#include "Engine/UI/Button.h"
#include "Engine/UI/Groups.h"
#include "Engine/UI/LayoutGroup.h"
#include "Foundation/TutorialSystem/StepHolds.h"
#include "Foundation/TutorialSystem/Steps.h"
#include "Foundation/TutorialSystem/TutorialObjectCollection.h"
#include "Kit/UIModule/RootUICanvas.h"
#include "Kit/UIModule/ScreenManager.h"
#include "Kit/Utilities/ObjectPoolManager.h"

namespace Foundation {

// ---- Spawned objects

Object* UIObjectSpawnerInfo::Spawn(Object& target) const {
    // A failed spawn is logged and the step goes on without the object, so callers have to expect
    // null.
    try {
        Object& spawned = ObjectPoolManager::Instance().Spawn(ObjectAddressablePath, &target);
        if (IsFistSiblingInTransform)
            spawned.SetAsFirst();
        else
            spawned.SetAsLast();
        auto& rect = UIUtilities::SetAnchor(spawned.Require<RectTransform>(), Anchor);
        rect.AnchoredPosition = Offset;
        spawned.SetLocalEuler(Rotation);
        spawned.SetLocalScale({ScaleFactor.x, ScaleFactor.y, 1});
        return &spawned;
    } catch (const std::exception& error) {
        Log::Error("A step can't show {0}: {1}", ObjectAddressablePath, error.what());
        return nullptr;
    }
}

Task<> UIObjectSpawnerInfo::Initialize(Object& target) {
    // Removes the object of an earlier call, whose pointer would be overwritten in the next line.
    Cleanup();
    LoadedObject = Spawn(target);
    const Ref<Object> spawned = LoadedObject; // may be recycled while one of the effects starts
    for (const auto& effect : Effects) {
        // Each effect is awaited, and meanwhile Cleanup or a second Initialize may have replaced
        // LoadedObject. The remaining effects are then not started. A failed spawn ends here too.
        if (!spawned || LoadedObject != spawned) break;
        co_await effect->Initialize(*spawned);
    }
}

void UIObjectSpawnerInfo::Cleanup() {
    if (Object* loaded = std::exchange(LoadedObject, nullptr)) Recycle(*loaded);
    for (const auto& effect : Effects) effect->Cleanup();
}

// ---- Raised above the overlay

GameObjectWrapper::GameObjectWrapper(Object& object)
    : value(object), originParent(object.Parent()), originSiblingIndex(object.SiblingIndex()),
      originLocalPos(object.LocalPosition()), originLocalScale(object.LocalScale()),
      originLocalRot(object.LocalRotation()) {}

void GameObjectWrapper::SetNewParent(Object& parent) {
    auto* rect = value->Get<RectTransform>();
    // Measured before the move, because the size of a stretched rect depends on its parent.
    const Vector2 size = rect ? rect->Size() : Vector2();
    value->SetParent(&parent, Keep::World);
    value->SetAsLast();
    // Only a layout group closes the gap that the object leaves. Elsewhere the siblings stay where
    // they are and no substitute is needed.
    if (!rect || !originParent || !originParent->IsActive() || !originParent->Get<LayoutGroup>()) return;
    rect->SetSize(size);

    // An empty object with the same size, scale and layout settings takes the old place, so the
    // neighbours don't shift while the object is raised.
    Object& gap = Object::Create(value->Name + "_", originParent);
    gap.Add<RectTransform>().SizeDelta = size;
    gap.SetLocalScale(originLocalScale);
    gap.SetSiblingIndex(originSiblingIndex);
    if (const auto* element = value->Get<LayoutElement>()) {
        auto& same = gap.Add<LayoutElement>();
        same.Min = element->Min, same.Preferred = element->Preferred, same.Flexible = element->Flexible;
        same.Priority = element->Priority;
    }
    substitute = gap;
}

void GameObjectWrapper::SetOriginParent() {
    if (Object* gap = std::exchange(substitute, nullptr)) gap->Destroy();
    Object* object = std::exchange(value, nullptr);
    if (!object) return;
    if (!originParent) return object->Destroy(); // its screen was destroyed meanwhile
    object->SetParent(originParent, Keep::World);
    object->SetLocalPosition(originLocalPos);
    object->SetLocalRotation(originLocalRot);
    object->SetLocalScale(originLocalScale);
    object->SetSiblingIndex(originSiblingIndex);
}

void TapHandController::LateUpdate() {
    const Button* button = Owner().Parent() ? Owner().Parent()->Get<Button>() : nullptr;
    const bool isShown = !button || (button->Interactable && !UIUtilities::IsCovered(button->Owner()));
    // Hidden by alpha and left active, since LateUpdate has to keep running to show it again.
    Owner().Require<CanvasGroup>().Alpha = isShown ? 1.f : 0.f;
}

// ---- Spotlight mask

void RectTransformFitter::LateUpdate() {
    auto* own = Owner().Get<RectTransform>();
    const RectTransform* parent = own ? own->Parent() : nullptr;
    if (!target || !parent) return;
    const Rect pixels = target->ScreenRect();
    const Vector2 from = parent->ScreenToLocal({pixels.x, pixels.Bottom()}),
                  to = parent->ScreenToLocal({pixels.Right(), pixels.y});
    own->AnchorMin = own->AnchorMax = own->Pivot = {0.5f, 0.5f};
    // Corners (10, 20) and (110, 60) with a parent centred at (0, 0) give the position (60, 40)
    // and the size (100, 40).
    own->AnchoredPosition = (from + to) * 0.5f - parent->Area().Center();
    own->SizeDelta = to - from;
}

void TutorialSoftMask::ForceObject(Object& target) {
    // Ends a running animation first. CloseIn would otherwise take a scale from its middle as the
    // final one.
    Cleanup();
    if (blockInputCanvas) blockInputCanvas->SetActive(true);
    if (!rectTransformFitter) return;
    auto& fitter = rectTransformFitter->Owner().Require<RectTransformFitter>();
    fitter.target = target.Get<RectTransform>();
    fitter.SetEnabled(true);
    // Counted down from 2, CloseIn runs in the second LateUpdate from here. With 0 it doesn't run,
    // and the fitter stays enabled and follows the target.
    framesToFit = useAnimation ? 2 : 0; // the object's position is known after the next layout
}

void TutorialSoftMask::LateUpdate() {
    if (framesToFit > 0 && --framesToFit == 0) CloseIn();
}

void TutorialSoftMask::CloseIn() {
    Object& hole = rectTransformFitter->Owner();
    // The hole keeps the place it was fitted to while it is scaled from fromScale to its own
    // scale.
    hole.Require<RectTransformFitter>().SetEnabled(false);
    const Vector3 scale = hole.LocalScale();
    hole.SetLocalScale({fromScale, fromScale, fromScale});
    fitTween = Tween::Scale(hole, scale, animationDuration).SetEase(animationEase).SetUnscaled().OnKill([this] {
        if (blockInputCanvas) blockInputCanvas->SetActive(false);
    });
}

void TutorialSoftMask::Cleanup() {
    framesToFit = 0;
    fitTween.Kill(true);
    if (rectTransformFitter) rectTransformFitter->Owner().Require<RectTransformFitter>().target = nullptr;
    if (blockInputCanvas) blockInputCanvas->SetActive(false);
}

// ---- Tutorial step

namespace {

class SetObjectStateSystem final : public ShowingSystem {
public:
    static constexpr auto Order = In<TaskSimulationSystemGroup>;

    explicit SetObjectStateSystem(ScreenManager& screens) : screens(screens) {}

    void OnUpdate() override {
        // Comes before the new changes, which then start from the object's own state and not from
        // that of an ended step.
        if (!CachedObjectStates.empty()) UndoEnded();
        // Permanent changes are applied at once, even if the step ends immediately.
        // Those that end with the step may come later.
        WhenActivated<ObjectStateContainer>([&](Entity step, const ObjectStateContainer& wanted) {
            for (const ObjectStateInfo& info : wanted.ListObjectStates)
                if (!info.IsResetOnComplete) Apply(step, info, true);
        });
        WhenShown<ObjectStateContainer>([&](Entity step, const ObjectStateContainer& wanted) {
            for (const ObjectStateInfo& info : wanted.ListObjectStates)
                if (info.IsResetOnComplete && !Apply(step, info, false)) awaited.push_back({step, info});
        });
        if (awaited.empty() || Time().Frame % 8) return; // every 8th frame only: a search visits the whole scene
        std::erase_if(awaited, [&](const Awaited& one) {
            // An ended step is dropped before Apply is reached, so nothing more is changed on its
            // behalf.
            return !IsRunning(world, one.Step) || Apply(one.Step, one.Info, false);
        });
    }

    void OnDestroy() override {
        while (!CachedObjectStates.empty()) Undo(CachedObjectStates.begin()->first);
        // The masks go last: a lifted object is a child of the dark mask and would be recycled
        // along with it.
        for (Object* mask : {tutorialDarkMask.Get(), tutorialSoftMask.Get()})
            if (mask) Recycle(*mask);
    }

private:
    struct Applied {
        ObjectStateInfo Info;
        Entity Step; // the step that changed it last
        Ref<Object> ResolvedObject;
        std::unique_ptr<GameObjectWrapper> WrappedObject;
        Subscription DelayTimeObserver;
    };
    struct Awaited { // changes whose screen is not open yet
        Entity Step;
        ObjectStateInfo Info;
    };

    void UndoEnded() {
        ended.clear();
        // The paths are collected first, because Undo removes entries from the map that this loop
        // runs over.
        for (const auto& [path, applied] : CachedObjectStates)
            if (applied.Info.IsResetOnComplete && !IsRunning(world, applied.Step)) ended.push_back(path);
        for (const std::string& path : ended) Undo(path);
    }

    // Returns false if the object doesn't exist.
    bool Apply(Entity step, const ObjectStateInfo& info, bool isLogged) {
        Object* object = nullptr;
        if (auto known = CachedObjectStates.find(info.GameObjectPath); known != CachedObjectStates.end()) {
            Applied& before = known->second;
            // The same state is wanted again: the new step takes over the change, which isn't
            // undone and made anew, so the object doesn't flicker. Effects on either side rule
            // this out, as they have to be cleaned up or started.
            if (before.ResolvedObject && before.Info.State == info.State && before.Info.Effects.empty() &&
                info.Effects.empty()) {
                before.Info.IsResetOnComplete = info.IsResetOnComplete;
                before.Step = step;
                return true;
            }
            // Read before Undo, which destroys the entry that before refers to.
            object = before.ResolvedObject;
            Undo(info.GameObjectPath);
        }
        if (!object) object = TutorialObjectCollection::GetObjectInstanceByPath(info.GameObjectPath, isLogged);
        if (!object) return false;

        using namespace ObjectStateType;
        Applied& applied = CachedObjectStates[info.GameObjectPath];
        applied.Info = info;
        applied.Step = step;
        applied.ResolvedObject = object;
        if (info.State & Deactivate) {
            object->SetActive(false);
            return true;
        }
        // A state without None shows an inactive object, which couldn't be highlighted otherwise.
        // With None it is left inactive, unless Activate is set too.
        if ((info.State & Activate) || (!(info.State & None) && !object->IsActive())) object->SetActive(true);
        if (info.State & Force)
            Lift(applied);
        else if (info.State & ForceSoftMask)
            ShowSoftMask(*object);
        if (info.State & Block) SetInteractable(*object, false);
        if (info.DelayApplyTime > 0)
            applied.DelayTimeObserver = Timer::Once(info.DelayApplyTime, [&applied] { StartEffects(applied); });
        else
            StartEffects(applied);
        return true;
    }

    void Undo(const std::string& path) {
        // The path must be in the map. OnDestroy passes the entry's own key, and extract keeps the
        // node, and with it that string, alive to the end of the method; erase would not. The
        // entry is gone even if something below throws, so the loop in OnDestroy comes to an end.
        auto found = CachedObjectStates.extract(path);
        Applied& applied = found.mapped();
        const int state = applied.Info.State;
        try {
            using namespace ObjectStateType;
            Object* object = applied.ResolvedObject;
            if (object && (state & Deactivate)) object->SetActive(true);
            if (object && (state & Activate)) object->SetActive(false);
            if (state & Force) {
                if (tutorialDarkMask) tutorialDarkMask->SetActive(false);
                applied.WrappedObject.reset();
            } else if ((state & ForceSoftMask) && tutorialSoftMask) {
                tutorialSoftMask->SetActive(false);
            }
            if (object && (state & Block)) SetInteractable(*object, true);
            // Has to end before the entry goes: a late timer would start effects after their
            // Cleanup, on an entry that no longer exists.
            applied.DelayTimeObserver.End();
            for (const auto& effect : applied.Info.Effects) effect->Cleanup();
        } catch (const std::exception& error) {
            Log::Error("Error cleanup object state {0} - {1}", path, error.what());
        }
    }

    void Lift(Applied& applied) {
        if (!screens.CurrentOverlayRoot) return;
        if (!tutorialDarkMask)
            tutorialDarkMask = ObjectPoolManager::Instance().Spawn("TutorialDarkMask", screens.CurrentOverlayRoot);
        tutorialDarkMask->SetActive(true);
        // The mask is shared and may have been up already; it has to cover what was added to the
        // overlay since.
        tutorialDarkMask->SetAsLast();
        applied.WrappedObject = std::make_unique<GameObjectWrapper>(*applied.ResolvedObject);
        applied.WrappedObject->SetNewParent(*tutorialDarkMask);
    }

    void ShowSoftMask(Object& object) {
        if (!screens.RootUICanvas) return;
        if (!tutorialSoftMask)
            tutorialSoftMask = ObjectPoolManager::Instance().Spawn("TutorialSoftMask", &screens.RootUICanvas->Owner());
        tutorialSoftMask->SetActive(true);
        if (auto* mask = tutorialSoftMask->Get<TutorialSoftMask>()) mask->ForceObject(object);
    }

    static void SetInteractable(Object& object, bool isInteractable) {
        for (Button* button : object.GetAllInChildren<Button>()) button->Interactable = isInteractable;
    }

    static void StartEffects(Applied& applied) {
        for (const auto& effect : applied.Info.Effects)
            if (applied.ResolvedObject) effect->Initialize(*applied.ResolvedObject).Forget();
    }

    ScreenManager& screens;
    Ref<Object> tutorialDarkMask, tutorialSoftMask;
    // Nodes of std::map keep their address when other entries come and go, and the delayed start
    // of effects relies on this.
    std::map<std::string, Applied> CachedObjectStates; // by object path
    std::vector<std::string> ended;
    std::vector<Awaited> awaited;
};

} // namespace

void RegisterObjectStates(SystemList& systems) {
    RegisterComponents<RectTransformFitter, TapHandController, TutorialSoftMask>();
    Implementations<IFtueEffect>().Add<UIObjectSpawnerInfo>("UIObjectSpawnerInfo");
    AddTaskWord<ObjectStateContainer, ITaskActiveActionComponentConverter>("ObjectStateContainer");
    systems.Add<SetObjectStateSystem>();
}

} // namespace Foundation
