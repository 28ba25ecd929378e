using System.Xml.Linq;
using Vantor.UI;

namespace Vantor.Templates;

/// <summary>
/// Creates a tree of objects, not yet in a scene, from a template's text. First, all objects and components are created, since fields may
/// refer to any of them. Then fields are set in the order of the text. Finally, required fields are checked, and everything is validated.
/// </summary>
sealed class TemplateBuilder
{
    const int Deepest = 100;

    readonly List<Action> fields = [];
    readonly Dictionary<SceneObject, RectShorthand> rects = new(ReferenceEqualityComparer.Instance);
    readonly HashSet<Component> written = new(ReferenceEqualityComparer.Instance);
    readonly FieldWriter writer = new();
    readonly Stack<string> open = new();

    internal SceneObject Build(TemplateSource source)
    {
        var root = SceneObject.Dormant(LastWord(source.Id));
        Expand(root, source, new(root));
        foreach (var set in fields) set();
        writer.CheckRequired();
        foreach (var component in root.GetAllInChildren<Component>(includeInactive: true))
            At(writer.FindText(component) ?? source.Root, component.Validate);
        return root;
    }

    static string LastWord(string id) => id[(id.LastIndexOf('/') + 1)..];

    /// <summary>Adds a template's content to an object, after the content of the template that it extends.</summary>
    void Expand(SceneObject into, TemplateSource source, TemplateScope scope)
    {
        if (open.Contains(source.Id)) throw TemplateSource.Mistake(source.Root, $"\"{source.Id}\" contains itself.");
        open.Push(source.Id);
        if (source.Root.Attribute("extends") is { } parent) Expand(into, FindSource(parent), scope);
        BuildObject(into, source.Root, scope, scope);
        open.Pop();
    }

    static TemplateSource FindSource(XAttribute id) =>
        TemplateSource.Find(id.Value) ?? throw TemplateSource.Mistake(id, $"there is no template \"{id.Value}\".");

    /// <summary>
    /// Reads the attributes and children of an object's element. <paramref name="inside"/> is the scope in which Set elements find the
    /// objects that they change.
    /// </summary>
    void BuildObject(SceneObject o, XElement e, TemplateScope scope, TemplateScope inside, int depth = 0)
    {
        if (depth > Deepest) throw TemplateSource.Mistake(e, "this is nested too deeply.");

        if (RectShorthand.IsUsed(e) || o.Parent is { Rect: not null }) o.Add<UIRect>();
        foreach (var a in e.Attributes()) At(a, () => ReadAttribute(o, a, scope));
        if (rects.TryGetValue(o, out var shorthand)) shorthand.Apply(o.Rect!);

        foreach (var child in e.Elements())
        {
            switch (child.Name.LocalName)
            {
                case "Object":
                    var below = SceneObject.Dormant(child.Attribute("name")?.Value ?? "");
                    below.SetParent(o, keepWorldPlacement: false);
                    scope.Add(below);
                    BuildObject(below, child, scope, scope, depth + 1);
                    break;
                case "Use":
                    var template = child.Attribute("template") ?? throw TemplateSource.Mistake(child, "which template?");
                    var source = FindSource(template);
                    var used = SceneObject.Dormant(LastWord(source.Id));
                    used.SetParent(o, keepWorldPlacement: false);
                    var nested = new TemplateScope(used);
                    Expand(used, source, nested);
                    scope.Add(used, nested);
                    BuildObject(used, child, scope, nested, depth + 1);
                    break;
                case "Set":
                    var on = child.Attribute("on")?.Value.TrimStart('#') ?? "";
                    At(child, () => Override(on == "" ? o : inside.Resolve(on, o), child, scope, inside, depth));
                    break;
                case var name when TypeNames.FindFamily(name) is { } family:
                    // An element with the name of an abstract class only sets members. The component itself is added by a variant of the
                    // template.
                    foreach (var a in child.Attributes())
                        fields.Add(() => At(a, () => WriteFamily(o, family, a, scope)));
                    break;
                default:
                    BuildComponent(o, child, scope, mayExist: child.Parent!.Name.LocalName == "Set");
                    break;
            }
        }
    }

