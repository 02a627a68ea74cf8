/*
 * Turns addresses into shared assets and remembers each outcome, failures included. Load looks in
 * a table for the asset kind; on a miss it makes an entry, resolves a label to its first address
 * and runs the loader registered for that kind. The text and picture loaders go through FindFile,
 * which uses an index of the asset folder built on first need. All of this lives in one State, and
 * SetFolder resets everything in it but the loaders.
 */
#include "Engine/Scene/Assets.h"

#include "Engine/Base/Log.h"
#include "Engine/Data/Files.h"
#include "Engine/Scene/Template.h"

namespace Engine {

struct Assets::State {
    std::string Folder = "assets";
    bool FilesKnown = false;
    // File for each trailing part of a path: "ui/icons/Sword.png", "icons/Sword.png", "Sword.png".
    std::unordered_map<std::string, std::string> Files;
    std::unordered_map<std::string, std::vector<std::string>> Labels;

    std::unordered_map<TypeKey, Loader> Loaders;
    std::unordered_map<TypeKey, std::unordered_map<std::string, std::shared_ptr<AssetEntry>>> Entries;

    void LearnFiles() {
        if (std::exchange(FilesKnown, true)) return;
        for (const std::string& file : ListFiles(Folder)) {
            // Starts at 0 and then just after each slash, so "ui/icons/Sword.png" is filed from
            // positions 0, 3 and 9. emplace keeps an existing entry, so of two files that share a
            // trailing part the one listed first wins.
            for (size_t at = 0; at != std::string::npos; at = file.find('/', at)) {
                if (at) ++at;
                Files.emplace(file.substr(at), file);
            }
        }
        LearnLabels();
    }

