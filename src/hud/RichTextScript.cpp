/*
 * Binds the link text, its click event, the sprite graphic, the sprite list and the outline to the
 * names under which scripts reach them. The strings are what scripts depend on: a C++ member can
 * be renamed freely, but a changed string breaks scripts that use it. Properties given only a
 * getter can't be assigned by scripts.
 */
#include "hud/RichTextScript.h"

#include "hud/ShaderOutline.h"
#include "hud/VxLinkText.h"
#include "script/Class.h"
#include "script/ScriptState.h"

namespace Orvane {

namespace {
    // Wrappers with pointers: a reference parameter would be a result for scripts.
    void OnPointerClick(VxLinkText* text, PointerEvent* event) { text->OnPointerClick(*event); }
    void ModifyMesh(ShaderOutline* outline, VertexHelper* mesh) { outline->ModifyMesh(*mesh); }
}

void RegisterRichTextForScripts() {
    Class<VxLinkText, Text>("Orvane.VxLinkText")
        .Method<&VxLinkText::SetVerticesDirty>("SetVerticesDirty")
        .Method<&OnPointerClick>("OnPointerClick")
        .Property<&VxLinkText::onlinkClick>("onlinkClick")
        .Property<&VxLinkText::preferredWidth>("preferredWidth")
        .Property<&VxLinkText::preferredHeight>("preferredHeight");
    // Has a constructor, so scripts can create such an event themselves; VxLinkText above offers
    // its own one only for reading.
    Class<VxLinkClickEvent, Multicast<std::string>>("Orvane.VxLinkText.VxLinkClickEvent")
        .Constructor<>()
        .Method<&VxLinkClickEvent::Invoke>("Invoke");
    // The mesh can only be set and the texture only be read, while spriteAsset works both ways.
    Class<VxSpriteGraphic, Graphic>("Orvane.VxSpriteGraphic")
        .Property<&VxSpriteGraphic::mainTexture>("mainTexture")
        .Property<&VxSpriteGraphic::spriteAsset, &VxSpriteGraphic::set_spriteAsset>("spriteAsset")
        .Setter<&VxSpriteGraphic::set_mesh>("mesh");
    Class<SpriteInfor>("Orvane.SpriteInfor")
        .Field<&SpriteInfor::ID>("ID")
        .Field<&SpriteInfor::name>("name")
        .Field<&SpriteInfor::pivot>("pivot")
        .Field<&SpriteInfor::rect>("rect")
        .Field<&SpriteInfor::sprite>("sprite");
    // Only the constructor with a path is offered, so an object made by a script starts loading at
    // once.
    Class<SpriteAsset>("Orvane.SpriteAsset")
        .Constructor<std::string>()
        .Field<&SpriteAsset::texSource>("texSource")
        .Field<&SpriteAsset::listSpriteInfor>("listSpriteInfor");
    // Both properties go through the setters, so a change from a script also marks the vertices
    // dirty.
    Class<ShaderOutline, Component>("Orvane.ShaderOutline")
        .Method<&ModifyMesh>("ModifyMesh")
        .Property<&ShaderOutline::effectColor, &ShaderOutline::set_effectColor>("effectColor")
        .Property<&ShaderOutline::outlineSize, &ShaderOutline::set_outlineSize>("outlineSize");
}

}
