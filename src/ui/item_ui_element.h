#pragma once

#include <boost/describe.hpp>
#include <string>

#include "engine/base/shared.h"
#include "engine/render/material.h"
#include "engine/scene/component.h"

namespace tundrel {

class Item;

/// The picture of an item. Every item's bundle has one, and ItemFactory::SetSpriteFromIcon hands it out.
class ItemUIElement : public engine::Component {
public:
    engine::Shared<Item> m_item;               // for which it was asked last
    std::string LoadedMemberSprite;            // the sprite's name
    engine::MaterialRef LoadedMemberMaterial;  // none draws it plain

    BOOST_DESCRIBE_CLASS(ItemUIElement, (engine::Component), (LoadedMemberSprite, LoadedMemberMaterial), (), ())
};

}  // namespace tundrel
