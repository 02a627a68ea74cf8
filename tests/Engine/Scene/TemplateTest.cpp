// Templates: objects match the text, and invalid text never breaks the game.

#include "Engine/Scene/Template.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/Files.h"
#include "Engine/Scene/Scene.h"

#include <filesystem>
#include <gtest/gtest.h>

using namespace Engine;

namespace {

// Templates write these values by name: mood=Wild is accepted, while mood=Sad is logged as not
// fitting.
enum class EMood { Calm, Wild };
REFLECT_ENUM(EMood, Calm, Wild)

struct Label : Component {
    std::string Text;
    float Size = 10;
    Color Tint;
    REFLECT(Label, Text, Size, Tint)
};

// Brings its own Label of size 77 when it is added. That number lets a test see whether a Label
// named later on the same line is this one or a second one.
struct Frame9 : Component {
    Vector4 Border;
    void OnAdded() override { Owner().Require<Label>().Size = 77; }
    REFLECT(Frame9, Border)
};

// References that get no value in the text are filled by name from the objects below the view, and
// rows gathers the Labels below the object "rows". Nothing is called "missing", so that field has
// to stay empty.
struct ShopTestView : Component {
    Ref<Label> title;
    Ref<Object> btnClose, missing, twin;
    Ref<Frame9> frame9;
    std::vector<Ref<Label>> rows, chosen;
    EMood Mood = EMood::Calm;
    Quaternion Turn;
    std::vector<int> Numbers;
    std::map<std::string, float> Prices;
    std::optional<Vector2> Spot;
    REFLECT(ShopTestView, title, btnClose, missing, twin, frame9, rows, chosen, Mood, Turn, Numbers, Prices, Spot)
};

struct TemplateTest : testing::Test {
    Scene scene{"Test"};
    TemplateTest() {
        scene.MakeActive();
        RegisterComponents<Label, Frame9, ShopTestView>();
    }
    // This body runs before the member scene is destroyed, so the objects are taken out while
    // their scene still exists.
    ~TemplateTest() {
        scene.DestroyObjects();
        Scene::EndFrame();
    }
};

TEST_F(TemplateTest, TextBecomesObjects) {
    Log::Capture log;
    auto made = Template::Parse(R"(
# What the player sees in the shop.
Root  ShopTestView mood=Wild turn=0,90,0 numbers=3,4 prices={"a": 1.5} spot=2,3 twin=panel/btnClose chosen=second,panel/Title
    panel  active=false position=1,2,3 scale=2
        Title  Label text="Two \"words\"\nand a line" tint=#ff0000  Frame9 border=4
        btnClose
    rows
        first  Label
        empty
        second  Frame9  Label text=b
    + Frame9 enabled=false
)",
                                "views/Shop");
    ASSERT_TRUE(made);
    EXPECT_EQ(log.Text(), "");
    Object& shop = made->Instantiate();
    auto& view = *shop.Get<ShopTestView>();
    // The name comes from the last part of the address "views/Shop"; the word "Root" in the text
    // isn't used.
    EXPECT_EQ(shop.Name, "Shop");
    EXPECT_EQ(view.Mood, EMood::Wild);
    // The three numbers of turn are angles in degrees. They pass through a quaternion and back, so
    // the comparison needs a tolerance.
    EXPECT_NEAR(view.Turn.ToEuler().y, 90, 1e-3);
    EXPECT_EQ(view.Numbers, (std::vector{3, 4}));
    EXPECT_EQ(view.Prices["a"], 1.5f);
    EXPECT_EQ(view.Spot, (Vector2{2, 3}));
    EXPECT_EQ(view.title->Text,
              "Two \"words\"\nand a line"); // case-insensitive in the first letter; finds inactive objects
    EXPECT_EQ(view.title->Tint, (Color{1, 0, 0, 1}));
    EXPECT_EQ(view.btnClose, shop.Find("panel/btnClose"));
    // twin was given as a path and btnClose was found by its field name; both ways must lead to
    // the same object.
    EXPECT_EQ(view.twin, view.btnClose);
    EXPECT_FALSE(view.missing);
    // Three objects stand below "rows", but "empty" has no Label and is skipped, which leaves
    // first and second.
    ASSERT_EQ(view.rows.size(), 2u);
    EXPECT_EQ(view.rows[1]->Text, "b");
    ASSERT_EQ(view.chosen.size(), 2u);
    // The list keeps the order of the text, chosen=second,panel/Title. The bare name "second" is
    // found although it lies deeper, and its Label is the one in rows[1].
    EXPECT_EQ(view.chosen[0], view.rows[1]);
    // A single number fills the whole vector: scale=2 becomes 2,2,2, just as border=4 becomes
    // 4,4,4,4 further down.
    EXPECT_EQ(shop.Find("panel")->LocalScale(), (Vector3{2, 2, 2}));
    EXPECT_FALSE(shop.Find("panel")->IsActive());

