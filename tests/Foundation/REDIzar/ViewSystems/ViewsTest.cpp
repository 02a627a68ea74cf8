// Views of units in a battle: health bars, damage numbers, figures that follow entities, decoration slots.

#include "Engine/Animation/Animation.h"
#include "Engine/Animation/Tween.h"
#include "Engine/Async/Loop.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/Files.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Scene/Assets.h"
#include "Engine/Scene/EntityScene.h"
#include "Engine/Scene/Scene.h"
#include "Engine/UI/Register.h"
#include "Foundation/REDIzar/EntityGeneratorSystems/Spawning.h"
#include "Foundation/REDIzar/LogicEffectSystems/Effects.h"
#include "Foundation/REDIzar/ViewSystems/DecorationSlots.h"
#include "Foundation/REDIzar/ViewSystems/EntitiesHUD.h"
#include "Foundation/REDIzar/ViewSystems/HealthBar.h"
#include "Foundation/REDIzar/ViewSystems/Popups.h"
#include "Kit/SoundManager/AudioManager.h"
#include "Support/Battles.h"

using namespace Foundation;

namespace {

// Collider and animation triggers of a fighter in the scene "BattleUnits".
struct FighterBody : Component {
    float Radius = 0.5f;
    REFLECT(FighterBody, Radius)
};

struct ViewsTest : BattlesTest {
    ViewsTest() {
        Assets::SetFolder("tests/Foundation/REDIzar/ViewSystems/assets");
        RegisterInterface();
        RegisterAnimation();
        // Fighters of the scene get their animation triggers here. A unit made by AddUnit has
        // none, which the test of effects on figures depends on.
        AddConverter<FighterBody>([](const FighterBody& body, Conversion& to) {
            to.Add(PhysicsCollider::Sphere({0, 0.6f, 0}, body.Radius), PhysicsBody{}, AnimationTriggerComponent{});
        });
        ReadAbilities(Assets::ReadText("Abilities.csv"));
        hud = &EntitiesHUDManager::Instance();
    }
    ~ViewsTest() override {
        // Tweens stop first so that none runs on an object being destroyed. The end of the frame
        // completes the destruction, and the folder goes back for the tests that follow.
        Tweens::KillAll();
        Engine::Scene::Active().DestroyObjects();
        Engine::Scene::EndFrame();
        Assets::SetFolder(assets);
    }
    // Twenty frames make one second. The world runs before LateUpdate, so views that act there can
    // show the positions of the same frame.
    void Frames(int count) {
        for (int i = 0; i < count; ++i) {
            loop.Update(0.05f);
            Tweens::Update(0.05f, 0.05f);
            Engine::Scene::Update(0.05f, 0.05f);
            world->Update(0.05f);
            Engine::Scene::LateUpdate();
            loop.EndFrame();
            Engine::Scene::EndFrame();
        }
    }
    // The three frames give the figure time to appear, as ViewOf follows a link to it without a
    // check.
    Entity AddUnit(Vector3 place, float health = 100) {
        Entity unit = world->Create(LocalTransform{place}, WorldTransform{}, AddressablePathComponent{"BattleUnit"},
                                    StatHashMap{{"Health", health}, {"MaxHealth", 100}, {"Shield", 0}});
        Frames(3);
        return unit;
    }
    Object& ViewOf(Entity unit) { return *world->Get<GameObjectHybridLink>(unit).Value; }
    void Set(Entity unit, Name stat, float value) {
        world->Edit<StatHashMap>(unit).SetStatValue(stat, value);
        Frames(2);
    }
    // An effect as a cell describes it.
    Entity AddEffect(std::string_view cell, Entity target) {
        // The commands are played before returning, so the effect has its components when the
        // caller gets it.
        CommandBuffer commands(*world);
        Entity effect = world->Create(AffectedTargetComponent{target});
        for (auto& converter : EntityConverter::ConvertJsonToComponentsData(cell)) converter->Convert(commands, effect);
        commands.Play();
        return effect;
    }
    std::vector<std::string> Numbers() {
        std::vector<std::string> shown;
        for (Text* text : Engine::Scene::FindComponents<Text>()) shown.push_back(text->Value);
        return shown;
    }

