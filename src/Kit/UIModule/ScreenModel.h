#pragma once
// What a screen is opened with, when it is only known at run time which screen that is: from a link, or by the mode that
// is played.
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
    // A new one with default values, for whoever reads it from a text.
    explicit AnyScreenModel(const TypeInfo& type) : type(type.Key) {
        auto made = std::make_shared<AnyValue>(type);
        value = std::shared_ptr<void>(made, made->Get());
    }

    explicit operator bool() const { return value != nullptr; }
    TypeKey Type() const { return type; }
    void* Get() const { return value.get(); }

    // Null when it is of another class. One of a family is found by its real class.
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
