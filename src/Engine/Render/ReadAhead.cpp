#include "Engine/Render/ReadAhead.h"

#include "Engine/Animation/SkeletonView.h"
#include "Engine/Render/Art.h"
#include "Engine/UI/Fonts.h"
#include "Engine/UI/Image.h"

namespace Engine {

void ReadAhead::Continue() {
    constexpr std::string_view ending = ".template";
    constexpr std::chrono::microseconds most(500); // per frame
    const auto begin = std::chrono::steady_clock::now();
    if (!std::exchange(hasBegun, true)) {
        for (const std::string& file : Assets::FilesEnding(ending)) {
            if (!file.starts_with("screens/")) continue;
            const size_t name = file.rfind('/') + 1;
            steps.emplace_back(
                [this, address = file.substr(name, file.size() - name - ending.size())] { ReadTemplate(address); });
        }
        std::ranges::reverse(steps); // `screens/blocks` first: the other templates contain them
        // A font is opened when its first letter is measured. Those of other scripts take longest and come first, while
        // the game is loading.
        for (const char32_t letter : {U'語', U'ก'}) {
            for (const bool isBold : {false, true})
                steps.emplace_back([=] { FontMetrics::Current().Advance({}, letter, isBold); });
        }
    }
    while (!steps.empty() && std::chrono::steady_clock::now() - begin < most) {
        const auto step = std::move(steps.back());
        steps.pop_back();
        step();
    }
}

void ReadAhead::ReadTemplate(std::string_view address) {
    const auto read = Assets::Load<Template>(address);
    if (!read.Succeeded()) return Assets::Release<Template>(address); // the screen will try again
    templates.push_back(read);
    for (const Image* image : read->Root().GetAllInChildren<Image>(true)) {
        if (!image->Sprite.Empty()) steps.emplace_back([sprite = image->Sprite] { Art::SizeOf(sprite); });
    }
    for (SkeletonView* figure : read->Root().GetAllInChildren<SkeletonView>(true)) {
        if (!figure->Address.empty()) steps.emplace_back([figure] { figure->Animation(); });
    }
}

} // namespace Engine
