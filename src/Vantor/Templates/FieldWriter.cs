using System.Xml.Linq;

namespace Vantor.Templates;

/// <summary>Sets the authored members of components, and of the plain values inside them, from a template's text.</summary>
sealed class FieldWriter
{
    readonly Dictionary<object, XElement> written = new(ReferenceEqualityComparer.Instance);

    /// <summary>
    /// Sets members from an element: from its attributes, except the <paramref name="reserved"/> one, and from its children, except
    /// components.
    /// </summary>
    internal void Write(
        object host, XElement e, TemplateScope scope, SceneObject o, string reserved = "",
        Dictionary<XElement, Component>? components = null)
    {
        written.TryAdd(host, e);
        foreach (var a in e.Attributes())
        {
            if (a.Name.LocalName != reserved) TemplateBuilder.At(a, () => WriteMember(host, a.Name.LocalName, a.Value, scope, o));
        }
        foreach (var child in e.Elements())
        {
            if (components?.ContainsKey(child) == true) continue;
            if (child.Name.LocalName == "On") TemplateBuilder.At(child, () => EventWire.Connect(host, child, scope, o));
            else WriteChild(host, child, scope, o);
        }
    }

    /// <summary>Sets a member, which is given by its name or by a path of names with dots.</summary>
    internal void WriteMember(object host, string path, string text, TemplateScope scope, SceneObject o)
    {
        var dot = path.IndexOf('.');
        var name = dot < 0 ? path : path[..dot];
        var slot = MemberSlot.FindNamed(host.GetType(), name)
            ?? throw new FormatException($"{host.GetType().Name} has no \"{name}\" that templates may set.");
        var member = slot.Member;
        var owner = slot.OwnerIn(host);
        if (dot < 0)
        {
            member.Set(owner, ValueReader.Read(member.Type, text, scope, o));
            return;
        }
        var inner = member.Get(owner) ?? Activator.CreateInstance(member.Type, nonPublic: true)!;
        WriteMember(inner, path[(dot + 1)..], text, scope, o);
        member.Set(owner, inner);
    }

    void WriteChild(object host, XElement e, TemplateScope scope, SceneObject o)
    {
        MemberSlot slot = default;
        TemplateBuilder.At(e, () => slot = MemberSlot.FindFor(host.GetType(), e)
            ?? throw new FormatException($"{host.GetType().Name} has no place for <{e.Name.LocalName}>."));
        var member = slot.Member;
        var owner = slot.OwnerIn(host);
        var current = member.Get(owner);
        object? value = null;
        if (!e.HasElements && !e.HasAttributes && e.Value.Length > 0)
            TemplateBuilder.At(e, () => value = ValueReader.Read(slot.ValueType, e.Value, scope, o));
        else
            value = WriteRecord(slot, slot.IsList ? null : current, e, scope, o);
        member.Set(owner, slot.IsList ? ValueReader.Append(member.Type, current, value) : value);
    }

    /// <summary>
    /// Sets the members of a value, and returns it. The current value is used if it has the class that the element names, otherwise a new
    /// one.
    /// </summary>
    object WriteRecord(MemberSlot slot, object? current, XElement e, TemplateScope scope, SceneObject o)
    {
        var type = slot.ValueType;
        TemplateBuilder.At(e, () => type = TypeNames.Find(e.Name.LocalName, type) ?? (!type.IsAbstract ? type
            : throw new FormatException($"there is no {type.Name} \"{e.Name.LocalName}\".")));
        var value = type.IsInstanceOfType(current) ? current! : Activator.CreateInstance(type, nonPublic: true)!;
        Write(value, e, scope, o);
        // If a template contains an element for this value, the value is enabled, unless the template says otherwise.
        if (!slot.IsList && e.Attribute("Enabled") is null && AuthoredType.Of(type).Find("Enabled") is { } enabled
            && enabled.Type == typeof(bool))
            enabled.Set(value, true);
        return value;
    }

    /// <summary>
    /// Connects a component with another one that is written inside it: if either has a member for the other, that member is set.
    /// </summary>
    internal static void Link(Component outer, Component inner)
    {
        LinkOneWay(outer, inner);
        LinkOneWay(inner, outer);
    }

    static void LinkOneWay(Component from, Component to)
    {
        var members = AuthoredType.Of(from.GetType()).Members;
        if (Array.Find(members, m => Wants(m.Type, to)) is { } single)
        {
            if (single.Get(from) is null) single.Set(from, to);
        }
        else if (Array.Find(members, m => m.ItemType is { } item && Wants(item, to)) is { } list)
            list.Set(from, ValueReader.Append(list.Type, list.Get(from), to));
    }

    // Whether a field of this type is meant for this component. False for fields that accept any component.
    static bool Wants(Type type, Component c) =>
        type != typeof(Component) && type != typeof(EngineObject) && type != typeof(object) && type.IsInstanceOfType(c);

    /// <summary>Returns the element that set a component's fields, or null.</summary>
    internal XElement? FindText(Component c) => written.GetValueOrDefault(c);

    internal void CheckRequired()
    {
        foreach (var (host, element) in written)
        {
            foreach (var member in AuthoredType.Of(host.GetType()).Members)
            {
                if (member.IsRequired && !member.Get(host).Exists())
                    throw TemplateSource.Mistake(element, $"{host.GetType().Name} needs its \"{member.Name}\".");
            }
        }
    }
}
