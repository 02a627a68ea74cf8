#include "Engine/Render/ReadAhead.h"

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Render/Art.h"
#include "Engine/UI/Image.h"

namespace Engine {

void ReadAhead::Continue() {
    constexpr std::chrono::microseconds most(500);
    const auto begin = std::chrono::steady_clock::now();
    if (files.empty()) files = Assets::FilesEnding(".template");
    while (std::chrono::steady_clock::now() - begin < most) {
        if (!pictures.empty()) {
            Art::SizeOf(pictures.back());
            pictures.pop_back();
        } else if (next < files.size()) {
            ReadTemplate(files[next++]);
        } else {
            return;
        }
    }
}

void ReadAhead::ReadTemplate(const std::string& file) {
    if (!file.starts_with("screens/")) return;
    std::string_view address = std::string_view(file).substr(file.rfind('/') + 1);
    address.remove_suffix(std::string_view(".template").size());
    const auto read = Assets::Load<Template>(address);
    if (!read.Succeeded()) return Assets::Release<Template>(address); // the screen tries again
    templates.push_back(read);
    for (const Image* image : read->Root().GetAllInChildren<Image>(true)) {
        if (!image->Sprite.Empty()) pictures.push_back(image->Sprite);
    }
    for (SkeletonView* figure : read->Root().GetAllInChildren<SkeletonView>(true)) {
        if (!figure->Address.empty()) figure->Data();
    }
}

} // namespace Engine
