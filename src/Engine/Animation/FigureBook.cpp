#include "Engine/Animation/FigureBook.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/Files.h"

namespace Engine {

namespace {

// Stands in when not even the builds can be read.
constexpr std::string_view plainFigure = R"(
color body #8C9BB5
bone root - 0 0
shape body root body curve -20,0 -22,50 0,90 22,50 20,0
shape eyeLeft root #26303A flat ellipse -4 60 4 6
shape eyeRight root #26303A flat ellipse 12 60 4 6
animation Idle 1 a e i o u
  root size 0:1 0.5:1.03,0.97 1:1
)";

// The part of an address that names the thing: "Units/Goblin_SkeletonData.asset" → "Goblin".
std::string NameIn(std::string_view address) {
    address.remove_prefix(std::min(address.find_last_of("/\\") + 1, address.size()));
    std::string name(address.substr(0, address.find('.')));
    for (std::string_view ending : {"SkeletonData", "Skeleton", "_", "-"}) {
        if (name.size() > ending.size() && name.ends_with(ending)) name.erase(name.size() - ending.size());
    }
    return name;
}

// "Goblin_Archer02" → "goblin", "archer"
std::vector<std::string> WordsIn(std::string_view name) {
    std::vector<std::string> words(1);
    bool small = false;
    for (char c : name) {
        bool letter = std::isalpha(static_cast<unsigned char>(c)),
             capital = std::isupper(static_cast<unsigned char>(c));
        if ((!letter || (capital && small)) && !words.back().empty()) words.emplace_back();
        if (letter) words.back() += static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
        small = letter && !capital;
    }
    if (words.back().empty()) words.pop_back();
    return words;
}

// Short words must stand alone: an "orc" is in no "force".
bool Means(const std::vector<std::string>& words, const std::string& known) {
    return std::any_of(words.begin(), words.end(), [&](const std::string& word) {
        return known.size() <= 4 ? word == known || word == known + "s" : word.find(known) != std::string::npos;
    });
}

size_t Hash(std::string_view text) {
    uint32_t hash = 2166136261u;
    for (char c : text) hash = (hash ^ static_cast<uint8_t>(c)) * 16777619u;
    return hash ^ (hash >> 15);
}

std::vector<std::string> Split(std::string_view line) {
    std::vector<std::string> words;
    while (true) {
        size_t begin = line.find_first_not_of(" \t\r");
        if (begin == std::string_view::npos) return words;
        size_t end = std::min(line.find_first_of(" \t\r", begin), line.size());
        words.emplace_back(line.substr(begin, end - begin));
        line.remove_prefix(end);
    }
}

} // namespace

FigureBook::FigureBook(std::string folder) : folder(std::move(folder)) { ReadKinds(); }

void FigureBook::ReadKinds() {
    std::string path = folder + "/Kinds.txt";
    auto text = ReadFileIfThere(path);
    if (!text) return Log::Error("{0} is missing", path);
    std::string_view rest = *text;
    for (int number = 1; !rest.empty(); ++number) {
        size_t end = std::min(rest.find('\n'), rest.size());
        std::vector<std::string> words = Split(rest.substr(0, end));
        rest.remove_prefix(std::min(end + 1, rest.size()));
        if (words.empty() || words[0][0] == '#') continue;
        if (words[0] == "kind" && words.size() > 3) {
            kinds.push_back({words[1], words[2], {words.begin() + 3, words.end()}});
        } else if (words[0] == "size" && words.size() > 2) {
            factors.push_back(
                {std::max(std::strtof(words[1].c_str(), nullptr), 0.1f), {words.begin() + 2, words.end()}});
        } else if (words[0] == "colors" && words.size() > 4) {
            Palette palette{words[1], words[2], words[3], {}};
            for (size_t i = 4; i < words.size(); ++i) {
                if (auto color = ParseColor(words[i])) palette.Choices.push_back(*color);
            }
            if (!palette.Choices.empty()) palettes.push_back(std::move(palette));
        } else {
            Log::Error("{0}, line {1}: \"{2}\" cannot be read", path, number, words[0]);
        }
    }
}

std::shared_ptr<const SkeletonData> FigureBook::Read(const std::string& name) {
    auto [file, isNew] = files.try_emplace(name);
    if (!isNew) return file->second;
    std::string path = folder + "/" + name + ".figure";
    try {
        if (auto text = ReadFileIfThere(path))
            file->second = std::make_shared<SkeletonData>(ParseSkeleton(*text, path));
    } catch (const std::exception& error) { Log::Error("{0}", error.what()); }
    return file->second;
}

std::shared_ptr<const SkeletonData> FigureBook::Find(std::string_view address) {
    std::string name = NameIn(address);
    auto& figure = figures[name];
    if (!figure) figure = Read(name);
    if (!figure) figure = Dress(name);
    return figure;
}

std::shared_ptr<const SkeletonData> FigureBook::Dress(const std::string& name) {
    std::vector<std::string> words = WordsIn(name);
    std::string kindName; // without the numbers: "Goblin_2" and "Goblin_3" are of one kind
    for (const std::string& word : words) kindName += word;

    std::vector<const Kind*> fitting;
    for (size_t i = 0; i < kinds.size() && fitting.empty(); ++i) {
        for (const std::string& word : kinds[i].Words) {
            if (word != "*" && !Means(words, word)) continue;
            for (const Kind& kind : kinds) {
                if (std::find(kind.Words.begin(), kind.Words.end(), word) != kind.Words.end()) fitting.push_back(&kind);
            }
            break;
        }
    }
    const Kind* kind = fitting.empty() ? nullptr : fitting[Hash(kindName) % fitting.size()];
    auto build = kind ? Read(kind->Figure) : nullptr;
    auto figure = std::make_shared<SkeletonData>(build ? *build : ParseSkeleton(plainFigure, "the plain figure"));
    figure->Name = name;
    if (!build) return figure;

    figure->FirstSkin = kind->Skin;
    for (const Factor& factor : factors) {
        if (std::any_of(factor.Words.begin(), factor.Words.end(), [&](auto& word) { return Means(words, word); })) {
            figure->Unit *= factor.Size;
            break;
        }
    }
    for (SkeletonData::NamedColor& color : figure->Colors) {
        const Palette* palette = nullptr;
        for (const Palette& one : palettes) {
            bool fits =
                one.Figure == kind->Figure && one.Name == color.Name && (one.Skin == "*" || one.Skin == kind->Skin);
            if (fits) palette = &one;
        }
        // The kind chooses the first colour; the trimmings are each one's own.
        bool own = &color != &figure->Colors.front() && color.Name != "cloth";
        if (palette)
            color.Value = palette->Choices[Hash(color.Name + (own ? name : kindName)) % palette->Choices.size()];
    }
    return figure;
}

} // namespace Engine
