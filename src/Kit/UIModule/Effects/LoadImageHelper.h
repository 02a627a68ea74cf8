#pragma once
// Pictures whose addresses come from tables, or from the web.
//
//     View->icon->Sprite = LoadImageHelper::LoadLocalSprite(record.Icon);
//     images.LoadSpriteFromUrl(View->banner, news.Picture).Forget();      // images: a constructor's LoadImageHelper&
//
// A cell that was forgotten in the table is told in the log and shown as the picture "None_Texture". An address whose
// picture nobody has painted yet gets a drawn stand-in from the renderer.
//
// Every web address is asked for once in a run: what has come stays, and what has failed stays failed.

#include "Engine/Async/Task.h"
#include "Engine/Services/Device.h"
#include "Engine/UI/Image.h"

namespace Kit {

class LoadImageHelper {
public:
    explicit LoadImageHelper(INetwork& network) : network(network) {}

    static Name LoadLocalSprite(std::string_view address);

    Task<Name> LoadSpriteFromUrl(std::string url); // none when it failed
    // The image is invisible, with a "LoadingIcon" in it, until the picture fades in. While somebody else waits for the
    // same picture nothing happens to it. The caller may change the icon.
    Task<> LoadSpriteFromUrl(Ref<Image> image, std::string url, std::function<void(Image&)> onLoadingIconLoaded = {});

private:
    static Task<> Download(INetwork& network, std::string url, CompletionSource<> end);

    INetwork& network;
    std::map<std::string, CompletionSource<>> downloads; // by web address; also those that are over
};

} // namespace Kit
