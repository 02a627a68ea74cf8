// Opening the shop with 100 packages takes less than 0.1 s, without drawing.

#include "Engine/Scene/Scene.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Interface.h"
#include "Engine/UI/LayoutGroup.h"
#include "Game/Rules/EventTimeline/EventTimeline.h"
#include "Game/Rules/Shop/ShopManager.h"
#include "Game/Screens/ShopScreens/ShopScreen.h"
#include "Ratio.h"
#include "Session.h"

namespace Game {
namespace {

// All packages in one section, so that every card is created.
struct Cart {
    Engine::Scene scene{"Cart"};
    ShopSectionRecord shelf;
    ShopScreenView* view;

    // Prepares everything the measured part needs and calls Open() once itself, so that work done
    // only the first time isn't measured.
    Cart() {
        const auto& packages = Session::Get().Scene->Resolve<ExchangePackageBlueprint>();
        scene.MakeActive();
        view = &Instantiate<ShopScreenView>("ShopScreenView", &Object::Create("Canvas").Add<Canvas>().Owner());
        view->SetUp();
        view->Show();
        shelf.SectionTypeToPrefabView = {"GridView", "ShopSectionGridView"};
        shelf.SectionCommonPackagePrefabView = "ShopItemCommonView";
        auto& shop = Session::Get().Scene->Resolve<ShopManager>();
        auto& calendar = Session::Get().Scene->Resolve<IEventTimelineService>();
        // Goes round the packages until 100 are on the shelf, so the same one may be there several
        // times: of 30 that can be shown, the first 10 appear four times and the others three
        // times. At least one must pass the test, since nothing else ends the loop.
        for (auto package = packages.begin(); shelf.PackageRecords.size() < 100;) {
            const auto offer = shop.QueryExchangePackage(package->first);
            if (offer && offer->IsUnlocked && !offer->IsExpired() &&
                (!calendar.HasEvent(package->first) || calendar.IsDisplayable(package->first)))
                shelf.PackageRecords.push_back({.PackageId = package->first});
            if (++package == packages.end()) package = packages.begin();
        }
        Interface::SetScreen({1080, 1920});
        Session::Get().Program.Frame(0.02f);
        view->shopListSectionAdapter->InitItemAdapter({std::make_shared<ShopSectionModel>(shelf)});
        Session::Get().Program.Frame(0.02f);
        Open();
        // A shop that left out some cards would seem fast, so their number is checked before
        // anything is measured.
        if (view->Owner().GetAllInChildren<ShopItemCommonView>().size() < 100) throw Error("Something is missing");
    }
    // Updates the adapter and the layout here instead of leaving them to the next frame, so that
    // their time is part of the measurement.
    void Open() {
        // The cast isn't checked: the presenters of this adapter must be of this type.
        for (auto* section : view->shopListSectionAdapter->GetPresenters())
            static_cast<ShopSectionPresenter*>(section)->RefreshContent();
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
