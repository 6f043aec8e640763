/*
 * Builds dormant scene objects from the JSON of templates and scenes. MakeObject starts an object,
 * from a copy of its base or from nothing, and ReadObject lays the JSON over it key by key;
 * children lead back to both through ReadChildren, so a whole tree is read depth first. Fields
 * that refer to other objects are gathered in context.objectPaths meanwhile, and LinkObjects must
 * run after the tree is complete to fill them. Mistakes in the text go to the context as problems,
 * and reading goes on with the next key or entry.
 */
#include "platform/assets/template.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <span>

#include "platform/assets/source.h"
#include "platform/core/log.h"
#include "platform/scene/layers.h"
#include "platform/ui/rect_transform.h"

namespace platform {
namespace {

using Json = nlohmann::ordered_json;

// Declared ahead, since ReadObject, ReadChildren and MakeObject call each other.
void ReadObject(SceneObject& object, const Json& json, ReadContext& context);

// A single JSON object stands for the first component of the type, a list goes by position: with
// two components present and three entries, the first two are changed and the third is added.
void ReadComponents(SceneObject& object, const RecordType& type, const Json& json, ReadContext& context) {
    // Those that came from the base are changed in their order, further ones are added.
    std::vector<Ref<Component>> present;
    for (auto& component : object.GetComponents<Component>())
        if (&component->GetRecordType() == &type) present.push_back(component);
    auto readOne = [&](size_t index, const Json& fields) {
        auto component = index < present.size() ? present[index] : object.AddComponent(type);
        // A record type that was found by its name need not be a component.
        if (!component) return context.Problem(fmt::format("{} is no component", type.name));
        // The owner is set only while the fields are read: paths noted meanwhile are later
        // searched from its transform.
        context.owner = &object;
        type.Read(component->RecordAddress(), fields, context);
        context.owner = nullptr;
    };
    if (!json.is_array()) return readOne(0, json);
    for (size_t i = 0; i < json.size(); ++i) {
        ReadContext::Place place(context, std::to_string(i));
        readOne(i, json[i]);
    }
}

// References between objects can only be led once all of them are there.
void LinkObjects(ReadContext& context, size_t first = 0) {
    // A path leads to an object, but the field may want something on it. So the object itself is
    // offered first, then its transform, then its components in their order, until the field's
    // type takes one.
    for (auto& link : std::span(context.objectPaths).subspan(first)) {
        auto target = link.owner->transform()->Find(link.path);
        bool linked = target && link.type->Assign(link.field, target->gameObject().get());
        if (target && !linked) linked = link.type->Assign(link.field, target.get());
        if (target && !linked)
            for (auto& component : target->gameObject()->GetComponents<Component>())
                if ((linked = link.type->Assign(link.field, component.get()))) break;
        if (!linked) log::Error("{} at {}: nothing fitting at \"{}\"", context.File(), link.place, link.path);
    }
    // Only the links from `first` on are done and dropped. Those before it belong to a tree that
    // is still being read and wait for a later call.
    context.objectPaths.resize(first);
}

// A new dormant object out of one JSON object, starting from its base when it names one.
Ref<SceneObject> MakeObject(const Json& json, Ref<Transform> parent, ReadContext& context) {
    Ref<SceneObject> object;
    if (json.contains("with")) { // its words hold for what it builds on, too, which is therefore read anew
        object = SceneObject::CreateDormant("", parent);
        size_t first = context.objectPaths.size();
        // With two layers, the first round finds nothing to lead, and the second leads the links
        // of the lower layer before it reads the upper one. The links of the last layer stay in
        // the list for the caller's LinkObjects. When the layers can't be read, the object stays
        // nameless and without content.
        for (auto& layer : source::ReadLayers(json, context)) {
            LinkObjects(context, first); // before a change of its lists moves what is to be led
            ReadObject(*object, layer, context);
        }
        return object;
    }
    if (auto base = json.find("base"); base != json.end()) {
        auto path = base->is_string() ? base->get<std::string>() : std::string();
        // The base is copied and only the copy is changed, as other objects may build on the same
        // template.
        if (auto original = assets::Load<Template>(assets::FullPath(path)))
            object = SceneObject::CopyDormant(original->object(), parent);
        else context.Problem(fmt::format("no template \"{}\" to build on", path));
    }
    // Also reached when the base wasn't found, so that the object's own keys are still read and
    // their problems reported.
    if (!object) object = SceneObject::CreateDormant("", parent);
    ReadObject(*object, json, context);
    return object;
}

// Alike but for case, one letter, or two that changed places.
bool Misspelt(std::string_view a, std::string_view b) {
    // Unsigned, because std::tolower is not defined for negative characters.
    auto same = [](unsigned char x, unsigned char y) { return std::tolower(x) == std::tolower(y); };
    while (!a.empty() && !b.empty() && same(a.front(), b.front())) a.remove_prefix(1), b.remove_prefix(1);
    while (!a.empty() && !b.empty() && same(a.back(), b.back())) a.remove_suffix(1), b.remove_suffix(1);
    // Only the differing middle is left by now: "Wheel" and "Wehel" leave "he" and "eh".
    bool swapped = a.size() == 2 && b.size() == 2 && same(a[0], b[1]) && same(a[1], b[0]);
    // A letter replaced, added or left out leaves at most one on either side; names that differ
    // only in case leave nothing.
    return swapped || std::max(a.size(), b.size()) <= 1;
}

// An entry with the name of an inherited child changes that child; any other, also one without a
// name, becomes a new child.
void ReadChildren(SceneObject& object, const Json& json, ReadContext& context) {
    if (!json.is_array()) return context.Problem("expected a list");
    auto inherited = object.place().Children(); // only these are changed by name: equal names may stand in one list
    for (size_t i = 0; i < json.size(); ++i) {
        ReadContext::Place place(context, std::to_string(i));
        if (!json[i].is_object()) {
            context.Problem("expected an object");
            continue;
        }
        auto name = json[i].value("name", "");
        auto nameOf = [](auto* child) -> auto& { return child->gameObject()->name(); };
        auto known = std::ranges::find(inherited, name, nameOf);
        if (!name.empty() && known != inherited.end()) {
            ReadObject(*(*known)->gameObject(), json[i], context);
            continue;
        }
        // Names such as "Lamp1" and "Lamp2" differ by one letter and are still both right, so a
        // digit at the end rules out the misspelling check, as does a length of three or less. A
        // suspicious name is reported, but its child is made all the same.
        bool numbered = !name.empty() && std::isdigit(static_cast<unsigned char>(name.back()));
        for (auto* child : inherited)
            if (name.size() > 3 && !numbered && Misspelt(name, nameOf(child)))
                context.Problem(
                    fmt::format("\"{}\" would be a new child beside the inherited \"{}\"", name, nameOf(child)));
        MakeObject(json[i], object.transform(), context);
    }
}

// Changes only what the JSON names, which is what lets the same function fill a new object and
// alter an inherited one. Keys are handled in the order of the file, after the layout.
void ReadObject(SceneObject& object, const Json& json, ReadContext& context) {
    auto& transform = object.place();
    ReadLayout(object, json, context);
    for (auto& [key, value] : json.items()) {
        // Without this skip these keys would fall through to the last branch and be reported as
        // unknown components.
        if (key == "base" || IsLayoutKey(key)) continue;
        ReadContext::Place place(context, key);
        if (key == "name" || key == "tag") {
            if (!value.is_string()) context.Problem("expected a text");
            else if (key == "name") object.SetName(value.get<std::string>());
            else object.SetTag(value.get<std::string>());
        } else if (key == "active") {
            if (value.is_boolean()) object.SetActive(value.get<bool>());
            else context.Problem("expected true or false");
        } else if (key == "layer") {
            // A value that is no text and a name that no layer has both end as -1; 0 is a valid
            // layer.
            int layer = value.is_string() ? layers::Find(value.get<std::string>()) : -1;
            if (layer >= 0) object.SetLayer(layer);
            else context.Problem("expected the name of a layer");
        } else if (key == "position" || key == "rotation") {
            Vector3 numbers{0};
            FieldTypeOf<Vector3>().Read(&numbers, value, context);
            if (key == "position") transform.SetLocalPosition(numbers);
            else transform.SetLocalEulerAngles(numbers);
        } else if (key == "scale") {
            Vector3 scale{1};
            // One number counts for all three axes: 2 is the same as [2, 2, 2].
            if (value.is_number()) scale = Vector3(value.get<float>());
            else FieldTypeOf<Vector3>().Read(&scale, value, context);
            transform.SetLocalScale(scale);
        } else if (key == "children") {
            ReadChildren(object, value, context);
        } else if (auto* type = FindRecordType(key)) {
            ReadComponents(object, *type, value, context);
        } else {
            context.Problem("no component has this name");
        }
    }
}

} // namespace

// False only when the text is no JSON object. Problems further in are left in the context, and the
// answer is still true.
bool Template::Load(std::string_view bytes, ReadContext& context) {
    auto json = source::Parse(bytes, context);
    if (json.is_null()) return false;
    object_.reset(MakeObject(json, nullptr, context).get());
    LinkObjects(context);
    return true;
}

// The copy keeps the path but has its own dormant object, so changes to it don't reach this
// template.
std::shared_ptr<const Template> Template::Copy() const {
    auto copy = std::make_shared<Template>();
    copy->path = path;
    copy->object_.reset(SceneObject::CopyDormant(object()).get());
    return copy;
}

bool SceneAsset::Load(std::string_view bytes, ReadContext& context) {
    auto json = source::Parse(bytes, context);
    if (json.is_null()) return false;
    auto objects = json.find("objects");
    if (objects == json.end() || !objects->is_array()) {
        context.Problem("a scene has a list of \"objects\"");
        return false;
    }
    if (auto look = json.find("surroundings"); look != json.end()) {
        ReadContext::Place place(context, "surroundings");
        Surroundings::RecordFields().Read(&surroundings, *look, context);
    }
    // An entry that is no object is reported and left out, so positions in objects_ can differ
    // from those in the file.
    for (size_t i = 0; i < objects->size(); ++i) {
        ReadContext::Place place(context, "objects/" + std::to_string(i));
        if ((*objects)[i].is_object()) objects_.emplace_back(MakeObject((*objects)[i], nullptr, context).get());
        else context.Problem("expected an object");
    }
    LinkObjects(context);
    return true;
}

} // namespace platform

RECORD(platform::Template)
RECORD(platform::SceneAsset)
