#pragma once
// Device services: vibration, browser, network, and information about the device and the build.

#include "Engine/Services/StandIn.h"

namespace Engine {

class IHaptics {
public:
    virtual ~IHaptics() = default;
    virtual void PlayPreset(int preset) = 0;
    virtual void PlayEmphasis(float amplitude, float frequency) = 0;
    virtual void PlayConstant(float amplitude, float frequency, float seconds) = 0;
};

class IBrowser {
public:
    virtual ~IBrowser() = default;
    virtual void Open(const std::string& address) = 0;
};

class INetwork {
public:
    virtual ~INetwork() = default;
    virtual bool IsReachable() const = 0;
    virtual Task<std::string> Download(std::string address) = 0; // the content; ServiceError::Code is the HTTP status
};

enum class EPlatform : uint8_t { Android, Ios, WebGL, Editor, Other };
REFLECT_ENUM(EPlatform, Android, Ios, WebGL, Editor, Other)

// Id and language of the device. The id is random and stays the same while the game is installed.
struct DeviceInformation {
    std::string Id, Model, Make, System, SystemVersion;
    std::string Language, Country; // "en", "US"
};

class IDevice {
public:
    virtual ~IDevice() = default;
    virtual const DeviceInformation& Information() const = 0;
};

// The game targets phones; on a desktop it reports itself as an Android build, so that remote rules for Android apply.
struct BuildInformation {
    EPlatform Platform = EPlatform::Android;
    std::string Version = "0.5.0", BuildNumber = "1", PackageIdentifier = "com.wayfar.game";

    static const BuildInformation& Current();
    static void Set(BuildInformation information); // for tests
};

// ---- Offline fakes

class LocalDevice final : public IDevice, public StandIn {
public:
    LocalDevice();
    const DeviceInformation& Information() const override { return information; }

private:
    DeviceInformation information;
};

class LocalHaptics final : public IHaptics {
public:
    struct Pulse {
        int Preset = -1; // or the three values below
        float Amplitude = 0, Frequency = 0, Seconds = 0;
    };
    Pulse Last;
    int Count = 0;

    void PlayPreset(int preset) override { Play({.Preset = preset}); }
    void PlayEmphasis(float amplitude, float frequency) override {
        Play({.Amplitude = amplitude, .Frequency = frequency});
    }
    void PlayConstant(float amplitude, float frequency, float seconds) override {
        Play({.Amplitude = amplitude, .Frequency = frequency, .Seconds = seconds});
    }

private:
    void Play(const Pulse& pulse) {
        Last = pulse;
        ++Count;
    }
};

class LocalBrowser final : public IBrowser {
public:
    std::string Last;
    void Open(const std::string& address) override; // only logs the address
};

class LocalNetwork final : public INetwork, public StandIn {
public:
    std::map<std::string, std::string> Files; // content by address; others give 404

    bool IsReachable() const override { return Answer == EAnswer::Succeeds; }
    Task<std::string> Download(std::string address) override;
    bool IsServer() const; // it has files, or somebody wants it to fail
};

} // namespace Engine
