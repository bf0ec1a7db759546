#include "engine/scene/template.h"

#include <algorithm>
#include <map>
#include <vector>

#include "engine/scene/lifecycle.h"
#include "engine/scene/type.h"
#include "engine/scene/world.h"
#include "engine/scene/xml_file.h"

namespace engine {

namespace {

struct Cache {
    std::map<std::string, Ref<Object>, std::less<>> read;
    std::vector<std::string> beingRead;  // templates that use each other in a circle never end
};
Cache s_cache;
/// Set by other files while the process starts, in any order.
TemplateSource& Source() {
    static TemplateSource source;
    return source;
}

/// The statics above know nothing of templates after a reset: their objects went with the shelf.
const world::OnReset s_onReset([] { s_cache = {}; });

class Reader {
public:
    Reader(std::string_view xml, const std::string& file) : m_file(xml, file) {}

    Object& Read() {
        // Whatever was made before something did not fit goes with the tray.
        Ref<Object> tray(&Lifecycle::New("Being read", &Lifecycle::Shelf()));
        try {
            Object& top = ReadChild(m_file.Top(), *tray);
            BindByAttribute(top);
            BindByName(top);
            top.SetParent(&Lifecycle::Shelf(), false);
            tray->DestroyNow();
            return top;
        } catch (...) {
            tray->DestroyNow();
            throw;
        }
    }

private:
    [[noreturn]] void Fail(pugi::xml_node node, const std::string& what) const { m_file.Fail(node, what); }
    [[noreturn]] void FailPart(pugi::xml_node node, const Object& target, std::string_view field) const {
        Fail(node, "'" + target.Name() + "' has no component of the kind that " + std::string(field) + " of <" +
                       node.name() + "> wants");
    }

    Object& ReadChild(pugi::xml_node node, Object& parent) {
        std::string_view kind = node.name();
        if (kind == "object") {
            Object& object = Lifecycle::New("Object", &parent);
            Fill(node, object, false);
            return object;
        }
        if (kind != "use") Fail(node, "<" + std::string(kind) + "> stands where <object> or <use> belongs");
        Object& object = CopyUsed(node);
        Lifecycle::Attach(object, &parent);
        Fill(node, object, true);
        return object;
    }

    Object& CopyUsed(pugi::xml_node node) {
        std::string name = node.attribute("template").value();
        if (name.empty()) Fail(node, "<use> names no template");
        try {
            return Lifecycle::Copy(Template(name));
        } catch (const TemplateError& error) {
            Fail(node, std::string("uses ") + error.what());
        }
    }

    /// `isChange`: the object came with a used template, and so may what is written here.
    void Fill(pugi::xml_node node, Object& object, bool isChange) {
        for (auto attribute : node.attributes()) SetAttribute(node, attribute, object);
        std::vector<Ref<Object>> changed;  // as they came with the template, whatever is put beside them here
        for (auto child : node.children("object"))
            changed.push_back(isChange ? object.Find(child.attribute("name").value()) : nullptr);
        auto next = changed.begin();
        for (auto child : node.children()) {
            std::string_view kind = child.name();
            if (child.type() != pugi::node_element) Fail(child, "a text can't stand here");
            if (kind != "object" && kind != "use") {
                FillComponent(child, object, isChange);
                continue;
            }
            const auto known = kind == "object" ? *next++ : nullptr;
            if (known)
                Fill(child, *known, true);
            else
                ReadChild(child, object);
        }
    }

    void SetAttribute(pugi::xml_node node, pugi::xml_attribute attribute, Object& object) {
        std::string_view name = attribute.name();
        if (name == "name")
            object.SetName(attribute.value());
        else if (name == "active")
            object.SetActive(m_file.Get<bool>(node, attribute));
        else if (name == "position")
            object.SetPosition(m_file.Get<Vec3>(node, attribute));
        else if (name == "rotation")
            object.SetRotation(m_file.Get<Quat>(node, attribute));
        else if (name == "scale")
            object.SetScale(GetScale(node, attribute));
        else if (name == "layer")
            object.Layer = m_file.Get<int>(node, attribute);
        else if (name == "tag")
            object.Tag = attribute.value();
        else if (name != "template" || std::string_view(node.name()) != "use")
            m_file.FailName(node, attribute);
    }

