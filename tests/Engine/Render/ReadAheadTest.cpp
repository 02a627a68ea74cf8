// Reading ahead: which templates are read before a screen needs them, and that they stay in memory.
#include "Engine/Render/ReadAhead.h"
#include "Engine/Data/Files.h"
#include "Engine/UI/Register.h"

#include <filesystem>
#include <gtest/gtest.h>

using namespace Engine;

TEST(ReadAhead, KeepsTheTemplatesOfScreens) {
    const std::string before = Assets::Folder();
    const std::string folder = (std::filesystem::temp_directory_path() / "wayfar-read-ahead").string();
    std::filesystem::remove_all(folder);
    WriteFileWhole(folder + "/screens/inn/InnView.template", "InnView\n  sign < InnSign\n");
    WriteFileWhole(folder + "/screens/blocks/InnSign.template", "InnSign\n  lamp  Image Sprite=lamp\n");
    WriteFileWhole(folder + "/units/Guest.template", "Guest\n  hat  Image Sprite=hat\n");
    Assets::SetFolder(folder);
    RegisterInterface();
    ReadAhead ahead;
    for (int frame = 0; frame < 20; ++frame) ahead.Continue();

    // Whatever is read from now on finds other files.
    for (const char* file : {"/screens/inn/InnView.template", "/units/Guest.template"})
        WriteFileWhole(folder + file, "Late\n");
    Assets::ReleaseUnused(); // as after loading a scene
    EXPECT_TRUE(Assets::Load<Template>("InnView")->Root().Find("sign/lamp"));
    EXPECT_FALSE(Assets::Load<Template>("Guest")->Root().Find("hat"));
    Assets::SetFolder(before);
    std::filesystem::remove_all(folder);
}
