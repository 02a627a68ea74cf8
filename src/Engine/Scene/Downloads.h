#pragma once
// Pictures downloaded from the network. They are shown by their web address, like those of `assets`.
//
//     Downloads::Add(address, bytes);
//     image->Sprite = address;

namespace Engine::Downloads {

void Add(std::string address, std::string bytes); // adding an address again has no effect
const std::string* Find(std::string_view address);

} // namespace Engine::Downloads
