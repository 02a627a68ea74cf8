#pragma once
// Advertisement service (mediation of several networks). Results are reported by events, never within the frame of the
// request.

#include "Engine/Async/Event.h"
#include "Engine/Services/StandIn.h"

namespace Engine {

enum class EAdFormat : uint8_t { Banner, MediumRectangle, Interstitial, Rewarded, AppOpen };
REFLECT_ENUM(EAdFormat, Banner, MediumRectangle, Interstitial, Rewarded, AppOpen)

enum class EAdPlace : uint8_t {
    TopLeft,
    TopCenter,
    TopRight,
    CenterLeft,
    Centered,
    CenterRight,
    BottomLeft,
    BottomCenter,
    BottomRight
};
REFLECT_ENUM(EAdPlace, TopLeft, TopCenter, TopRight, CenterLeft, Centered, CenterRight, BottomLeft, BottomCenter,
             BottomRight)
enum class EAdEvent : uint8_t {
    Loaded,
    LoadFailed,
    Displayed,
    DisplayFailed,
    Clicked,
    RewardEarned,
    RevenuePaid,
    Expanded,
    Collapsed,
    Hidden
};

struct AdEvent {
    EAdEvent Kind;
    EAdFormat Format;
    std::string Unit, Placement;
    std::string Network, NetworkPlacement = {}, Creative = {}, Dsp = {}; // who paid, and for what
    double Revenue = 0;                                                  // US dollars
    std::string RevenuePrecision = {};                                   // "exact", "estimated"
    double Latency = 0;                                                  // loading time in milliseconds
    std::string Message = {};                                            // of an error
};

class IAds {
public:
    virtual ~IAds() = default;
    virtual Task<> Initialize(std::string key, std::string userId) = 0;
    virtual bool IsInitialized() const = 0;

    virtual void Load(EAdFormat format, const std::string& unit) = 0;
    virtual bool IsReady(EAdFormat format, const std::string& unit) const = 0;
    virtual void Show(EAdFormat format, const std::string& unit, const std::string& placement) = 0;
    // Banners and rectangles stay until they are hidden or removed. Without a width, a banner is as wide as the screen.
    virtual void Place(EAdFormat format, const std::string& unit, EAdPlace place, int width, int height) = 0;
    virtual void Hide(EAdFormat format, const std::string& unit) = 0;
    virtual void Remove(EAdFormat format, const std::string& unit) = 0;

    Event<const AdEvent&> OnEvent;
};

// Offline fake: full-screen advertisements end at once and give their reward, unless a test says otherwise.
class LocalAds final : public IAds, public StandIn {
public:
    bool EarnsReward = true;

    Task<> Initialize(std::string key, std::string userId) override;
    bool IsInitialized() const override { return initialized; }
    void Load(EAdFormat format, const std::string& unit) override;
    bool IsReady(EAdFormat format, const std::string& unit) const override;
    void Show(EAdFormat format, const std::string& unit, const std::string& placement) override;
    void Place(EAdFormat format, const std::string& unit, EAdPlace place, int width, int height) override;
    void Hide(EAdFormat format, const std::string& unit) override;
    void Remove(EAdFormat format, const std::string& unit) override { Places.erase({format, unit}); }

    struct Placed {
        EAdPlace Where = EAdPlace::BottomCenter;
        int Width = 0, Height = 0;
        bool IsShown = false;
    };
    std::map<std::pair<EAdFormat, std::string>, Placed> Places;

private:
    Task<> RunLoad(EAdFormat format, std::string unit);
    Task<> RunShow(EAdFormat format, std::string unit, std::string placement);
    void Tell(EAdEvent kind, EAdFormat format, const std::string& unit, const std::string& placement,
              const std::string& message = {});

    std::vector<std::pair<EAdFormat, std::string>> ready;
    bool initialized = false;
};

} // namespace Engine
