#pragma once
// Pictures that came over the network. They are shown like those of `assets`, by their web address.
//
//     Downloads::Add(address, bytes);
//     image->Sprite = address;

namespace Engine::Downloads {

void Add(std::string address, std::string bytes); // the first one of an address stays
const std::string* Find(std::string_view address);

} // namespace Engine::Downloads