    // Set before the constructor's body runs, so it holds the folder as it was before the tests'
    // own one replaces it.
    const std::string assets = Assets::Folder();
    Loop loop;
    EntitiesHUDManager* hud;
};

TEST_F(ViewsTest, AWoundShowsOnTheBarAndAsANumber) {
    Entity unit = AddUnit({1, 0, 2});
    auto& health = *ViewOf(unit).GetInChildren<HealthBarView>();
    Ref<UIHpBarView> bar = health.uiHpBarView;
    ASSERT_TRUE(bar);
    EXPECT_TRUE(bar->Owner().IsInside(hud->Owner()));
    EXPECT_EQ(bar->hpBar->FillAmount, 1);

    Set(unit, "Health", 70);
    EXPECT_FLOAT_EQ(bar->hpBar->FillAmount, 0.7f);
    EXPECT_GT(bar->deductionHpBar->FillAmount, 0.7f) << "what was lost goes more slowly";
    EXPECT_EQ(Numbers(), std::vector<std::string>{"-30"});
    Frames(20);
    EXPECT_FLOAT_EQ(bar->deductionHpBar->FillAmount, 0.7f);
    EXPECT_TRUE(Numbers().empty()) << "it went back to its pool";

    // A shield never overflows the bar.
    Set(unit, "Shield", 50);
    // 70 health and 50 shield exceed the maximum of 100, so the bar spans 120 instead: health
    // fills 70 / 120 and the shield's bar, reaching to the sum, is full.
    EXPECT_FLOAT_EQ(bar->hpBar->FillAmount, 70 / 120.f);
    EXPECT_EQ(bar->shieldBar->FillAmount, 1);

    // The bar follows, rests with its unit, and serves the next one.
    world->Edit<LocalTransform>(unit).Position = {4, 0, 0};
    Frames(1);
    EXPECT_EQ(bar->Owner().Position(), health.Owner().Position());
    EXPECT_EQ(bar->Owner().Position().x, 4);
    world->Destroy(unit);
    Frames(30); // it falls first
    EXPECT_FALSE(bar->Owner().IsActive());
    Entity next = AddUnit({}, 40);
    // The figure and its bar come back from a pool. The new unit must show its own 40 of 100, with
    // nothing left of the 70 and the shield.
    ASSERT_EQ(ViewOf(next).GetInChildren<HealthBarView>(), &health);
    EXPECT_TRUE(bar->Owner().IsActive());
    EXPECT_FLOAT_EQ(bar->hpBar->FillAmount, 0.4f);
}

TEST_F(ViewsTest, NumbersGoWithTheScene) {
    Set(AddUnit({}), "Health", 70);
    EXPECT_EQ(Numbers().size(), 1u);
    Engine::Scene::Active().DestroyObjects();
    Engine::Scene::EndFrame();
    EXPECT_TRUE(Numbers().empty());
    // The objects have gone but time runs on; a tween or pool that still used one could break
    // here.
    Frames(20);
}

TEST_F(ViewsTest, ABarIsAsLargeAsItsUnit) {
    Object& giant = Object::Create("Giant");
    giant.SetLocalScale({2, 2, 2});
    giant.SetLocalEuler({0, 90, 0});
    Object& bar = Object::Create("Bar", &giant);
    hud->RegisterEntityHUD(giant, bar);
    EXPECT_FLOAT_EQ(bar.Scale().x, 2);
    EXPECT_EQ(bar.Rotation(), Quaternion()) << "but looks at the player, however the unit is turned";
    hud->DestroyEntityHUD(&bar);
}

TEST_F(ViewsTest, OnlyAWoundRevealsAHiddenBar) {
    Entity unit = AddUnit({}, 60);
    auto& health = *ViewOf(unit).GetInChildren<HealthBarView>();
    Object& bar = health.uiHpBarView->Owner();
    health.ShowHealthBar(false);
    // Health keeps its share of the maximum, so it rises from 60 to 72. That is a gain, and a gain
    // leaves the bar hidden.
    Set(unit, "MaxHealth", 120);
    EXPECT_FALSE(bar.IsActive());
    // Healing beyond the maximum shows neither a higher value nor its correction.
    Frames(20);
    // The frames before this let earlier numbers go. Then 150 is cut to 120, and there must be one
    // number for the whole change, not a second one for the cut.
    Set(unit, "Health", 150);
    Frames(3);
    EXPECT_FALSE(bar.IsActive());
    EXPECT_EQ(Numbers().size(), 1u);
    health.SetForceHidden(true);
    Set(unit, "Health", 50);
    EXPECT_FALSE(bar.IsActive());
    // The wound came while the bar was held back by force. It still counts, so the bar shows once
    // the force is lifted.
    health.SetForceHidden(false);
    EXPECT_TRUE(bar.IsActive());
}

TEST_F(ViewsTest, PlacesOfTheFigureMoveAndGoWithTheUnit) {
    Entity unit = AddUnit({1, 0, 2});
    const auto& slots = world->Get<DecorationSlot>(unit);
    ASSERT_EQ(slots.size(), 2u);
    // Copied, because the list belongs to the unit and goes with it, while the last check still
    // needs the entity.
    Entity head = slots[1].LinkedEntity;
    EXPECT_EQ(slots[1].DecorationSlotName, DecorationSlot::Head);
    auto& places = *world->Get<DecorationSlotHybridLink>(unit).Value;
    EXPECT_EQ(places.GetSlotView("Head")->LinkedEntity, head);
    EXPECT_EQ(places.GetSlotView("Tail"), nullptr);
    world->Edit<LocalTransform>(unit).Position.x = 5;
    // One frame carries the unit's move to the figure and from its place back to the slot's
    // entity.
    Frames(1);
    EXPECT_EQ(world->Get<WorldTransform>(head).Position(), places.GetSlotView("Head")->Owner().Position());
    EXPECT_EQ(world->Get<WorldTransform>(head).Position().x, 5);
    world->Destroy(unit);
    EXPECT_FALSE(world->Exists(head));
}

// Marks stand at each step inside the bar; every fifth one may look different.
TEST_F(ViewsTest, BarsAreDividedIntoSteps) {
    Object& holder = Object::Create("Bar");
    auto& bar = holder.Add<UIHpBarView>();
    Object& group = Object::Create("Group", &holder);
    bar.separateGroup = group.Add<RectTransform>();
    bar.separateGroup->SizeDelta = {600, 10};
    // A zero must not end up as a divisor when a mark's number is tested. The models sit beside
    // the group, so they aren't counted among its marks.
    for (int every : {1, 0, 5}) {
        Object& model = Object::Create(Format("Every{0}", every), &holder);
        model.Add<RectTransform>();
        model.Add<SeparateLine>().DivideNumber = every;
        bar.DivideNumberToSeparateLine.emplace_back(model.Get<SeparateLine>());
    }
    // A step is 100, and a mark at the very end is left out: 300 gives marks at 100 and 200, 600
    // gives five from 100 to 500. Going from more marks to fewer also shows that old ones are
    // replaced.
    struct {
        float most;
        size_t marks;
    } cases[] = {{250, 2}, {300, 2}, {100, 0}, {0, 0}, {600, 5}};
    for (auto c : cases) {
        bar.InitHealthBar(c.most);
        EXPECT_EQ(group.GetAllInChildren<SeparateLine>().size(), c.marks) << c.most;
    }
    // The last case leaves a bar 600 wide for 600 health, so the first mark stands at 600 * 100 /
    // 600 = 100, and the fifth uses the model for five.
    auto marks = group.GetAllInChildren<SeparateLine>();
    EXPECT_EQ(marks[0]->Owner().Get<RectTransform>()->AnchoredPosition.x, 100);
    EXPECT_EQ(marks[4]->DivideNumber, 5);
}

TEST_F(ViewsTest, EffectsMoveTheFigureOfTheirTarget) {
    Entity unit = AddUnit({});
    auto& animator = *ViewOf(unit).Get<Animator>();
    Entity stroke = AddEffect(R"([{"$type":"PlayAnimation+_","Value":"AttackB"}])", unit);
    Frames(1);
    EXPECT_TRUE(animator.IsIn("Idle")) << "its target has nothing to trigger";
    // The effect still exists, so it acts once its target can be triggered.
    world->Add(unit, AnimationTriggerComponent{});
    Frames(1);
    EXPECT_TRUE(animator.IsIn("Cast"));
    world->Destroy(stroke);

    // The figure stays behind when an effect asks for it.
    AddEffect(R"([{"$type":"IgnoreSysnTransformAuthoring","IsAddForAffectTarget":true}])", unit);
    // This frame hands the tag to the target before it moves; the unit then stands at 9 and its
    // figure stays at 0.
    Frames(1);
    world->Edit<LocalTransform>(unit).Position.x = 9;
    Frames(1);
    EXPECT_EQ(ViewOf(unit).Position().x, 0);
}

TEST_F(ViewsTest, AnEffectIsHeardOnceWhenItBegins) {
    // The music lies in the original folder, so the switch comes before the sound is set up.
    Assets::SetFolder(assets);
    RegisterAudio();
    AudioManager audio;
    auto playing = [] {
        auto all = Engine::Scene::FindComponents<AudioSource>();
        return std::count_if(all.begin(), all.end(), [](AudioSource* source) { return source->IsPlaying(); });
    };
    const char* cell = R"([{"$type":"PlaySoundComponent+_","SoundAssetPath":"battle_music"}])";
    AddEffect(cell, {});
    Frames(3);
    EXPECT_EQ(playing(), 1);
    AddEffect(cell, {});
    Frames(3);
    EXPECT_EQ(playing(), 2) << "the older one is not heard again";
}

TEST_F(ViewsTest, ScenesSayWhereTheGroundEnds) {
    std::string before = Assets::Folder(), folder = testing::TempDir() + "ViewsTest";
    // Each side ends 1 inside its marker: -20 becomes -19 and 30 becomes 29, and likewise in
    // depth.
    WriteFileWhole(folder + "/Field.scene", "Ground WorldBorder\n    left position=-20,0,0\n    right position=30,0,0\n"
                                            "    back position=0,0,-5\n    front position=0,0,5\n");
    Assets::SetFolder(folder);
    LoadEntityScene(*world, SceneId::Of("Field"));
    Frames(2);
    Assets::SetFolder(before);
    const auto& border = world->GetSingle<WorldBorderComponent>();
    EXPECT_EQ((std::array{border.Left, border.Right, border.Back, border.Front}), (std::array{-19.f, 29.f, -4.f, 4.f}));
}

TEST_F(ViewsTest, NothingIsSeenOfAWorldThatHasGone) {
    Object& view = ViewOf(AddUnit({}));
    Ref<UIHpBarView> bar = view.GetInChildren<HealthBarView>()->uiHpBarView;
    // The objects outlive the world and are switched off rather than destroyed, so both can still
    // be asked.
    world.reset();
    EXPECT_FALSE(view.IsActive());
    EXPECT_FALSE(bar->Owner().IsActive());
}

TEST_F(ViewsTest, TheBattleIsFoughtToItsEnd) {
    const int errors = Log::ErrorCount();
    LoadEntityScene(*world, SceneId::Of("BattleUnits"));
    Frames(2);
    auto left = [&](TeamType team) {
        int count = 0;
        world->ForEach<With<AbilityContainerElement>>([&](const TeamOwnerId& own) { count += own.Value == int(team); });
        return count;
    };
    ASSERT_EQ(left(TeamType::Character), 6);
    ASSERT_EQ(left(TeamType::Monster), 6);
    EXPECT_EQ(hud->Owner().GetAllInChildren<UIHpBarView>().size(), 12u);
    // At most 2000 frames, or 100 seconds, are played, and the fight stops early when one side is
    // empty. At most six can then be left, hence fewer than seven.
    for (int i = 0; i < 100 && left(TeamType::Character) && left(TeamType::Monster); ++i) Frames(20);
    int survivors = left(TeamType::Character) + left(TeamType::Monster);
    EXPECT_LT(survivors, 7);
    // Five more seconds let the last fallen go and give back their bars before the two counts are
    // compared.
    Frames(100);
    EXPECT_EQ(hud->Owner().GetAllInChildren<UIHpBarView>().size(), size_t(survivors));
    EXPECT_EQ(Log::ErrorCount(), errors);
}

// A threshold is reached at its own value, so 10 gives A. A value below all thresholds, such as
// -3, still gets the lowest item.
TEST(Thresholds, TheHighestOneReachedCounts) {
    std::vector<Element<char>> list{{0, 'B'}, {10, 'A'}};
    ListExtensions::Init(list);
    struct {
        float value;
        char item;
    } cases[] = {{15, 'A'}, {10, 'A'}, {5, 'B'}, {-3, 'B'}};
    for (auto c : cases) EXPECT_EQ(ListExtensions::Get(list, c.value), c.item) << c.value;
}

} // namespace
