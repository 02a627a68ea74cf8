// Small components of templates: animations, instantiation, sibling order, tile replacement, silhouettes; tweens for
// counting and jumping.

#include "Game/Screens/Widgets/Behaviours.h"

#include "Engine/Scene/Scene.h"
#include "Engine/Scene/Template.h"
#include "Game/Screens/Widgets/RenderExistingMesh.h"
#include "Game/Screens/Widgets/TweenExtension.h"
#include "Game/Screens/Widgets/Widgets.h"
#include "Support/Screens.h"

namespace Game {

// The widgets are registered before any template is made, because the templates name their
// components in text.
struct BehavioursTest : ScreensTest {
    BehavioursTest() { RegisterWidgets(); }
    Object& Make(std::string_view text, Object* parent = nullptr) {
        return Template::Parse(text, "Test")->Instantiate(parent);
    }
};

TEST_F(BehavioursTest, AnimationsEndWhenTheirObjectIsHidden) {
    // The target is an offset: from height 2 the sign rises by 1 and is at 3 after its 0.5
    // seconds.
    Object& sign = Make("sign position=0,2,0  UpDownAnimation target=0,1,0 time=0.5\n");
    Object& arrow = Make("arrow scale=2  ArrowAnimation\n");
    Frame(0.5f);
    EXPECT_NEAR(sign.LocalPosition().y, 3, 0.01f);
    EXPECT_EQ(arrow.LocalScale().x, 2) << "it waits for its owner";
    arrow.Get<ArrowAnimation>()->IsReady = true;
    Frame(0.25f);
    EXPECT_NEAR(arrow.LocalScale().x, 1.75f, 0.01f) << "half the way to 1.5";
    // Hiding must bring back the starting values at once, without another frame, so both objects
    // are checked right away.
    for (Object* object : {&sign, &arrow}) object->SetActive(false);
    EXPECT_EQ(sign.LocalPosition().y, 2);
    EXPECT_EQ(arrow.LocalScale().x, 2);
}

TEST_F(BehavioursTest, ARescuedWorkerCheersAndLeaves) {
    Object& place = Make("cage  WorkerVisual skeletonAnimation=pip\n    pip  SkeletonView Address=Pip\n");
    Object& pip = *place.Find("pip");
    bool isGone = false;
    place.Get<WorkerVisual>()->OnSaveWorker([&] { isGone = true; });
    // The worker cheers first: after 10 frames he still stands at 0, and only later walks the 2
    // units to the side.
    Frames(10);
    EXPECT_EQ(pip.Position().x, 0);
    // The limit of 400 frames makes a callback that never comes fail the test instead of hanging
    // it.
    for (int i = 0; i < 400 && !isGone; ++i) Frame();
    EXPECT_TRUE(isGone);
    Frames(2);
    EXPECT_NEAR(pip.Position().x, 2, 0.01f);
    EXPECT_FALSE(pip.IsSetActive());
}

TEST_F(BehavioursTest, ComponentsInstantiateTemplatesAndSetTheSiblingOrder) {
    Object& made = Make(R"(
row
    a
    b  SetViewSiblingOrder Order=0
    c
    d  SetViewSiblingOrder orderType=AfterObject afterObject=b
    light  GameAssetInstantiator prefabReference=LoadingIcon
)");
    std::string order;
    for (Object* child : made.Children()) order += child->Name;
    // From "abcd", Order=0 moves b to the front, giving "bacd", and d then goes right behind b:
    // "bdac". The light has no order and stays last.
    EXPECT_EQ(order, "bdaclight");
    EXPECT_EQ(made.Find("light")->Children().size(), 1u);

    Log::Capture log;
    // A template that doesn't exist is only logged, and the object itself is still made.
    Make("lost  GameAssetInstantiator prefabReference=NobodyDrewThis\n");
    EXPECT_TRUE(log.Contains("Failed to instantiate prefab: NobodyDrewThis"));
}

TEST_F(BehavioursTest, ASilhouetteReplacesMaterials) {
    Object& hero = Make(R"(
hero  SkeletonView Address=Pip
    ghost  RenderExistingMesh  MaterialReplacement originalMaterial=Line replacementMaterial=Flash
)");
    Object& ghost = *hero.Find("ghost");
    // The ghost names no renderer, so it has to find the one of its parent.
    EXPECT_EQ(ghost.Get<RenderExistingMesh>()->referenceRenderer.Get(), hero.Get<SkeletonView>());
    ASSERT_TRUE(ghost.Get<MaterialReplacement>());
    EXPECT_EQ(ghost.Get<MaterialReplacement>()->originalMaterial, EPartLook::Line);
}

TEST_F(BehavioursTest, ATileIsReplacedInTheWholeMap) {
    // The row puts path at 0 and 2, while the space between them leaves the grass that lies
    // everywhere.
    Object& map = Make(R"(ground  TileMap Everywhere=grass Legend={"p":"path"} Rows=["p p"]  SwapTileTool)");
    auto& tool = *map.Get<SwapTileTool>();
    Log::Capture log;
    // The number is an index into the used tiles. That list is still empty, so nothing is replaced
    // and only the message appears.
    tool.SwapTiles(0, "sand");
    EXPECT_TRUE(log.Contains("Please refresh used tiles first."));
    tool.RefreshUsedTiles();
    EXPECT_EQ(tool.UsedTiles(), (std::vector<Name>{"grass", "path"}));
    tool.SwapTiles(1, "sand");
    // An index below zero is ignored: there is no mud, and the grass stays.
    tool.SwapTiles(-1, "mud");
    EXPECT_EQ(map.Get<TileMap>()->TileAt(2, 0), "sand");
    EXPECT_EQ(map.Get<TileMap>()->TileAt(1, 0), "grass");
}

TEST_F(BehavioursTest, NumbersCountAndObjectsJump) {
    Start();
    Text& text = *Make("gold size=400,80  Text\n", screens->CurrentRootScreen).Get<Text>();
    Tween counting = DoCounting(text, 0, 1500, {.TextFormat = "+{0}", .Duration = 1, .Ease = Ease::Linear});
    Frame(0.5f);
    EXPECT_EQ(text.Value, "+750");
    // Killing with true jumps to the end value, and 1500 is shortened to 1.5K. The scale must be
    // back at 1 too.
    counting.Kill(true);
    EXPECT_EQ(text.Value, "+1.5K");
    EXPECT_EQ(text.Owner().LocalScale().x, 1);

    Object& coin = Object::Create("coin");
    // The object jumps to x 4 and z 2, with a hop of height 3 in one second. x moves evenly and is
    // at 2 halfway, while z has already covered 0.75 * 2 = 1.5 below the hop.
    DOJumpZ(coin, {4, 0, 2}, 3, 1, 1).SetEase(Ease::Linear);
    Frame(0.5f);
    EXPECT_NEAR(coin.Position().x, 2, 0.01f);
    EXPECT_NEAR(coin.Position().z, 3 + 1.5f, 0.02f) << "the hop, and three quarters of the way";
    Frame(0.5f);
    EXPECT_NEAR(coin.Position().z, 2, 0.01f);
}

} // namespace Game
