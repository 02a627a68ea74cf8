/*
 * Turns picture addresses into sprite names and fetches pictures by URL. The first request for a
 * URL starts Download; later ones await the completion kept in the downloads map, and each then
 * looks in Downloads for the outcome. The overload with an image wraps this in a loading icon and
 * a fade.
 */
#include "Kit/UIModule/Effects/LoadImageHelper.h"

#include "Engine/Animation/Tween.h"
#include "Engine/Base/Log.h"
#include "Engine/Scene/Downloads.h"
#include "Kit/Utilities/ObjectPoolManager.h"

namespace Kit {

Name LoadImageHelper::LoadLocalSprite(std::string_view address) {
    if (!address.empty()) return Name(address);
    Log::Error("[GameAssets] Unable to load sprite: key is empty or null");
    return Name("None_Texture");
}

Task<> LoadImageHelper::Download(INetwork& network, std::string url, CompletionSource<> end) {
    try {
        std::string bytes = co_await network.Download(url);
        // Neither PNG nor JPEG, such as the login page of a captive portal.
        if (!bytes.starts_with("\x89PNG") && !bytes.starts_with("\xFF\xD8")) throw Unavailable("This is no picture");
        Downloads::Add(url, std::move(bytes));
    } catch (const std::exception& error) { Log::Failure(error, "{0}: {1}", url); }
    // Reached after a failure too, because the exception is caught above. Otherwise everyone
    // awaiting this URL would hang; instead they resume and find no entry in Downloads.
    end.Set();
}

Task<Name> LoadImageHelper::LoadSpriteFromUrl(std::string url) {
    auto [place, isNew] = downloads.try_emplace(url);
    CompletionSource<> end = place->second;
    if (isNew) Download(network, url, end).Forget();
    co_await end.AsTask();
    if (Downloads::Find(url)) co_return Name(url);
    Log::Warning("LoadTextureFromUrl {0} - Null texture", url);
    co_return Name();
}

Task<> LoadImageHelper::LoadSpriteFromUrl(Ref<Image> image, std::string url,
                                          std::function<void(Image&)> onLoadingIconLoaded) {
    if (Downloads::Find(url)) image->Sprite = url;
    // This has to come before the inner LoadSpriteFromUrl, which adds the URL to the map itself.
    if (Downloads::Find(url) || downloads.contains(url)) co_return;
    const float alpha = image->Color.a;
    image->Color.a = 0;
    Ref<Image> icon = &ObjectPoolManager::Instance().Spawn<Image>("LoadingIcon", &image->Owner());
    if (onLoadingIconLoaded) onLoadingIconLoaded(*icon);
    Name sprite = co_await LoadSpriteFromUrl(url);
    if (!image || sprite == Name()) co_return;
    if (icon) Recycle(*icon);
    image->Sprite = sprite;
    Tween::Float(0, alpha, 0.5f, [image](float now) {
        // The image may be destroyed during the half second of the fade, so each step tests the
        // reference again.
        if (image) image->Color.a = now;
    });
}

} // namespace Kit
