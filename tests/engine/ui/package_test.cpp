#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/assets/bundles.h"
#include "engine/render/rig.h"
#include "engine/scene/animator.h"
#include "engine/scene/controller.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/template.h"
#include "engine/scene/type.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"

using namespace engine;

namespace {

/// Where somebody has written that: "panels/Shop.xml:12 panels/Shop.xml:40". In that file, or else in any.
std::string PlacesOf(const std::string& words, const std::string& wanted = {}) {
    static const std::filesystem::path assets = SOURCES "/../assets";
    std::string places;
    for (const auto& file : std::filesystem::recursive_directory_iterator(assets)) {
        const std::string name = file.path().lexically_relative(assets);
        if (file.path().extension() != ".xml" || (!wanted.empty() && name != wanted)) continue;
        std::ifstream lines(file.path());
        int number = 1;
        for (std::string line; std::getline(lines, line); ++number)
            if (line.find(words) != line.npos) places += " " + name + ":" + std::to_string(number);
    }
    return places.empty() && !wanted.empty() ? PlacesOf(words) : places;
}

bool IsKnownAround(const Object& object, const std::string& operation) {
    for (const Object* at = &object; at; at = at->Parent())
        for (const auto& component : Lifecycle::ComponentsOf(*at))
            for (const auto& known : Lifecycle::TypeOf(*component).operations)
                if (known.name == operation) return true;
    return false;
}

std::string CallOf(const Button& button) {
    std::string call;
    boost::mp11::mp_for_each<boost::describe::describe_members<Button, boost::describe::mod_private>>(
        [&](auto member) { call = button.*member.pointer; });
    return call;
}

std::vector<std::string> CallsOf(const Animator& animator) {
    std::vector<std::string> calls;
    const auto plan = animators::Find(animator.GetController());
    const auto figure = animator.object().GetInChildren<Rig>(true);
    if (!plan) return calls;
    for (const auto& layer : plan->layers)
        for (const auto& state : layer.states) {
            const auto* own = plan->objects.Find(state.clip);
            if (!own && !figure) continue;
            for (const auto& event : own ? own->events : figure->Events(state.clip)) calls.push_back(event.call.Text());
        }
    return calls;
}

}  // namespace

/// Broken ones are named with file and line.
TEST(Package, EveryTemplateReadsAndHasItsPictures) {
    for (const std::string& name : bundles::Names(archive::Kind::Template)) {
        try {
            for (const auto& image : Template(name).GetAllInChildren<Image>(true))
                EXPECT_TRUE(image->IsPlain() || image->GetSprite())
                    << name << ".xml: " << image->object().Name() << " shows " << image->SpriteName()
                    << ", which nobody drew";
        } catch (const TemplateError& error) {
            ADD_FAILURE() << error.what();
        }
    }
}

/// Layouts and clips call methods by their names in the code: one that was renamed is called no more.
TEST(Package, WhatButtonsAndClipsCallIsThere) {
    int buttons = 0, clips = 0;
    for (const std::string& name : bundles::Names(archive::Kind::Template)) {
        const auto check = [&](const Object& caller, const std::string& call, const std::string& written,
                               const std::string& file) {
            if (IsKnownAround(caller, call) || !PlacesOf("template=\"" + name + "\"").empty()) return;
            ADD_FAILURE() << "nothing around " << Describe(caller) << " knows " << call << ":"
                          << PlacesOf(written + "=\"" + call + "\"", file);
        };
        for (const auto& button : Template(name).GetAllInChildren<Button>(true))
            if (const auto call = CallOf(*button); !call.empty())
                ++buttons, check(button->object(), call, "click", name + ".xml");
        for (const auto& animator : Template(name).GetAllInChildren<Animator>(true))
            for (const auto& call : CallsOf(*animator)) ++clips, check(animator->object(), call, "<call name", {});
    }
    EXPECT_GT(buttons, 200);
    EXPECT_GT(clips, 0);
}
