#pragma once
// Loads images by address from tables, or by URL.
//
//     View->icon->Sprite = LoadImageHelper::LoadLocalSprite(record.Icon);
//     images.LoadSpriteFromUrl(View->banner, news.Picture).Forget();      // images: a constructor's LoadImageHelper&
//
// An empty address is logged and shown as "None_Texture". For an address without a picture the renderer draws a
// placeholder.
//
// Each URL is downloaded once per run; a failed download is not retried.

#include "Engine/Async/Task.h"
#include "Engine/Services/Device.h"
#include "Engine/UI/Image.h"

namespace Kit {

class LoadImageHelper {
public:
    explicit LoadImageHelper(INetwork& network) : network(network) {}

    static Name LoadLocalSprite(std::string_view address);

    Task<Name> LoadSpriteFromUrl(std::string url); // none when it failed
    // Hides the image behind a "LoadingIcon", which the caller may change, until the picture fades in. Does nothing
    // while another request for the same URL is running.
    Task<> LoadSpriteFromUrl(Ref<Image> image, std::string url, std::function<void(Image&)> onLoadingIconLoaded = {});

private:
    static Task<> Download(INetwork& network, std::string url, CompletionSource<> end);

    INetwork& network;
    std::map<std::string, CompletionSource<>> downloads; // by URL, finished ones included
};

} // namespace Kit
