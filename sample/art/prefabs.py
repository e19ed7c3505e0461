#!/usr/bin/env python3
"""Writes the prefabs of people, beasts and things. Run it after those that make the meshes:
./prefabs.py ../Assets/Res"""
import json
import os
import sys

import beasts
import people

MODEL, PAINTED, GLOW, FIGURE, SHADOW = (
    "Assets/Res/Model/" + name
    for name in ("", "Scenery/painted.mat", "Scenery/glow.mat", "Scenery/figure.mat", "Scenery/shadow.mat"))


def tree(bones, parent=None, base=(0, 0, 0)):
    return [{"name": name, "position": [round(a - b, 3) for a, b in zip(place, base)]} | (
        {"children": below} if (below := tree(bones, name,
                                              place)) else {}) for name, above, place in bones if above == parent]


def drawn(name, mesh, paths):
    """An object that draws a mesh, with the paths of its bones in the order of the mesh."""
    with open(f"{sys.argv[1]}/Model/{mesh}.mesh") as file:
        bones = json.load(file)["bones"]
    return {"name": name, "tag": "RenderObjectMesh", "layer": "Entity",
            "SkinnedMeshRenderer": {"mesh": f"{MODEL}{mesh}.mesh", "materials": [FIGURE],
                                    "bones": [paths[bone] for bone in bones]}}


def model(bones, parts, high, wide):
    """The prefab of a person or a beast. Its child with the tag "Player" has the bones and renderers."""
    paths = {None: "figure"}
    for name, parent, _ in bones:
        paths[name] = paths[parent] + "/" + name
    figure = {"name": "figure", "tag": "Player", "layer": "Entity", "Animator": {},
              "children": tree(bones) + [drawn(name, mesh, paths) for name, mesh in parts.items()]}
    return {"layer": "Entity", "CapsuleCollider": {"center": [0, high / 2, 0], "radius": wide, "height": high},
            "children": [figure]}


def piece(name, mesh):
    """The prefab of clothes or a weapon. The client finds the wearer's bones by the names of these."""
    bones = [{"name": bone, "position": list(place)} for bone, _, place in people.BONES]
    return {"layer": "Entity", "children": bones + [drawn(name, mesh, {bone["name"]: bone["name"] for bone in bones})]}


def crowd(bones, exposed, mesh, high, wide):
    """The prefab of a beast that is drawn in one call with all of its kind. Only the bones for effects are objects."""
    places = {name: place for name, _, place in bones}
    return {"layer": "Entity", "CapsuleCollider": {"center": [0, high / 2, 0], "radius": wide, "height": high},
            "SkinComponent": {"anim": f"{MODEL}{mesh}_crowd.asset", "mesh": f"{MODEL}{mesh}.mesh", "material": FIGURE},
            "children": [{"name": name, "position": list(places[name])} for name in exposed]}


def still(mesh, material=PAINTED):
    return {"MeshRenderer": {"mesh": f"{MODEL}{mesh}.mesh", "materials": [material]}}


def write(path, source):
    os.makedirs(os.path.dirname(f"{sys.argv[1]}/{path}"), exist_ok=True)
    with open(f"{sys.argv[1]}/{path}.prefab", "w") as file:
        json.dump({"name": os.path.basename(path)} | source, file, separators=(", ", ": "))
        file.write("\n")


HERO = {"body": "Hero/body", "head": "Hero/head", "weaponRight": "Weapon/sword", "weaponLeft": "Weapon/shield"}
ARCHER = {"body": "Archer/body", "head": "Archer/head", "weaponLeft": "Weapon/bow"}
WHO = {
    "Hero/hero": (people.BONES, HERO, 1.8, 0.35), "Archer/archer": (people.BONES, ARCHER, 1.8, 0.35),
    "Villager/villager": (people.BONES, {"body": "Villager/body", "head": "Villager/head"}, 1.8, 0.4),
    "Boar/boar": (beasts.BOAR, {"body": "Boar/body"}, 1.2, 0.55),
    "Elder/elder": (beasts.BOAR, {"body": "Elder/body"}, 1.2, 0.55),
    "Fox/fox": (beasts.FOX, {"body": "Fox/body"}, 0.7, 0.2), "Stag/stag": (beasts.STAG, {"body": "Stag/body"}, 2.0, 0.5),
}
PIECES = {"Hero/tunic": ("body", "Hero/body"), "Hero/plate": ("body", "Hero/plate"),
          "Weapon/sword": ("weaponRight", "Weapon/sword"), "Weapon/axe": ("weaponRight", "Weapon/axe"),
          "Weapon/staff": ("weaponRight", "Weapon/staff"), "Weapon/shield": ("weaponLeft", "Weapon/shield"),
          "Weapon/bow": ("weaponLeft", "Weapon/bow")}

# The motions of each folder, and further names for some of them.
PEOPLE = {"whirl": "attack2", "leap": "jump_up", "leap_land": "attack3", "ember": "cast", "ward": "cast", "shoot": "cast",
          "volley": "cast", "mend": "cast"}
MOTIONS = {"Hero": ("People", PEOPLE), "Archer": ("People", PEOPLE), "Boar": ("Boar", {}), "Fox": ("Fox", {}),
           "Stag": ("Stag", {"mount_stand": "stand", "mount_run": "run"})}


def motions(folder, further):
    names = sorted(name[:-5] for name in os.listdir(f"{sys.argv[1]}/Motion/{folder}") if name.endswith(".anim"))
    clips = {"stand": "stand"} | {name: name for name in names} | further
    return {"Animator": {"clips": {name: f"Assets/Res/Motion/{folder}/{file}.anim" for name, file in clips.items()}}}


for path, parts in WHO.items():
    write("Model/" + path, model(*parts))
EXPOSED = ["Bip001 Head", "Bip001 Spine", "Bip001 Hips"]
write("Model/Boar/boar_crowd", crowd(beasts.BOAR, EXPOSED, "Boar/body", 1.2, 0.55))
with open(f"{sys.argv[1]}/Model/Boar/body_crowd.asset", "w") as file:
    json.dump({"type": "GPUSkinningAnimation", "figure": f"{MODEL}Boar/boar.prefab",
               "motions": f"{MODEL}Boar/motion.prefab", "exposedBones": EXPOSED}, file)
    file.write("\n")
for path, (folder, further) in MOTIONS.items():
    write(f"Model/{path}/motion", motions(folder, further))
for path, parts in PIECES.items():
    write("Model/" + path, piece(*parts))
write("Model/Things/plant", still("Things/plant"))
write("Model/Things/arrow", still("Things/arrow") | {
    "SfxTrail": {"material": MODEL + "Things/trail.mat", "lifeTime": 0.2, "colors": ["#FFEBD6A0", "#FFEBD600"],
                 "maxAngle": -1, "subdivisions": 0, "baseGO": "left", "tipGO": "right"},
    "children": [{"name": "left", "position": [-0.04, 0, -0.3]}, {"name": "right", "position": [0.04, 0, -0.3]}]})
for name in ("gem", "ring"):
    write("Model/Things/" + name, still("Things/" + name, GLOW))
lid = {"name": "lid", "position": [0, 0.32, -0.235]} | still("Things/lid")
write("Model/Things/chest", still("Things/chest") | {"children": [lid]})
write("Prefab/RoleNeed/Common/shadow", still("Things/shadow", SHADOW))
