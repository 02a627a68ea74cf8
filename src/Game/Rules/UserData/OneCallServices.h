/*
 * Adapts plain functions to the payout and payment interfaces. BindPayout and BindPayment register
 * a factory with the container; when it runs, it resolves the owner and stores it by reference in
 * lambdas beside the function pointers. The virtual methods then call through those stored
 * functions, so the owner must outlive the service.
 */
#pragma once
// Payment and payout services that only forward a call to the owner of the asset. Define them where they are bound:
//
//     BindPayout<WorkerManager>(container, "Worker", [](auto& workers, auto&) { workers.AddRandomWorker(); });

#include "Engine/Base/Math.h"
#include "Foundation/ToolsCollection/Requirements.h"
#include "Kit/Localization/StringTables.h"

namespace Game {

// Displayed text of a payout: a localisation key and its arguments.
struct PayoutLine {
    std::string Key;
    TextArguments Arguments = {};
    std::string Text() const { return StringTables::Find(DefaultTable, Key, Arguments); }
};

class OneCallPayoutService : public IPayoutService {
public:
    std::string_view AssetType() const override { return Type; }
    Task<> ReceivePayout(std::shared_ptr<Asset> asset, std::string) override {
        Grant(*asset);
        co_return;
    }
    std::string GetPayoutDescription(const Asset& asset) const override {
        // Describe is optional, and calling an empty std::function would throw.
        return Describe ? Describe(asset).Text() : "";
    }

    std::string Type;
    std::function<void(const Asset&)> Grant;
    std::function<PayoutLine(const Asset&)> Describe;
};

class OneCallPaymentService : public IPaymentService {
public:
    std::string_view PaymentType() const override { return Type; }
    bool VerifyCost(const std::string& assetId, float value) const override { return Verify(assetId, value); }
    // Doesn't call Verify itself, so a caller that needs the check has to run VerifyCost first.
    Task<float> MakePayment(std::string assetId, float value) override {
        Pay(assetId, value);
        // Pay returns nothing to pass on, so the result is 0 whatever the value was.
        co_return 0;
    }

    std::string Type;
    // Called without a check for empty, as is Pay, so both must be set before use; BindPayment
    // sets them.
    std::function<bool(const std::string&, float)> Verify;
    std::function<void(const std::string&, float)> Pay;
};

template<class Owner> void BindPayout(Container& container, std::string type, void (*grant)(Owner&, const Asset&),
                                      PayoutLine (*describe)(const Asset&) = nullptr) {
    // [=] copies the type and the function pointers, so the factory doesn't depend on this call's
    // parameters when it runs.
    container.Bind<IPayoutService>().FromFactory([=](Container& services) {
        auto service = std::make_shared<OneCallPayoutService>();
        service->Type = type;
        service->Grant = [grant, &owner = services.Resolve<Owner>()](const Asset& asset) { grant(owner, asset); };
        // A null pointer becomes an empty std::function, which GetPayoutDescription tests for.
        // Wrapping it in a lambda, as for Grant, would hide the null.
        service->Describe = describe;
        return service;
    });
}

template<class Owner> void BindPayment(Container& container, std::string type,
                                       bool (*verify)(Owner&, const std::string&, float),
                                       void (*pay)(Owner&, const std::string&, float)) {
    container.Bind<IPaymentService>().FromFactory([=](Container& services) {
        Owner& owner = services.Resolve<Owner>();
        auto service = std::make_shared<OneCallPaymentService>();
        service->Type = type;
        service->Verify = [verify, &owner](const std::string& id, float value) { return verify(owner, id, value); };
        service->Pay = [pay, &owner](const std::string& id, float value) { pay(owner, id, value); };
        return service;
    });
}

} // namespace Game
