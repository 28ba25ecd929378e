using System.Collections;
using System.Reflection;
using System.Xml.Linq;

namespace Vantor.Templates;

/// <summary>Sets the authored members of components, and of the plain values inside them, from a template's text.</summary>
internal sealed class FieldWriter
{
    readonly Dictionary<object, XElement> _written = new(ReferenceEqualityComparer.Instance);

    /// <summary>A place in an owner that takes values: itself for members of its own, or an inline value for that value's members.</summary>
    internal readonly record struct Slot(AuthoredMember Member, AuthoredMember? Through, Type? ItemType)
    {
        internal object OwnerIn(object host) => Through is null ? host : Through.Get(host) ?? Store(host, Through);

        static object Store(object host, AuthoredMember through)
        {
            var made = Activator.CreateInstance(through.Type, nonPublic: true)!;
            through.Set(host, made);
            return made;
        }
    }

    /// <summary>Writes an element's attributes and children. The ones in <paramref name="components"/> have been dealt with.</summary>
    internal void Write(object host, XElement e, TemplateScope scope, SceneObject o, string reserved = "", List<(XElement Element, Component)>? components = null)
    {
        _written.TryAdd(host, e);
        foreach (var a in e.Attributes())
        {
            if (a.Name.LocalName != reserved) TemplateBuilder.At(a, () => WriteMember(host, a.Name.LocalName, a.Value, scope, o));
        }
        foreach (var child in e.Elements())
        {
            if (components?.Exists(c => c.Element == child) == true) continue;
            if (child.Name.LocalName == "On") TemplateBuilder.At(child, () => Connect(host, child, scope, o));
            else WriteChild(host, child, scope, o);
        }
    }

    /// <summary>Writes a member by its name, or by a path of names with dots.</summary>
    internal void WriteMember(object host, string name, string text, TemplateScope scope, SceneObject o)
    {
        var dot = name.IndexOf('.');
        var slot = FindNamed(host.GetType(), dot < 0 ? name : name[..dot])
            ?? throw new FormatException($"{host.GetType().Name} has no \"{(dot < 0 ? name : name[..dot])}\" that templates may set.");
        var owner = slot.OwnerIn(host);
        if (dot < 0)
        {
            slot.Member.Set(owner, ReadValue(slot.Member.Type, text, scope, o));
            return;
        }
        var inner = slot.Member.Get(owner) ?? Activator.CreateInstance(slot.Member.Type, nonPublic: true)!;
        WriteMember(inner, name[(dot + 1)..], text, scope, o);
        slot.Member.Set(owner, inner);
    }

    void WriteChild(object host, XElement e, TemplateScope scope, SceneObject o)
    {
        Slot? found = null;
        TemplateBuilder.At(e, () => found = FindSlot(host.GetType(), e) ?? throw new FormatException($"{host.GetType().Name} has no place for <{e.Name.LocalName}>."));
        var slot = found!.Value;
        var owner = slot.OwnerIn(host);
        var type = slot.ItemType ?? slot.Member.Type;
        var current = slot.Member.Get(owner);
        object? value = null;
        if (!e.HasElements && !e.HasAttributes && e.Value.Length > 0) TemplateBuilder.At(e, () => value = ReadValue(type, e.Value, scope, o));
        else
        {
            TemplateBuilder.At(e, () => type = Concrete(type, e.Name.LocalName));
            value = slot.ItemType is null && type.IsInstanceOfType(current) ? current! : Activator.CreateInstance(type, nonPublic: true)!;
            Write(value, e, scope, o);
            // Whoever describes a part that can be switched off wants it on.
            if (slot.ItemType is null && e.Attribute("Enabled") is null && AuthoredType.Of(type).Find("Enabled") is { } enabled && enabled.Type == typeof(bool)) enabled.Set(value, true);
        }
        slot.Member.Set(owner, slot.ItemType is null ? value : Append(slot.Member.Type, slot.ItemType, current, value));
    }

    static Type Concrete(Type wanted, string name) =>
        TypeNames.Find(name, wanted) ?? (wanted.IsAbstract || wanted.IsInterface ? throw new FormatException($"there is no {wanted.Name} \"{name}\".") : wanted);

    static object Append(Type listType, Type itemType, object? current, object? item)
    {
        if (!listType.IsArray)
        {
            var list = (IList)(current ?? Activator.CreateInstance(listType)!);
            list.Add(item);
            return list;
        }
        var old = (Array?)current ?? Array.CreateInstance(itemType, 0);
        var array = Array.CreateInstance(itemType, old.Length + 1);
        old.CopyTo(array, 0);
        array.SetValue(item, old.Length);
        return array;
    }

    // Where things go

    static Slot? FindNamed(Type host, string name) => Search(host, type => AuthoredType.Of(type).Find(name) is { } m ? (m, null) : null);

    /// <summary>
    /// The member that a child element fills: the one of its name, the list of its plural, or the one whose values are of the class that it names.
    /// </summary>
    internal static Slot? FindSlot(Type host, XElement e)
    {
        var name = e.Name.LocalName;
        return Search(host, type => AuthoredType.Of(type).Find(name) is { } m && !IsReference(m.ItemType ?? m.Type) ? (m, m.ItemType) : null)
            ?? Search(host, type => FindPlural(type, name) is { ItemType: { } item } m && !IsReference(item) ? (m, item) : null)
            ?? Search(host, type => FindByClass(type, name));
    }

    static AuthoredMember? FindPlural(Type type, string name) =>
        AuthoredType.Of(type).Find(name + "s") ?? (name.EndsWith('y') ? AuthoredType.Of(type).Find(name[..^1] + "ies") : null);