    // Naming a component that another one added changes it and adds no second one.
    EXPECT_EQ(shop.Find("rows/second")->GetAllInChildren<Label>().size(), 1u);
    // Frame9 came first on that line and made the Label with size 77. The following "Label text=b"
    // sets only the text, so 77 remains.
    EXPECT_EQ(view.rows[1]->Size, 77);
    EXPECT_EQ(shop.Find("panel/Title")->Get<Frame9>()->Border, (Vector4{4, 4, 4, 4}));
    // "+" adds a component to the object above with the same indentation.
    EXPECT_FALSE(shop.Find("rows")->Get<Frame9>()->IsEnabled());
    // A fitting component isn't enough for a match. Title, second and rows all carry a Frame9, but
    // no object is called "frame9".
    EXPECT_FALSE(view.frame9);
}

// Every error is logged with its line; the rest of the text is used.
TEST_F(TemplateTest, MistakesAreToldAndSurvived) {
    // told only has to occur somewhere in the log. Further mistakes are counted, not listed: "+
    // Label\nRoot x=1 y=2" holds three, so the first is described and "(and 2 more)" stands for x
    // and y.
    struct {
        const char *text, *told;
    } cases[] = {
        {"Root\n  a Labell text=x", "shop.template:2: there is no component \"Labell\""},
        {"Root Label textt=x", "shop.template:1: Label has no value \"textt\""},
        {"Root Label size=big", "size=big does not fit Label"},
        {"Root ShopTestView mood=Sad", "mood=Sad does not fit"},
        {"Root ShopTestView numbers=[1,", "bracket is not closed"},
        {"Root ShopTestView title=nobody", "title=nobody does not fit"},
        {"Root Label text=\"open", "no closing quote"},
        {"Root colour=red", "an object has no value colour=red"},
        {"Root\n\n  a=b", "shop.template:3: a line begins with the name"},
        {"Root\n  a < ../../etc/passwd Label", "There is no template \"../../etc/passwd\""},
        {"Root\nOther", "shop.template:2: a template has one root"},
        {"", "there is no object in it"},
        {"+ Label\nRoot x=1 y=2", "needs an object above it (and 2 more)"},
        {"\xff\x01=\n=\n\"\n[{", "(and"},
    };
    for (auto& c : cases) {
        Log::Capture log;
        auto made = Template::Parse(c.text, "Shop", "shop.template");
        EXPECT_TRUE(log.Contains(c.told)) << c.text << "\n" << log.Text();
        // Parse may return nothing, hence the check. Whatever it does return has to stand being
        // instantiated, even when parts of the text were dropped.
        if (made) made->Instantiate();
    }
}

