/*
 * Turns the command line into an Options value in one pass from left to right. Options that need a
 * value take the following argument through a shared helper, and numbers must be readable up to
 * their last character. The first bad argument throws an Error, so the caller never gets
 * half-filled Options. A repeated option overwrites its earlier value.
 */
#include "Engine/Application/Options.h"

#include "Engine/Base/Error.h"

#include <charconv>

namespace Engine {

// Reads two numbers separated by one comma: "12,-3.5" gives x = 12 and y = -3.5, where y holds the
// Z of the scene. from_chars skips no spaces, so "12, 3" is rejected, as is text after the second
// number.
static Vector2 ReadPlace(std::string_view text) {
    Vector2 place;
    const char* const last = text.data() + text.size();
    auto x = std::from_chars(text.data(), last, place.x);
    if (x.ec == std::errc() && x.ptr != last && *x.ptr == ',') {
        auto z = std::from_chars(x.ptr + 1, last, place.y);
        if (z.ec == std::errc() && z.ptr == last) return place;
    }
    throw Error("--at needs a place X,Z in metres, not \"{0}\"", text);
}

Options Options::Read(std::span<const char* const> arguments) {
    Options options;
    for (size_t i = 0; i < arguments.size(); ++i) {
        std::string_view name = arguments[i];
        // Advancing i here makes the loop skip the value, which is thus never read as an option
        // name. An empty argument counts as missing.
        auto value = [&] {
            if (i + 1 == arguments.size() || !*arguments[i + 1]) throw Error("{0} needs a value", name);
            return std::string_view(arguments[++i]);
        };
        if (name == "--headless") {
            options.Headless = true;
        } else if (name == "--frames") {
            std::string_view text = value();
            auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), options.Frames);
            // 0 is refused, since in Options it stands for no frame count given; the test of end
            // refuses input such as "10x".
            if (error != std::errc() || end != text.data() + text.size() || options.Frames < 1)
                throw Error("--frames needs a number from 1 on, not \"{0}\"", text);
        } else if (name == "--shot") {
            options.Shot = value();
            if (!options.Shot.ends_with(".png")) throw Error("--shot writes a .png file, not \"{0}\"", options.Shot);
        } else if (name == "--data") {
            options.Data = value();
        } else if (name == "--cloud") {
            options.Cloud = value();
        } else if (name == "--scene") {
            options.Scene = value();
        } else if (name == "--link") {
            options.Link = value();
        } else if (name == "--at") {
            options.At = ReadPlace(value());
        } else if (name == "--profile") {
            options.Profile = true;
        } else if (name == "--help") {
            options.Help = true;
        } else {
            throw Error("There is no option {0}; --help tells them all", name);
        }
    }
    return options;
}

std::string Options::Usage() {
    return "./play [--dev] [options]\n"
           "  --dev           includes developer tools: console, cheats, the test scene Arena\n"
           "  --headless      runs without window and sound, as fast as possible\n"
           "  --frames N      ends after N frames; headless the default is 600\n"
           "  --shot FILE     saves the last frame as a .png picture\n"
           "  --data DIR      folder for saves and preferences\n"
           "  --cloud DIR     folder for accounts and backups, to be shared by several --data folders\n"
           "  --scene NAME    starts with this scene of assets\n"
           "  --link ADDRESS  starts as if this deep link had opened the game\n"
           "  --at X,Z        starts with the camera at this position of the scene, in metres\n"
           "  --profile       logs at the end how long each step of a frame took\n";
}

} // namespace Engine