    static (AuthoredMember, Type?)? FindByClass(Type type, string name)
    {
        foreach (var member in AuthoredType.Of(type).Members)
        {
            var value = member.ItemType ?? member.Type;
            if (IsPlainClass(value) && TypeNames.Find(name, value) is not null) return (member, member.ItemType);
        }
        return null;
    }

    static Slot? Search(Type host, Func<Type, (AuthoredMember, Type?)?> find)
    {
        if (find(host) is var (member, item)) return new(member, null, item);
        foreach (var through in AuthoredType.Of(host).Members)
        {
            if (through.IsInline && find(through.Type) is var (inner, innerItem)) return new(inner, through, innerItem);
        }
        return null;
    }

    static bool IsReference(Type type) => typeof(EngineObject).IsAssignableFrom(type);
    static bool IsPlainClass(Type type) => !IsReference(type) && type is { IsPrimitive: false, IsEnum: false } && type != typeof(string) && type != typeof(object) && !TemplateValues.CanRead(type);

    /// <summary>A component written inside another: each gets the other where it has a place for it.</summary>
    internal static void Link(Component outer, Component inner)
    {
        LinkOneWay(outer, inner);
        LinkOneWay(inner, outer);
    }

    static void LinkOneWay(Component from, Component to)
    {
        foreach (var member in AuthoredType.Of(from.GetType()).Members)
        {
            if (!IsReference(member.Type) && !member.Type.IsInterface || member.Type == typeof(Component) || !member.Type.IsInstanceOfType(to)) continue;
            if (member.Get(from) is null) member.Set(from, to);
            return;
        }
        foreach (var member in AuthoredType.Of(from.GetType()).Members)
        {
            if (member.ItemType is null || !IsReference(member.ItemType) || member.ItemType == typeof(Component) || !member.ItemType.IsInstanceOfType(to)) continue;
            member.Set(from, Append(member.Type, member.ItemType, member.Get(from), to));
            return;
        }
    }

    // Values

    static object? ReadValue(Type type, string text, TemplateScope scope, SceneObject o)
    {
        if (type.IsArray || type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>))
        {
            var item = type.IsArray ? type.GetElementType()! : type.GetGenericArguments()[0];
            object list = type.IsArray ? Array.CreateInstance(item, 0) : Activator.CreateInstance(type)!;
            foreach (var word in Split(item, text)) list = Append(type, item, list, ReadValue(item, word, scope, o));
            return list;
        }
        if (text.StartsWith('#') && (IsReference(type) || type.IsInterface || type == typeof(object))) return ReadReference(type, text[1..], scope, o);
        if (typeof(Asset).IsAssignableFrom(type) && !TemplateValues.CanRead(type))
        {
            if (text.Length == 0) return null;
            if (!text.StartsWith('@')) throw new FormatException($"\"{text}\" should be an asset's id, as in @ui/panel.");
            return Assets.Load(type, text[1..]) ?? throw new FormatException($"there is no {type.Name} \"{text[1..]}\".");
        }
        if (IsReference(type)) return text.Length == 0 ? null : throw new FormatException($"\"{text}\" should point at an object, as in #Name.");
        return TemplateValues.Read(type, text);
    }

    // What is written with spaces or is free text is separated by commas, all else by spaces or commas.
    static string[] Split(Type item, string text)
    {
        var hasSpaces = item == typeof(string) || item.IsValueType && item is { IsPrimitive: false, IsEnum: false };
        return text.Split(hasSpaces ? [','] : [' ', ','], StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
    }

    static object ReadReference(Type type, string path, TemplateScope scope, SceneObject from)
    {
        var target = scope.Resolve(path, from);
        if (type.IsInstanceOfType(target)) return target;
        var o = target as SceneObject ?? ((Component)target).Object;
        if (type == typeof(SceneObject)) return o;
        return o.Get(type) ?? throw new FormatException($"\"{path}\" has no {type.Name}.");
    }

    // <On event="Clicked" call="#Panel.Show" arg="3"/>
    static void Connect(object host, XElement e, TemplateScope scope, SceneObject o)
    {
        string Need(string name) => e.Attribute(name)?.Value ?? throw new FormatException($"<On> needs \"{name}\".");
        var (eventName, call) = (Need("event"), Need("call"));
        var dot = call.LastIndexOf('.');
        if (!call.StartsWith('#') || dot < 1) throw new FormatException($"\"{call}\" should be an object and what to call on it, as in #Ok.Show.");
        var path = call[1..dot];
        var (target, method) = Wire.FindMethod(scope.Resolve(path, o), call[(dot + 1)..])
            ?? throw new FormatException($"\"{path}\" has nothing called \"{call[(dot + 1)..]}\".");

        var written = e.Attribute("arg")?.Value;
        var parameter = method.GetParameters().FirstOrDefault();
        if (written is not null && parameter is null) throw new FormatException($"\"{method.Name}\" takes no argument.");
        var argument = written is null ? parameter is { HasDefaultValue: true } ? parameter.DefaultValue : null : ReadValue(parameter!.ParameterType, written, scope, o);
        var wire = new Wire(eventName, target, method, written is not null, argument);
        var component = host as Component ?? throw new FormatException("only components have events.");
        if (!wire.Attach(component)) throw new FormatException($"{component.GetType().Name} has no event \"{eventName}\".");
        (component.Wires ??= []).Add(wire);
    }

    internal void CheckRequired()
    {
        foreach (var (host, element) in _written)
        {
            foreach (var member in AuthoredType.Of(host.GetType()).Members)
            {
                if (member.IsRequired && !member.Get(host).Exists()) throw TemplateSource.Mistake(element, $"{host.GetType().Name} needs its \"{member.Name}\".");
            }
        }
    }
}