// Asset files in a temporary folder.
struct AssetsTest : TemplateTest {
    std::string folder = testing::TempDir() + "assets-of-scene-tests";
    // Read while the members are initialised, before the constructor body calls SetFolder, so the
    // destructor can give the previous folder back.
    std::string before = Assets::Folder();
    AssetsTest() {
        std::filesystem::remove_all(folder);
        WriteFileWhole(folder + "/ui/CloseButton.template",
                       "CloseButton Label text=x\n  icon  Label size=5\n    dot\n");
        // Lines below a copied object speak of objects inside the copy, either by name or by a
        // path such as icon/dot. The second icon line changes the same icon again and adds none.
        WriteFileWhole(folder + "/ui/Popup.template", R"(Popup
    btnClose < CloseButton  Label size=12
        icon  Label text=changed
        icon  Label text=new
    btnBack < CloseButton active=false
        icon/dot  Label text=deep
)");
        WriteFileWhole(folder + "/Snake.template", "Snake\n  tail < Snake\n");
        WriteFileWhole(folder + "/texts/Story.txt", "Once upon a time");
        // "5fa3c2" becomes another address of Popup. "preload" stands for two entries, and both
        // lead to the same text: once by its bare name, once by its path with the ending.
        WriteFileWhole(folder + "/addresses.txt", "# names\n5fa3c2: Popup\npreload: Story  texts/Story.txt\n");
        Assets::SetFolder(folder);
    }
    ~AssetsTest() {
        Assets::SetFolder(before);
        std::filesystem::remove_all(folder);
    }
};

TEST_F(AssetsTest, TemplatesCopyOthersAndChangeThem) {
    Log::Capture log;
    Object& popup = Instantiate("5fa3c2");
    EXPECT_EQ(log.Text(), "");
    EXPECT_EQ(popup.Name, "Popup");
    Label& close = *popup.Find("btnClose")->Get<Label>();
    // The copy is merged value by value: text=x comes from CloseButton.template and size=12 from
    // the line in Popup.
    EXPECT_EQ(close.Text + "/" + std::to_string(int(close.Size)), "x/12");
    ASSERT_EQ(popup.Find("btnClose")->Children().size(), 1u);
    EXPECT_EQ(popup.Find("btnClose/icon")->Get<Label>()->Text, "new");
    // Popup changed only the text of this icon, so the size from CloseButton.template is kept.
    EXPECT_EQ(popup.Find("btnClose/icon")->Get<Label>()->Size, 5);
    EXPECT_FALSE(popup.Find("btnBack")->IsActive());
    EXPECT_EQ(popup.Find("btnBack/icon/dot")->Get<Label>()->Text, "deep");
    // The text "deep" was written for btnBack. The dot in btnClose belongs to another copy and
    // still has no Label.
    EXPECT_EQ(popup.Find("btnClose/icon/dot")->Get<Label>(), nullptr);

    Instantiate("Snake"); // contains itself: logged, no endless recursion
    EXPECT_TRUE(log.Contains("Snake.template:2: \"Snake\" cannot be copied here: it contains this file"));
}

