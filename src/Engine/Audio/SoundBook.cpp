/*
 * Parses all scores once, then picks one for each requested address: the exact name first, then
 * the best match by words, then a fallback. A clip is built from the address asked for and the
 * chosen score, so many addresses may share one sound.
 */
#include "Engine/Audio/SoundBook.h"
#include "Engine/Base/IgnoreCase.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/Files.h"
#include "Engine/Scene/Assets.h"

namespace Engine {

namespace {

// "SFX/world/Drop_Item.wav" → "drop_item"
std::string NameIn(std::string_view address) {
    address.remove_prefix(address.find_last_of("/\\") + 1); // npos + 1 = 0
    return Lower(address.substr(0, address.find('.')));
}

} // namespace

SoundBook::SoundBook() {
    for (const std::string& file : ListFiles(Assets::Folder(), ".sound")) {
        try {
            sounds.push_back({NameIn(file), ParseScore(Assets::ReadText(file), file)});
        } catch (const std::exception& error) { Log::Error("{0}", error.what()); }
    }
}

std::shared_ptr<AudioClip> SoundBook::Make(const std::string& address) const {
    const std::string name = NameIn(address), whole = Lower(address);
    const Sound* best = nullptr;
    size_t most = 0;
    // Second pass over the whole address, for music only: the folder may contain a known word.
    for (const std::string* text : {&name, &whole}) {
        for (const Sound& sound : sounds) {
            if (sound.Name == name) return std::make_shared<AudioClip>(address, sound.Score);
            if (text == &whole && !sound.Score.Loops) continue;
            // Each word found counts its length, so "button_click" scores 11 with the words button
            // and click. On a tie the later sound wins. The text is lower case, so the words must
            // be, too.
            size_t known = 0;
            for (const std::string& word : sound.Score.Words)
                known += text->find(word) == std::string::npos ? 0 : word.size();
            if (known > 0 && known >= most) best = &sound, most = known;
        }
        if (best) break;
    }
    // "click" stands in for anything unknown, or the first sound if there is no such file.
    if (!best && !sounds.empty()) {
        auto click =
            std::find_if(sounds.begin(), sounds.end(), [](const Sound& sound) { return sound.Name == "click"; });
        best = click == sounds.end() ? &sounds.front() : &*click;
    }
    return best ? std::make_shared<AudioClip>(address, best->Score) : nullptr;
}

} // namespace Engine