    // Labels in `addresses.txt`: "preload: Sword Shield".
    void LearnLabels() {
        std::string text = ReadFileIfThere(Folder + "/addresses.txt").value_or("");
        for (std::string_view rest = text; !rest.empty();) {
            std::string_view line = rest.substr(0, rest.find('\n'));
            rest.remove_prefix(std::min(line.size() + 1, rest.size()));
            size_t colon = line.find(':');
            if (colon == std::string_view::npos || line.starts_with('#')) continue;
            auto& addresses = Labels[std::string(line.substr(0, colon))];
            line.remove_prefix(colon + 1);
            while (!line.empty()) {
                // Splits at blanks, tabs and the \r of Windows line ends. In " Sword Shield" the
                // first word is empty and is skipped, as between doubled blanks.
                std::string_view word = line.substr(0, line.find_first_of(" \t\r"));
                line.remove_prefix(std::min(word.size() + 1, line.size()));
                if (!word.empty()) addresses.emplace_back(word);
            }
        }
    }
};

Assets::State& Assets::Get() {
    // Allocated once and never freed, so the state still exists while other static objects are
    // destroyed.
    static State& state = *[] {
        auto* state = new State;
        state->Loaders[KeyOf<TextAsset>()] = [](const std::string& address) {
            std::string file = FindFile(address, {"txt", "csv", "json", "md"});
            if (file.empty()) throw Error("there is no such text");
            return std::make_shared<TextAsset>(TextAsset{ReadText(file)});
        };
        state->Loaders[KeyOf<Sprite>()] = [](const std::string& address) {
            // A missing file is no failure here: the sprite gets an empty File, and its load
            // succeeds.
            auto sprite = std::make_shared<Sprite>(Sprite{address, FindFile(address, {"png", "jpg", "shape"})});
            if (sprite->IsStandIn()) Log::Info("There is no picture \"{0}\" yet; a drawn one takes its place", address);
            return sprite;
        };
        state->Loaders[KeyOf<SpriteAtlas>()] = [](const std::string& address) {
            return std::make_shared<SpriteAtlas>(SpriteAtlas{address});
        };
        state->Loaders[KeyOf<Template>()] = &Template::Load;
        return state;
    }();
    return state;
}

std::shared_ptr<AssetEntry> Assets::Load(TypeKey kind, std::string_view address) {
    auto& entry = Get().Entries[kind][std::string(address)];
    if (entry) return entry;
    // The entry is in the table before its loader runs, so a loader that asks for its own address
    // gets this unfinished entry instead of recursing. The local pointer keeps it alive if the
    // loader releases the address meanwhile. A failed entry stays too, so there is no second try
    // until it is released.
    auto loading = entry = std::make_shared<AssetEntry>(AssetEntry{std::string(address), "", nullptr, true});
    try {
        auto loader = Get().Loaders.find(kind);
        if (loader == Get().Loaders.end()) throw Error("nobody knows how to load one");
        if (address.empty()) throw Error("it has no address");
        auto addresses = AddressesOf(address);
        // Calls a copy, because the loader may itself call SetLoader and replace the stored
        // function while it runs.
        loading->Value = Loader(loader->second)(addresses.front());
        if (!loading->Value) loading->Failure = "it is not there";
    } catch (const std::exception& error) { loading->Failure = error.what(); }
    loading->Loading = false;
    if (!loading->Value) Log::Error("The {0} \"{1}\" cannot be loaded: {2}", kind->Name, address, loading->Failure);
    return loading;
}

void Assets::SetLoader(TypeKey kind, Loader load) { Get().Loaders[kind] = std::move(load); }

void Assets::Release(TypeKey kind, std::string_view address) { Get().Entries[kind].erase(std::string(address)); }

size_t Assets::ReleaseUnused() {
    size_t count = 0;
    // A released asset may have held others.
    for (size_t before = SIZE_MAX; before != count;) {
        before = count;
        for (auto& [kind, entries] : Get().Entries) {
            count += std::erase_if(entries, [](auto& item) {
                const std::shared_ptr<AssetEntry>& entry = item.second;
                // Only the table may hold the entry, and only the entry its value; after a failed
                // load the value's count is 0. If A holds B and B is visited first, this pass
                // frees A and the next one B.
                return !entry->Loading && entry.use_count() == 1 && entry->Value.use_count() <= 1;
            });
        }
    }
    return count;
}

void Assets::SetFolder(std::string folder) {
    State& state = Get();
    state.Folder = std::move(folder);
    state.FilesKnown = false;
    state.Files.clear();
    state.Labels.clear();
    state.Entries.clear();
}

const std::string& Assets::Folder() { return Get().Folder; }

std::string Assets::FindFile(std::string_view address, std::initializer_list<std::string_view> endings) {
    State& state = Get();
    state.LearnFiles();
    std::string name;
    for (std::string_view ending : endings) {
        // With png and jpg, "Sword" is looked up as "Sword.png", then "Sword.jpg". "Sword.png" is
        // tried as "Sword.png.png" and then as it stands, because it already has that ending.
        name.assign(address).append(".").append(ending);
        if (auto found = state.Files.find(name); found != state.Files.end()) return found->second;
        if (!address.ends_with(std::string_view(name).substr(address.size()))) continue;
        if (auto found = state.Files.find(std::string(address)); found != state.Files.end()) return found->second;
    }
    return "";
}

std::vector<std::string> Assets::FilesEnding(std::string_view ending) { return ListFiles(Folder(), ending); }

std::string Assets::ReadText(std::string_view file) { return ReadFile(PathInside(Folder(), file)); }

std::vector<std::string> Assets::AddressesOf(std::string_view label) {
    State& state = Get();
    state.LearnFiles();
    auto found = state.Labels.find(std::string(label));
    if (found != state.Labels.end() && !found->second.empty()) return found->second;
    // The result is never empty, which Load relies on when it takes the first address.
    return {std::string(label)};
}

std::shared_ptr<Sprite> SpriteAtlas::Find(std::string_view name) const { return Assets::Load<Sprite>(name).Result(); }

} // namespace Engine