TEST_F(AssetsTest, LoadsAreSharedUntilReleased) {
    int loads = 0;
    struct Tune {
        int Number;
    };
    // Number tells which call of the loader made an asset, so the checks below can distinguish a
    // shared asset from one that was loaded anew.
    Assets::SetLoader<Tune>([&](const std::string& address) -> std::shared_ptr<Tune> {
        if (address == "bad") throw Error("it is out of tune");
        return std::make_shared<Tune>(++loads);
    });
    auto first = Assets::Load<Tune>("menu"), second = Assets::Load<Tune>("menu");
    EXPECT_EQ(first.Result(), second.Result());
    Assets::Release<Tune>("menu");
    EXPECT_EQ(first->Number, 1); // existing handles keep the asset
    // After the release the address is loaded afresh, which gives 2. This handle is a temporary,
    // so nobody holds the new asset on the next line and ReleaseUnused finds exactly one.
    EXPECT_EQ(Assets::Load<Tune>("menu")->Number, 2);
    EXPECT_EQ(Assets::ReleaseUnused(), 1u);

    Log::Capture log;
    auto bad = Assets::Load<Tune>("bad");
    // The failure is remembered: asking again adds no second line to the log.
    Assets::Load<Tune>("bad");
    EXPECT_TRUE(bad.IsDone() && !bad.Succeeded());
    EXPECT_EQ(bad.Failure(), "it is out of tune");
    EXPECT_EQ(log.Lines.size(), 1u);
    // Using the handle of a failed load throws an Error instead of reaching through a null
    // pointer.
    EXPECT_THROW(bad->Number, Error);

    auto texts = Assets::LoadAll<TextAsset>("preload");
    ASSERT_EQ(texts.size(), 2u);
    for (auto& text : texts) EXPECT_EQ(text->Text, "Once upon a time");
    // Addresses that lead out of the folder fail. The last one starts inside: "texts" goes one
    // level down and the two ".." go two up, which ends next to the folder.
    for (const char* outside : {"../secret", "/etc/passwd", "texts/../../x"})
        EXPECT_FALSE(Assets::Load<TextAsset>(outside).Succeeded());
    EXPECT_TRUE(Assets::Load<Sprite>("Sword")->IsStandIn());
}

// The component named like the file may be left out.
TEST_F(AssetsTest, TheComponentOfTheFilesNameMayBeLeftOut) {
    WriteFileWhole(folder + "/ShopTestView.template", "ShopTestView\n  title  Label text=Swords\n");
    WriteFileWhole(folder + "/Street.template", "Street\n  left < ShopTestView\n  right < ShopTestView\n");
    Assets::SetFolder(folder);
    auto shops = Instantiate("Street").GetAllInChildren<ShopTestView>();
    ASSERT_EQ(shops.size(), 2u);
    for (auto* shop : shops) EXPECT_EQ(shop->title->Text, "Swords");
    // Each copy finds its title within itself, so two shops made from one file must not share a
    // Label.
    EXPECT_NE(shops[0]->title, shops[1]->title);
}

// View classes without a template file get a generated layout.
TEST_F(AssetsTest, ViewsWithoutAFileAreMadeFromTheirFields) {
    Log::Capture log;
    // Only the last part of the address has to match a registered class. Objects are made for its
    // reference fields, so that the references can be filled as if a file had described them.
    auto& view = *Instantiate("views/ShopTestView").Get<ShopTestView>();
    EXPECT_TRUE(view.title && view.btnClose && view.frame9);
    // The layout replaces the generated objects. It puts "title" two levels below the root, where
    // the reference still finds it, and makes no btnClose, so that field stays empty.
    Template::SetDefaultLayout([](Object& root, const ComponentClass& type) {
        Object::Create("title", &Object::Create("panel", &root)).Add<Label>().Text = type.Name;
    });
    auto& laidOut = *Instantiate("ShopTestView").Get<ShopTestView>();
    // The layout is global. It is reset before the ASSERT below, which would leave the test early
    // and hand the layout on to other tests.
    Template::SetDefaultLayout(nullptr);
    ASSERT_TRUE(laidOut.title);
    EXPECT_EQ(laidOut.title->Text, "ShopTestView");
    EXPECT_FALSE(laidOut.btnClose);
    EXPECT_EQ(log.Text(), "");
    // An address may be assigned to a class of another name.
    EXPECT_TRUE(Instantiate<ShopTestView>("UIShop").title);
    EXPECT_EQ(Instantiate("UIShop").Name, "UIShop");
    // "Nobody" matches neither a file nor a class. It still yields a usable template and an object
    // of that name, and both uses together leave a single line in the log.
    EXPECT_TRUE(Assets::Load<Template>("Nobody")->IsStandIn());
    EXPECT_EQ(Instantiate("Nobody").Name, "Nobody");
    EXPECT_EQ(log.Lines.size(), 1u);
}

} // namespace
