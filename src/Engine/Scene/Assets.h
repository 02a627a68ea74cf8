#pragma once
// Everything the game shows and plays, asked for by address.
//
//     Object& popup = Assets::Load<Template>("UIPopupNotice")->Instantiate(&canvas);
//     std::shared_ptr<AudioClip> clip = co_await Assets::Load<AudioClip>("MenuMusic");
//     for (auto& icon : Assets::LoadAll<Sprite>("preload")) …
//
// An address is the name of a file of `assets`, with or without folders and ending, or a name that
// `assets/addresses.txt` gives to one file or to many. The module that knows a kind of asset says how it is loaded:
//
//     Assets::SetLoader<AudioClip>([](const std::string& address) { … return clip; });   // an exception is a failure
//
// All files lie on the device, so a load is finished when Load returns. Whoever asks again shares the result.

#include "Engine/Base/Error.h"
#include "Engine/Base/TypeName.h"

namespace Engine {

struct AssetEntry {
    std::string Address, Failure;
    std::shared_ptr<void> Value;
    bool Loading = false;
};

// What a load gives back. Copies speak for the same load, and keep its result alive.
template<class T> class AssetHandle {
public:
    AssetHandle() = default; // of no load; waiting for it ends at once
    explicit AssetHandle(std::shared_ptr<AssetEntry> entry) : entry(std::move(entry)) {}

    bool IsValid() const { return entry != nullptr; }
    bool IsDone() const { return entry && !entry->Loading; } // false only for an asset that asks for itself
    bool Succeeded() const { return entry && entry->Value; }
    std::string_view Failure() const { return entry ? std::string_view(entry->Failure) : "Nothing was asked for"; }
    std::shared_ptr<T> Result() const {
        return entry ? std::static_pointer_cast<T>(entry->Value) : nullptr;
    } // null when it failed
    std::shared_ptr<T> Wait() const { return Result(); }
    template<class F> void OnCompleted(F&& f) const { f(*this); }

    T* operator->() const {
        if (!Succeeded())
            throw Error("The {0} \"{1}\" is used but not there: {2}", TypeName<T>(), entry ? entry->Address : "",
                        Failure());
        return static_cast<T*>(entry->Value.get());
    }
    T& operator*() const { return *operator->(); }

    bool await_ready() const { return true; }
    template<class Waiting> void await_suspend(Waiting) const {}
    std::shared_ptr<T> await_resume() const { return Result(); }

private:
    std::shared_ptr<AssetEntry> entry;
};

class Assets {
public:
    template<class T> static AssetHandle<T> Load(std::string_view address) {
        return AssetHandle<T>(Load(KeyOf<T>(), address));
    }
    template<class T> static std::vector<AssetHandle<T>> LoadAll(std::string_view label) {
        std::vector<AssetHandle<T>> all;
        for (const std::string& address : AddressesOf(label)) all.push_back(Load<T>(address));
        return all;
    }
    template<class T> static void SetLoader(std::function<std::shared_ptr<T>(const std::string& address)> load) {
        SetLoader(KeyOf<T>(), std::move(load));
    }

    // The next Load begins anew. Whoever still holds the result keeps it.
    template<class T> static void Release(std::string_view address) { Release(KeyOf<T>(), address); }
    static size_t ReleaseUnused(); // all that nobody holds; says how many

    // Files: names are relative to the folder of assets, and never lead out of it. ------------------------------------
    static void SetFolder(std::string folder); // "assets" until then
    static const std::string& Folder();
    // The file of an address with one of these endings, in their order; empty when there is none.
    static std::string FindFile(std::string_view address, std::initializer_list<std::string_view> endings);
    static std::vector<std::string> FilesEnding(std::string_view ending); // ".scene"
    static std::string ReadText(std::string_view file);
    // What a label stands for; any other address stands for itself.
    static std::vector<std::string> AddressesOf(std::string_view label);

private:
    using Loader = std::function<std::shared_ptr<void>(const std::string&)>;
    struct State;
    static State& Get();
    static std::shared_ptr<AssetEntry> Load(TypeKey kind, std::string_view address);
    static void SetLoader(TypeKey kind, Loader load);
    static void Release(TypeKey kind, std::string_view address);
};

// A text file: stories, licences, tables.
struct TextAsset {
    std::string Text;
};

// A picture. Whoever draws finds it by its address, and paints a stand-in when there is no file.
struct Sprite {
    std::string Address, File;
    bool IsStandIn() const { return File.empty(); }
};

// Pictures that were packed together: asking for one by its name finds the picture of that address.
struct SpriteAtlas {
    std::string Address;
    std::shared_ptr<Sprite> Find(std::string_view name) const;
};

} // namespace Engine
