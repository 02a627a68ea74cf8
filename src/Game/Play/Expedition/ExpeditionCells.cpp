/*
 * Fills a grid row from its model: texts, sprites and selection marks are set on binding, and a
 * tap hands the row's id to the model's callback.
 */
#include "Game/Play/Expedition/ExpeditionCells.h"

#include "Game/Data/Constants/LocalizeKeys.h"
#include "Game/Rules/Services/AssetService.h"
#include "Kit/Localization/TextLocalizer.h"

namespace Game {

void ExpeditionMapTicketPresenter::BindData(const ExpeditionMapTicketModel& map) {
    Localize(View->txtLevel, DefaultTable, Texts::ProfileLevel, map.Level);
    View->txtCount->Value = Format("x{0}", map.Count);
    View->imgRarity->Sprite = assets.GetAssetRarityBg(map.Rarity);
    View->imgIcon->Sprite = map.Icon;
    View->imgSelectedOverlay->SetActive(map.IsSelected);
    View->imgChecked->SetActive(map.IsSelected);
    // The lambda copies the model, so a later tap does not depend on the reference passed to this
    // call. OnClicked must be set, because calling an empty std::function throws.
    subscriptions += View->btnRow->OnClick.Subscribe([map] { map.OnClicked(map.Id); });
}

void ExpeditionModifierItemPresenter::BindData(const ExpeditionModifierItemModel& modifier) {
    Localize(View->txtName, DefaultTable, modifier.Name, modifier.Value);
    View->imgIcon->Sprite = modifier.Icon;
    View->imgSelectedOverlay->SetActive(modifier.IsSelected);
    View->imgChecked->SetActive(modifier.IsSelected);
    subscriptions += View->btnRow->OnClick.Subscribe([modifier] { modifier.OnClicked(modifier.Id); });
}

} // namespace Game