    Vec3 GetScale(pugi::xml_node node, pugi::xml_attribute attribute) const {
        const std::string_view text = attribute.value();
        float all = 0;
        Vec2 flat{0};
        if (FromText(text, all)) return Vec3(all);
        if (FromText(text, flat)) return {flat, 1};  // without any depth no finger would meet it
        return m_file.Get<Vec3>(node, attribute);
    }

    /// Adds a component, or changes the one that is there, and writes its plain fields.
    void FillComponent(pugi::xml_node node, Object& object, bool isChange) {
        const ComponentType* type = ComponentType::Find(node.name());
        if (!type) Fail(node, "there is no component <" + std::string(node.name()) + ">");
        if (node.first_child()) Fail(node.first_child(), "nothing can stand inside a component");

        Component* component = nullptr;
        if (isChange)
            for (auto& own : Lifecycle::ComponentsOf(object))
                if (&Lifecycle::TypeOf(*own) == type) component = own.get();
        if (!component) component = &Lifecycle::Adopt(object, type->make(), *type);

        for (auto attribute : node.attributes()) {
            if (std::string_view(attribute.name()) == "enabled") {
                component->SetEnabled(m_file.Get<bool>(node, attribute));
                continue;
            }
            const Field* field = type->FindField(detail::FieldName(attribute.name()));
            if (!field) m_file.FailName(node, attribute);
            if (field->write && !field->write(*component, attribute.value())) m_file.FailValue(node, attribute);
        }
        m_written.push_back({component, node});
    }

    void BindByAttribute(Object& top) {
        for (auto& [component, node] : m_written) {
            for (auto attribute : node.attributes()) {
                const Field* field = Lifecycle::TypeOf(*component).FindField(detail::FieldName(attribute.name()));
                if (!field || !field->bind) continue;
                std::string_view names = attribute.value();
                const bool isList = field->bindList && names.find(';') != names.npos;
                std::vector<Object*> targets;
                while (!names.empty()) {
                    const std::string name(NextEntry(names, ';'));
                    targets.push_back(FindTarget(name, component->object(), top));
                    if (!targets.back()) Fail(node, "there is no object '" + name + "'");
                }
                if (targets.empty()) continue;
                if (isList ? !field->bindList(*component, targets) : !field->bind(*component, *targets[0]))
                    FailPart(node, *targets[0], field->name);
            }
        }
    }

    static Object* FindTarget(std::string_view name, Object& own, Object& top) {
        if (name == ".") return &own;
        if (auto below = own.Find(name)) return below.Get();
        return name == top.Name() ? &top : top.Find(name).Get();
    }

    /// What no attribute has bound finds the object of its own name.
    void BindByName(Object& object) {
        for (auto& component : Lifecycle::ComponentsOf(object)) {
            for (auto& field : Lifecycle::TypeOf(*component).fields) {
                if (!field.bind || !field.isEmpty(*component)) continue;
                auto target = object.Find(field.name);
                if (!target || field.bind(*component, *target)) continue;
                auto written = std::ranges::find(m_written, component.get(), &Written::component);
                if (written != m_written.end()) FailPart(written->node, *target, field.name);
            }
        }
        for (int i = 0; i < object.ChildCount(); ++i) BindByName(object.Child(i));
    }

    struct Written {
        Component* component;
        pugi::xml_node node;
    };
    XmlFile<TemplateError> m_file;
    std::vector<Written> m_written;  // their Refs wait until the whole tree is there
};

}  // namespace

Object& ReadTemplate(std::string_view xml, const std::string& file) { return Reader(xml, file).Read(); }

Object& Template(const std::string& name) {
    if (auto found = s_cache.read.find(name); found != s_cache.read.end() && found->second) return *found->second;
    auto& beingRead = s_cache.beingRead;
    if (std::ranges::count(beingRead, name)) throw TemplateError(name + ": uses itself");
    std::string xml = Source() ? Source()(name) : std::string();
    if (xml.empty()) throw TemplateError(name + ": there is no such template");

    beingRead.push_back(name);
    try {
        Object& object = ReadTemplate(xml, name + ".xml");
        beingRead.pop_back();
        s_cache.read[name] = &object;
        return object;
    } catch (...) {
        beingRead.pop_back();
        throw;
    }
}

void ForgetTemplate(const std::string& name) {
    auto found = s_cache.read.find(name);
    if (found == s_cache.read.end()) return;
    if (found->second) found->second->Destroy();
    s_cache.read.erase(found);
}

TemplateSource SetTemplateSource(TemplateSource source) {
    std::swap(Source(), source);
    return source;
}

}  // namespace engine
