/*
 * Makes a figure for an address, from its own file if that can be read. Otherwise Dress matches
 * the words of the name against the tables from Kinds.txt to find a kind, copies that kind's
 * figure and changes its skin, size and colours. Hashes of the name make the choices, so a name
 * gets the same figure each time. The constructor fills the tables and later calls only read them;
 * `builds` keeps the figures of kinds for reuse.
 */
#include "Engine/Animation/FigureBook.h"
#include "Engine/Base/AddressWords.h"
#include "Engine/Base/LineReader.h"
#include "Engine/Base/Log.h"
#include "Engine/Scene/Assets.h"

namespace Engine {

namespace {

// Used when no figure file can be read. Its animations' names cover all common words.
constexpr std::string_view plainFigure = R"(
color body #8C9BB5
bone root - 0 0
shape body root body curve -20,0 -22,50 0,90 22,50 20,0
shape eyeLeft root #26303A flat ellipse -4 60 4 6
shape eyeRight root #26303A flat ellipse 12 60 4 6
animation Idle 1 a e i o u
  root size 0:1 0.5:1.03,0.97 1:1
)";

// The name within an address: "Units/Goblin_SkeletonData.asset" → "Goblin".
std::string NameIn(std::string_view address) {
    std::string name(NameInAddress(address));
    // The order matters: "Goblin_SkeletonData" first loses the word, then the "_". The size check
    // keeps a name that consists of just an ending from becoming empty.
    for (std::string_view ending : {"SkeletonData", "Skeleton", "_", "-"}) {
        if (name.size() > ending.size() && name.ends_with(ending)) name.erase(name.size() - ending.size());
    }
    return name;
}

// Null when the file is missing or broken.
std::shared_ptr<SkeletonData> Read(std::string_view name, int likes = 0) {
    std::string file = Assets::FindFile(name, {"figure"});
    if (file.empty() || likes > 8) return nullptr; // two figures that are `like` each other
    try {
        auto others = [&](std::string_view other) { return Read(other, likes + 1); };
        return std::make_shared<SkeletonData>(ParseSkeleton(Assets::ReadText(file), file, others));
    } catch (const std::exception& error) {
        Log::Error("{0}", error.what());
        return nullptr;
    }
}

} // namespace

// An error ends the reading but keeps the entries before it; with no kinds at all, Dress falls
// back to the plain figure.
FigureBook::FigureBook() {
    constexpr std::string_view path = "skeletons/Kinds.txt";
    try {
        std::string text = Assets::ReadText(path);
        LineReader line(text, path);
        while (line.Next()) {
            if (line.Take("kind")) {
                std::string figure(line.Word()), skin(line.Word());
                kinds.push_back({figure, skin, line.Words()});
            } else if (line.Take("size")) {
                float size = line.Number();
                factors.push_back({size, line.Words()});
            } else if (line.Take("colors")) {
                Palette palette{std::string(line.Word()), std::string(line.Word()), std::string(line.Word()), {}};
                // At least one colour is read, so Choices.size() is not 0 when Dress divides by
                // it.
                do {
                    auto color = ParseColor(line.Word());
                    if (!color) line.Fail("a colour cannot be read");
                    palette.Choices.push_back(*color);
                } while (!line.AtEnd());
                palettes.push_back(std::move(palette));
            } else {
                line.Fail("\"{0}\" is not known here", line.Peek());
            }
        }
    } catch (const std::exception& error) { Log::Error("{0}", error.what()); }
}

std::shared_ptr<SkeletonData> FigureBook::Make(std::string_view address) {
    std::string name = NameIn(address);
    auto figure = Read(name);
    if (!figure) {
        figure = Dress(name);
        Log::Warning("The figure \"{0}\" has no file; another one takes its place", name);
    }
    // Read and Dress both return a new object, so the name can be set without touching `builds`.
    figure->Name = address;
    return figure;
}

std::shared_ptr<SkeletonData> FigureBook::Dress(const std::string& name) {
    std::vector<std::string> words = WordsInName(name);
    std::string kindName; // without the numbers: "Goblin_2" and "Goblin_3" are of one kind
    for (const std::string& word : words) kindName += word;

    // The first word in the table that the name mentions decides, and each kind that lists this
    // word is a candidate. "*" fits any name, so kinds with more specific words must stand before
    // it.
    std::vector<const Kind*> fitting;
    for (size_t i = 0; i < kinds.size() && fitting.empty(); ++i) {
        for (const std::string& word : kinds[i].Words) {
            if (word != "*" && !Mentions(words, word)) continue;
            for (const Kind& kind : kinds) {
                if (std::find(kind.Words.begin(), kind.Words.end(), word) != kind.Words.end()) fitting.push_back(&kind);
            }
            break;
        }
    }
    const Kind* kind = fitting.empty() ? nullptr : fitting[StableHash(kindName) % fitting.size()];
    std::shared_ptr<const SkeletonData> build;
    if (kind) {
        auto& known = builds[kind->Figure];
        if (!known) known = Read(kind->Figure);
        build = known;
    }
    // A copy, since the build is shared by figures with other sizes and colours.
    auto figure = std::make_shared<SkeletonData>(build ? *build : ParseSkeleton(plainFigure, "the plain figure"));
    // From here on `kind` is not null, because a build is only read for a kind.
    if (!build) return figure;

    figure->FirstSkin = kind->Skin;
    for (const Factor& factor : factors) {
        if (std::any_of(factor.Words.begin(), factor.Words.end(), [&](auto& word) { return Mentions(words, word); })) {
            figure->Unit *= factor.Size;
            break;
        }
    }
    for (SkeletonData::NamedColor& color : figure->Colors) {
        const Palette* palette = nullptr;
        // Without a break the last line that fits wins, so a line for one skin can follow a line
        // for "*" and override it. With sizes it is the other way round: the first one wins.
        for (const Palette& one : palettes) {
            bool fits =
                one.Figure == kind->Figure && one.Name == color.Name && (one.Skin == "*" || one.Skin == kind->Skin);
            if (fits) palette = &one;
        }
        // The first colour follows from the kind, all others from the whole name.
        bool own = &color != &figure->Colors.front() && color.Name != "cloth";
        // "cloth" follows the kind as well, so Goblin_2 and Goblin_3 share it. The colour's name
        // is part of the hash, so colours with the same choices can still differ.
        if (palette)
            color.Value = palette->Choices[StableHash(color.Name + (own ? name : kindName)) % palette->Choices.size()];
    }
    figure->MakeParts();
    return figure;
}

} // namespace Engine
