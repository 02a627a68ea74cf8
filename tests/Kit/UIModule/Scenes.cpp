/*
 * Sets up the small game in which the screen tests run. The constructor of ScenesTest writes a
 * popup template, text tables, two scenes and two animated views into the test's own asset folder,
 * then starts the program and waits for scene First. AddAsset does the writing and points Assets
 * at that folder, and tests use it to add files of their own.
 */
#include "Kit/UIModule/Scenes.h"

#include "Engine/Data/Files.h"
#include "Engine/Scene/Assets.h"
#include "Kit/Localization/StringTables.h"

namespace Kit {

namespace {
const char* scene = "Canvas  Canvas  RootUICanvas  BaseSceneInstaller\n"
                    "    rootUIShow  inset=0\n"
                    "    rootUIClosed  inset=0 active=false\n"
                    "    rootUIOverlay  inset=0\n";

// A transition of 0.1 s.
const char* animated = "{0}  inset=0  {0}  TweenTransition\n"
                       "    panel size=600,600  Image\n"
                       "        btnClose size=200,100  Button\n"
                       "        btnBuy size=200,100 at=0,200  Button\n"
                       "        txtTitle  Text Touchable=false\n"
                       "        + TweenAnimation Id=Intro Kind=Scale To=0 IsFrom=true Duration=0.1\n"
                       "        + TweenAnimation Id=Outro Kind=Fade To=0 Duration=0.1\n";
} // namespace

ScenesTest::ScenesTest() {
    // Has to be the first AddAsset: ReadFile runs before the call, while Assets::Folder() is still
    // the real one. Afterwards it is the test's folder.
    AddAsset("UIPopupNotice.template", ReadFile(Assets::Folder() + "/kit/UIPopupNotice.template"));
    AddAsset("localization/Languages.csv", "Code,Name,Font\nen,English,\n");
    AddAsset("localization/Default Table.csv", "Key,en\nnotice_ok,OK\nnotice_cancel,Cancel\n");
    StringTables::Reload();
    for (const char* name : {"First", "Second"}) AddAsset(Format("{0}.scene", name), scene);
    for (const char* name : {"AnimatedShopView", "BagPopupView"})
        AddAsset(Format("{0}.template", name), Format(animated, name));
    Start();
    Finish(director->LoadSingleSceneAsync("First"));
}

void ScenesTest::AddAsset(std::string_view name, std::string_view text) const {
    WriteFileWhole(Format("{0}/assets/{1}", folder, name), text);
    Assets::SetFolder(folder + "/assets");
}

} // namespace Kit
