#pragma once
// Type-erased screen model, for screens whose class is known only at run time (deep links, game modes):
//
//     struct ResultModel : IScreenModel { … };                       // a family of models
//     struct TowerResultModel : ResultModel { … };
//
//     std::shared_ptr<ResultModel> model = mode.CreateResult();      // for a presenter that wants a TowerResultModel
//     screens.OpenScreen(mode.ResultPopup, model).Forget();

#include "Engine/Base/Reflect.h"

namespace Kit {

struct IScreenModel {
    virtual ~IScreenModel() = default;
};

class AnyScreenModel {
public:
    template<class T> AnyScreenModel(std::shared_ptr<T> model) : type(KeyOf<T>()), value(model) {
        if constexpr (std::derived_from<T, IScreenModel>) family = std::move(model);
    }
    template<class T> AnyScreenModel(T model) : AnyScreenModel(std::make_shared<T>(std::move(model))) {}
    // A new model with default values, to be filled from a text.
    explicit AnyScreenModel(const TypeInfo& type) : type(type.Key) {
        auto made = std::make_shared<AnyValue>(type);
        value = std::shared_ptr<void>(made, made->Get());
    }

    explicit operator bool() const { return value != nullptr; }
    TypeKey Type() const { return type; }
    void* Get() const { return value.get(); }

    // Null when the model is of another class. A model from a family is found by its real class.
    template<class T> std::shared_ptr<T> As() const {
        if (type == KeyOf<T>()) return std::static_pointer_cast<T>(value);
        if constexpr (std::derived_from<T, IScreenModel>) return std::dynamic_pointer_cast<T>(family);
        return nullptr;
    }

private:
    TypeKey type;
    std::shared_ptr<void> value;
    std::shared_ptr<IScreenModel> family;
};

} // namespace Kit
