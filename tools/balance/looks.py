"""What looks are rolled from: colours of coats, hair and skin, and the parts that the figures' rigs can show.

A look is stored as places in these lists. Add to their ends; whoever reorders them repaints every alpaca there is.
"""
from pathlib import Path
from xml.etree import ElementTree

RIGS = Path(__file__).parents[2] / "assets" / "rigs"

PAPER = {"Milk": "FFF9EE", "Cream": "FAE4C3", "Sand": "EFCC9E", "Butter": "F8D077", "Honey": "F2AE3D", "Amber": "DD7F2B",
         "Rose": "F5B3A6", "Coral": "EC7760", "Brick": "C94B3B", "Wine": "8A2E3C", "Lilac": "C5B0DA", "Plum": "7A4A78",
         "Mist": "DCECEA", "Sky": "A3CDE3", "Denim": "4C7BA6", "Sage": "B9D19C", "Meadow": "93B552", "Caramel": "C48A58",
         "Chestnut": "8F573B", "Cocoa": "5B3129", "Ink": "35202C",
         "Umber": "754432"}                               # Cocoa laid over Chestnut: eyes still show on it

# Coats: the first ones are those of any meadow. The herd of a new farm wears numbers 0, 1 and 7.
SIMPLE = ["Milk", "Honey", "Cream", "Sand", "Caramel", "Butter", "Cocoa", "Chestnut"]
COMPLEX = ["Rose", "Sky", "Lilac", "Amber", "Coral", "Mist"]
ADVANCED = ["Denim", "Brick", "Plum", "Wine"]
SPECIAL = ["Mist", "Lilac", "Honey", "Coral"]

RARITIES = ["Sand", "Meadow", "Denim", "Plum", "Honey", "Brick"]
RARITIES_LIGHT = ["Cream", "Sage", "Sky", "Lilac", "Butter", "Rose"]
HAIR = ["Cocoa", "Ink", "Amber", "Honey", "Brick", "Mist", "Butter", "Wine"]   # none is also a colour of skin
SKIN = ["Cream", "Sand", "Caramel", "Chestnut", "Umber"]

# A coat of one colour has hair of one of these, so that two of them can be told apart.
COAT_HAIR = {"Milk": ["Amber", "Denim", "Cocoa", "Wine"], "Honey": ["Brick", "Milk", "Chestnut", "Wine"],
             "Cream": ["Cocoa", "Coral", "Plum", "Caramel"], "Sand": ["Chestnut", "Milk", "Brick", "Denim"],
             "Caramel": ["Milk", "Wine", "Cocoa", "Butter"], "Butter": ["Amber", "Plum", "Cocoa", "Milk"],
             "Cocoa": ["Honey", "Milk", "Coral", "Caramel"], "Chestnut": ["Milk", "Amber", "Sand", "Cocoa"]}

WARDROBES = ["Employee", "Entertainment", "Green", "Prestige", "Ordinary", "Golden", "Professional", "Reynholm"]

AVERAGE, TRADE, WOOL = 0, 1, 2
WINGS = {"HasWings": True, "WingRLabel": "Wing", "WingLLabel": "Wing"}
# name, gift in percent, what for, what differs from the parts that their wardrobe in the rig dresses anyway
HEROES = [("Cornelia", 25, WOOL, {}), ("Barbarossa", 20, TRADE, {"LowerLegFrontRLabel": "Shin_Peg"}), ("Rosalinde", 20, TRADE, {}),
          ("Bip", 15, AVERAGE, {}), ("Celeste", 20, AVERAGE, WINGS), ("Lucio", 20, TRADE, WINGS), ("Hammond", 25, WOOL, {}),
          ("Marlene", 30, AVERAGE, {}), ("Vladimira", 20, TRADE, WINGS)]


def colour(name):
    return {part: round(int(PAPER[name][at:at + 2], 16) / 255, 4) for part, at in zip("rgb", (0, 2, 4))} | {"a": 1}


def colours(names):
    return [colour(name) for name in names]


def labels(rig, library):
    """Names of the parts by category, but for what is knitted: nobody arrives in it. A category that a wardrobe doesn't
    hold is that of the rig's first one."""
    shown = {}
    libraries = list(ElementTree.parse(RIGS / f"{rig}.xml").iter("library"))
    for wanted in [libraries[0], *(found for found in libraries if found.get("name") == library)]:
        own = {}
        for label in wanted:
            if label.get("name").startswith("Wool_"):
                continue
            own.setdefault(label.get("category"), []).append(label.get("name"))
        shown |= own
    return shown


