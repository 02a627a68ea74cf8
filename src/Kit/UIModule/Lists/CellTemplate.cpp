/*
 * Prepares the object that a list copies its cells from, and decides whether a refill keeps the
 * scroll position. The view class is registered, and tied to the address if no class is found
 * there, before the address is instantiated.
 */
#include "Kit/UIModule/Lists/CellTemplate.h"

#include "Engine/Scene/Template.h"
#include "Engine/UI/PlainLayout.h"
#include "Kit/UIModule/BaseView.h"

namespace Kit {

Object& MakeCellTemplate(RecycledList& list, std::string_view address, const ComponentClass& view) {
    ComponentClass::Register(view);
    if (!ComponentClass::Find(address)) Template::SetClass(address, view);
    Object& holder = Object::Create("~templates", &list.Owner());
    holder.SetActive(false); // components below an inactive object never awake
    Object& cell = Instantiate(address, &holder);
    if (auto* plain = cell.Get<PlainCell>()) cell.Require<RectTransform>().SetSize(plain->Size);
    return cell;
}

bool KeepsPlace(const RecycledList& list) {
    auto* view = list.Owner().GetInParents<BaseView>(true);
    // A list that is not active itself still keeps its place if the screen above it is merely
    // covered.
    return list.IsActiveAndEnabled() || (view && view->IsCovered());
}

} // namespace Kit
