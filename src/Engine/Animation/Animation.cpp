/*
 * Connects addresses to loaders: a figure comes from the FigureBook, while timelines and animators
 * are parsed from a file by Read. A missing or broken timeline is replaced, but a missing animator
 * stays null, and Animator then makes its states itself.
 */
#include "Engine/Animation/Animation.h"
#include "Engine/Animation/FigureBook.h"
#include "Engine/Base/Log.h"
#include "Engine/Scene/Assets.h"

namespace Engine {

namespace {

// A missing file gives null without a message; a broken one is logged and gives null too.
template<class T> std::shared_ptr<T> Read(const std::string& address, std::string_view ending) {
    std::string file = Assets::FindFile(address, {ending});
    if (file.empty()) return nullptr;
    try {
        return std::make_shared<T>(T::Parse(Assets::ReadText(file), file));
    } catch (const std::exception& error) {
        Log::Error("{0}", error.what());
        return nullptr;
    }
}

} // namespace

void RegisterAnimation() {
    RegisterComponents<SkeletonView, TimelinePlayer, Animator, TweenAnimation>();
    // Copies of the lambda share one book, so its tables are read once, here.
    Assets::SetLoader<SkeletonData>(
        [book = std::make_shared<FigureBook>()](const std::string& address) { return book->Make(address); });
    // A timeline without a file lasts one second, so that code waiting for its end continues.
    Assets::SetLoader<Timeline>([](const std::string& address) {
        auto timeline = Read<Timeline>(address, "timeline");
        if (timeline) return timeline;
        Log::Info("There is no timeline \"{0}\" yet; an empty second takes its place", address);
        timeline = std::make_shared<Timeline>();
        timeline->Length = 1;
        return timeline;
    });
    Assets::SetLoader<AnimatorStates>(
        [](const std::string& address) { return Read<AnimatorStates>(address, "animator"); });
}

} // namespace Engine