def wardrobe(gender, kind, number):
    own = labels("person", gender + kind)
    styles = own["Shirt"]                                 # sleeves, hips and legs come with the shirt
    hats, hair = own["Hat"], own["Hair FG"]               # a hat comes with the hair: where there are more hats, hair returns
    drawn = sum(not hat.startswith("One_") for hat in hats)  # the others belong to somebody of the story
    hair = hair + hair[::2][:drawn - len(hair)] if drawn > len(hair) else hair
    return {"humanType": number, "LegCategory": "Leg", "HipCategory": "Hip", "ArmCategory": "Arm", "ShirtCategory": "Shirt",
            "EyeBrowCategory": "EyeBrow", "NoseCategory": "Nose", "HairCategory": "Hair FG", "HatCategory": "Hat",
            "BeardCategory": "Beard", "LegLabel": styles, "HipLabel": styles, "ArmLabel": styles, "ShirtLabel": styles,
            "EyeBrowLabel": own["EyeBrow L"], "NoseLabel": own["Nose"], "HairLabel": hair, "HatLabel": hats,
            "BeardLabel": own["Beard"]}


def hero(number, name, chance, kind, own):
    return {"HeroName": name, "AbilitySprite": f"hero-{number + 1}", "HeroType": kind, "AbilityChance": chance,
            "LibaryIndex": number, "Dropable": True, "HasWings": False,
            "BodyLabel": "Body_Fluffy", "HeadLabel": "Head_Curl", "EarRLabel": "Ear_Up", "EarLLabel": "Ear_Up", "NoseLabel": "Nose",
            "LowerLegFrontLLabel": "Shin", "LowerLegFrontRLabel": "Shin", "UpperLegFrontRLabel": "Leg_FR",
            "LowerLegRearLLabel": "Shin", "LowerLegRearRLabel": "Shin", "UpperLegRearRLabel": "Leg_BR",
            "FrontToeRLabel": "", "FrontToeLLabel": "", "RearToeRLabel": "", "RearToeLLabel": "",
            "WingRLabel": "", "WingLLabel": ""} | own


def wide(eyes):
    """Babies have seen nothing yet that would make them tired or sly."""
    return [{"Eye_Sly": "Eye_Curious", "Eye_Flat": "Eye_Amazed"}.get(eye, eye) for eye in eyes]


def factory():
    alpaca = labels("alpaca", "adult")
    paintbox = [(name, tier) for tier, names in enumerate([SIMPLE, COMPLEX, ADVANCED]) for name in names]   # dearer by tier
    return {
        "possibleSimpleColor": colours(SIMPLE), "possibleComplexColors": colours(COMPLEX),
        "possibleAdvancedColors": colours(ADVANCED), "possibleSpecialColors": colours(SPECIAL),
        "possibleCoatHairColors": [colours(COAT_HAIR[name]) for name in SIMPLE],
        "possibleSkinableColors": [{"Color": colour(name), "Tier": tier} for name, tier in paintbox],
        "possibleRarityColors": colours(RARITIES), "possibleRarityColorsAdditive": colours(RARITIES_LIGHT),
        "possibleHairColors": colours(HAIR), "possibleHumanSkinColors": colours(SKIN),
        "TwoColorGradientTexturesIndicies": [0, 1, 2, 3], "ThreeColorGradientTexturesIndicies": [4, 5, 6, 7],
        "SimplePatternTexturesIndicies": [0, 1, 2, 3, 4, 5, 6, 7], "ComplexPatternTexturesIndicies": [8, 9, 10, 11],
        "BabyEyeLabelLeft": wide(alpaca["EyeLeft"]), "BabyEyeLabelRight": wide(alpaca["EyeRight"]),
        "ParentBodyLabel": alpaca["Body"], "ParentHeadLabel": alpaca["Head"], "ParentFaceLabel": alpaca["Face"],
        "ParentEarLabel": alpaca["EarLeft"], "ParentEyeLabel": alpaca["EyeLeft"],
        "MaleSkins": [wardrobe("Man", kind, number) for number, kind in enumerate(WARDROBES)],
        "WomanSkins": [wardrobe("Woman", kind, number) for number, kind in enumerate(WARDROBES)],
        "HeroAlpacaSets": [hero(number, *gifts) for number, gifts in enumerate(HEROES)]}
