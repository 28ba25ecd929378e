using System.Collections.Concurrent;
using System.Xml.Linq;

namespace Vantor.Templates;

/// <summary>Where a value goes in its host: a member of its own, or of the inline value that another member holds.</summary>
readonly record struct MemberSlot(AuthoredMember Member, AuthoredMember? Through)
{
    /// <summary>
    /// Slots that were found. Failures aren't cached, since an assembly that is loaded later may bring the missing class.
    /// </summary>
    static readonly ConcurrentDictionary<(Type Host, string Name), MemberSlot> Named = new(), Elements = new();

    /// <summary>Whether child elements add to a list here.</summary>
    internal bool IsList => Member.ItemType is not null;
    internal Type ValueType => Member.ItemType ?? Member.Type;

    internal object OwnerIn(object host)
    {
        if (Through is null) return host;
        if (Through.Get(host) is { } inner) return inner;
        inner = Activator.CreateInstance(Through.Type, nonPublic: true)!;
        Through.Set(host, inner);
        return inner;
    }

    internal static MemberSlot? FindNamed(Type host, string name)
    {
        if (Named.TryGetValue((host, name), out var known)) return known;
        return Remember(Named, host, name, Search(host, type => AuthoredType.Of(type).Find(name)));
    }

    /// <summary>
    /// What a child element fills: the member of its name, the list of its plural,
    /// or the member whose values are of the class that it names.
    /// </summary>
    internal static MemberSlot? FindFor(Type host, XElement e)
    {
        var name = e.Name.LocalName;
        return Elements.TryGetValue((host, name), out var known) ? known : Remember(Elements, host, name, FindFor(host, name));
    }

    static MemberSlot? FindFor(Type host, string name) =>
        Search(host, type => AuthoredType.Of(type).Find(name) is { } m && !IsReference(m) ? m : null)
            ?? Search(host, type => FindPlural(type, name) is { ItemType: not null } m && !IsReference(m) ? m : null)
            ?? Search(host, type => Array.Find(AuthoredType.Of(type).Members, m => TakesRecord(m, name)));

    static MemberSlot? Remember(ConcurrentDictionary<(Type, string), MemberSlot> known, Type host, string name, MemberSlot? found)
    {
        if (found is { } slot) known[(host, name)] = slot;
        return found;
    }

    static MemberSlot? Search(Type host, Func<Type, AuthoredMember?> find)
    {
        if (find(host) is { } own) return new(own, null);
        foreach (var through in AuthoredType.Of(host).Members)
        {
            if (through.IsInline && find(through.Type) is { } inner) return new(inner, through);
        }
        return null;
    }

    static AuthoredMember? FindPlural(Type type, string name) =>
        AuthoredType.Of(type).Find(name + "s") ?? (name.EndsWith('y') ? AuthoredType.Of(type).Find(name[..^1] + "ies") : null);

    // Whether the member refers to an engine object. That is written as an attribute: an element that names a component makes a new one.
    static bool IsReference(AuthoredMember m) => typeof(EngineObject).IsAssignableFrom(m.ItemType ?? m.Type);

    static bool TakesRecord(AuthoredMember m, string className)
    {
        var type = m.ItemType ?? m.Type;
        return !IsReference(m) && type != typeof(object) && !TemplateValues.CanRead(type) && TypeNames.Find(className, type) is not null;
    }
}
