#pragma once

#include "engine/base/shared.h"
#include "farm/jobs/product_recipe.h"

/// Who stands at the booth for the first time, and in what. More than one lesson leads there.
namespace tundrel {

class Item;

/// Everybody at the gate finds a place: helpers at the booth, alpacas in the stable, one of them at the booth.
void FillBooth();

bool IsSomebodyDressed();    ///< a helper wears something
ProductRecipe LearnSocks();  ///< the first pair looks like no other
void KnitSocks();            ///< for nothing, if there has been no pair yet or nobody has one
void DressHelpers();         ///< in socks, unless somebody is dressed

int PiecesOnBooth();
void PutOnBooth(const engine::Shared<Item>& piece);

}  // namespace tundrel