    void Override(EngineObject target, XElement e, TemplateScope scope, TemplateScope inside, int depth)
    {
        if (target is Component c) fields.Add(() => writer.Write(c, e, scope, c.Object, "on"));
        else BuildObject((SceneObject)target, e, scope, inside, depth + 1);
    }

    void ReadAttribute(SceneObject o, XAttribute a, TemplateScope scope)
    {
        var word = a.Name.LocalName;
        var text = a.Value;
        if (RectShorthand.Knows(word))
        {
            if (!rects.TryGetValue(o, out var rect)) rects[o] = rect = new();
            rect.Read(word, text);
            return;
        }

        switch (word)
        {
            case "name": o.Name = text; break;
            case "active": o.Active = bool.Parse(text); break;
            case "layer": o.Layer = int.Parse(text); break;
            case "position": o.LocalPosition = (Vector3)TemplateValues.Read(typeof(Vector3), text)!; break;
            case "angles": o.LocalAngles = (Vector3)TemplateValues.Read(typeof(Vector3), text)!; break;
            case "scale": o.LocalScale = (Vector3)TemplateValues.Read(typeof(Vector3), text)!; break;
            case "id" when a.Parent!.Name.LocalName != "Template": scope.AddId(text, o); break;
            case "id" or "extends" or "template" or "on": break;
            default:
                var dot = word.IndexOf('.');
                if (dot < 0) throw new FormatException($"an object has no \"{word}\".");
                // The member is set later, when all components exist.
                fields.Add(() => At(a, () => writer.WriteMember(FindComponent(o, word[..dot]), word[(dot + 1)..], text, scope, o)));
                break;
        }
    }

    void WriteFamily(SceneObject o, Type family, XAttribute a, TemplateScope scope)
    {
        foreach (var member in o.Components.Where(family.IsInstanceOfType))
            writer.WriteMember(member, a.Name.LocalName, a.Value, scope, o);
    }

    static Component FindComponent(SceneObject o, string name)
    {
        Component? found = null;
        foreach (var c in o.Components)
        {
            if (c.GetType().Name != name) continue;
            if (found is not null)
                throw new FormatException($"\"{o.Name}\" has several {name}: give the one that is meant an id, and write on=\"#id\".");
            found = c;
        }
        return found ?? throw new FormatException($"\"{o.Name}\" has no {name}.");
    }

    Component BuildComponent(SceneObject o, XElement e, TemplateScope scope, bool mayExist)
    {
        var name = e.Name.LocalName;
        Type? type = null;
        At(e, () => type = TypeNames.Find(name, typeof(Component)) ?? throw new FormatException($"there is no component \"{name}\"."));
        // An existing component is used if another one has added it, or if a Set element changes it.
        var component = o.Components.FirstOrDefault(c => c.GetType() == type && (mayExist || !written.Contains(c)));
        component ??= o.Add(type!);
        written.Add(component);
        if (e.Attribute("id") is { } id) At(id, () => scope.AddId(id.Value, component));

        var inner = new Dictionary<XElement, Component>();
        foreach (var child in e.Elements())
        {
            if (child.Name.LocalName == "On" || MemberSlot.FindFor(type!, child) is not null) continue;
            Type? nested = null;
            At(child, () => nested = TypeNames.Find(child.Name.LocalName, typeof(Component)));
            if (nested is not null) inner[child] = BuildComponent(o, child, scope, mayExist);
        }
        fields.Add(() =>
        {
            foreach (var nested in inner.Values) FieldWriter.Link(component, nested);
            writer.Write(component, e, scope, o, "id", inner);
        });
        return component;
    }

    /// <summary>
    /// Calls <paramref name="read"/>. If that fails, the exception contains the position of <paramref name="where"/> in the template's
    /// text.
    /// </summary>
    internal static void At(XObject where, Action read)
    {
        try { read(); }
        catch (Exception e) when (e is not TemplateException) { throw TemplateSource.Mistake(where, e.Message); }
    }
}
