using System.Collections.Concurrent;
using System.Xml.Linq;

namespace Vantor.Templates;

/// <summary>
/// The position in an object at which a value is stored: one of its members, or a member of an inline value that it contains.
/// </summary>
readonly record struct MemberSlot(AuthoredMember Member, AuthoredMember? Through)
{
    /// <summary>
    /// The slots that were found for the names of attributes (<c>Named</c>) and of child elements (<c>Elements</c>). Failures aren't
    /// cached, since an assembly that is loaded later may contain the missing class.
    /// </summary>
    static readonly ConcurrentDictionary<(Type Host, string Name), MemberSlot> Named = new(), Elements = new();

    /// <summary>Whether this is a list, to which child elements are added.</summary>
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
    /// Finds the member that a child element sets. The element's name is the member's name, its singular if the member is a list, or the
    /// name of a class whose objects the member accepts.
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

    // Whether the member refers to an engine object. References are written as attributes: an element with a component's name creates a new
    // one.
    static bool IsReference(AuthoredMember m) => typeof(EngineObject).IsAssignableFrom(m.ItemType ?? m.Type);

    static bool TakesRecord(AuthoredMember m, string className)
    {
        var type = m.ItemType ?? m.Type;
        return !IsReference(m) && type != typeof(object) && !TemplateValues.CanRead(type) && TypeNames.Find(className, type) is not null;
    }
}
