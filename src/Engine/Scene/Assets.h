#pragma once
// Asset manager: loads templates, sounds, pictures and texts by address, and shares them.
//
//     Object& popup = Assets::Load<Template>("UIPopupNotice")->Instantiate(&canvas);
//     std::shared_ptr<AudioClip> clip = co_await Assets::Load<AudioClip>("MenuMusic");
//     for (auto& icon : Assets::LoadAll<Sprite>("preload")) …
//
// An address is the name of a file in `assets`, with or without folders and extension, or an alias from
// `assets/addresses.txt` for one file or several. Modules register a loader for each type of asset:
//
//     Assets::SetLoader<AudioClip>([](const std::string& address) { … return clip; });   // an exception is a failure
//
// All files are on the device, so a load is finished when Load returns. Further loads of an address share the result.

#include "Engine/Base/Error.h"
#include "Engine/Base/TypeName.h"

namespace Engine {

struct AssetEntry {
    std::string Address, Failure;
    std::shared_ptr<void> Value;
    bool Loading = false;
};

// Result of a load. Copies share it and keep it alive.
template<class T> class AssetHandle {
public:
    AssetHandle() = default; // refers to no load; awaiting it returns at once
    explicit AssetHandle(std::shared_ptr<AssetEntry> entry) : entry(std::move(entry)) {}

    bool IsValid() const { return entry != nullptr; }
    bool IsDone() const { return entry && !entry->Loading; } // false only for an asset that loads itself
    bool Succeeded() const { return entry && entry->Value; }
    std::string_view Failure() const { return entry ? std::string_view(entry->Failure) : "Nothing was asked for"; }
    std::shared_ptr<T> Result() const {
        return entry ? std::static_pointer_cast<T>(entry->Value) : nullptr;
    } // null if it failed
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

    // The next Load loads it again. Existing handles keep their result.
    template<class T> static void Release(std::string_view address) { Release(KeyOf<T>(), address); }
    static size_t ReleaseUnused(); // frees assets without handles; returns how many

    // ---- Files. Names are relative to the asset folder and never lead out of it.
    static void SetFolder(std::string folder); // by default "assets"
    static const std::string& Folder();
    // The file of an address with one of these extensions, in their order of priority; empty if there is none.
    static std::string FindFile(std::string_view address, std::initializer_list<std::string_view> endings);
    static std::vector<std::string> FilesEnding(std::string_view ending); // ".scene"
    static std::string ReadText(std::string_view file);
    // The addresses that a label stands for; any other address stands for itself.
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

// Address of a picture. The renderer loads it when it is drawn, or paints a placeholder if there is no file.
struct Sprite {
    std::string Address, File;
    bool IsStandIn() const { return File.empty(); }
};

// A named group of pictures: a picture is found by its name.
struct SpriteAtlas {
    std::string Address;
    std::shared_ptr<Sprite> Find(std::string_view name) const;
};

} // namespace Engine
