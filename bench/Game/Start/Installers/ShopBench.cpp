// Who taps "Shop" has a hundred things before him within a tenth of a second, drawing aside.

#include "Engine/Scene/Scene.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/LayoutGroup.h"
#include "Game/Screens/Shop/ShopScreen.h"
#include "Ratio.h"
#include "Session.h"

namespace Game {
namespace {

struct Cart {
    Engine::Scene scene{"Cart"};
    std::vector<ShopSectionRecord> shelves;
    ShopScreenView* view;

    Cart() {
        const auto& packages = Session::Get().Scene->Resolve<ExchangePackageBlueprint>();
        scene.MakeActive();
        view = &Instantiate<ShopScreenView>("ShopScreenView", &Object::Create("Canvas").Add<Canvas>().Owner());
        view->SetUp();
        view->Show();
        auto package = packages.begin();
        for (int shelf = 0; shelf < 5; ++shelf) {
            ShopSectionRecord& row = shelves.emplace_back();
            row.SectionId = std::to_string(shelf);
            row.SectionTypeToPrefabView = {"GridView", "ShopSectionGridView"};
            row.SectionCommonPackagePrefabView = "ShopItemCommonView";
            for (int i = 0; i < 20; ++i) {
                if (package == packages.end()) package = packages.begin();
                row.PackageRecords.push_back({.PackageId = (package++)->first});
            }
        }
        Open();
    }
    void Open() {
        std::vector<std::shared_ptr<ShopSectionModel>> models;
        for (const ShopSectionRecord& shelf : shelves) models.push_back(std::make_shared<ShopSectionModel>(shelf));
        view->shopListSectionAdapter->InitItemAdapter(std::move(models));
        view->shopListSectionAdapter->Update();
        LayoutRebuilder::Update();
    }
};

RATIO("A shop with 100 packages opens, against 100 ms", 1, [] {
    auto cart = std::make_shared<Cart>();
    return Ratio{[cart] { cart->Open(); },
                 [] {
                     const auto begin = std::chrono::steady_clock::now();
                     while (std::chrono::steady_clock::now() - begin < std::chrono::milliseconds(100)) {}
                 }};
});

} // namespace
} // namespace Game
