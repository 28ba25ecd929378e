using System.Collections.Concurrent;
using System.Reflection;

namespace Vantor.Templates;

/// <summary>
/// What templates may set in a class: its authored fields and properties, inherited and private ones included, looked up once.
/// </summary>
sealed class AuthoredType
{
    static readonly ConcurrentDictionary<Type, AuthoredType> Cache = new();

    readonly Dictionary<string, AuthoredMember> _exact = [];
    readonly Dictionary<string, AuthoredMember> _loose = new(StringComparer.OrdinalIgnoreCase);

    internal AuthoredMember[] Members { get; }

    internal static AuthoredType Of(Type type) => Cache.GetOrAdd(type, static t => new(t));

    AuthoredType(Type type)
    {
        var members = new List<AuthoredMember>();
        Collect(type, members);
        Members = [.. members];
        foreach (var member in Members)
        {
            // The most derived one wins where names repeat.
            _exact[member.Name] = member;
            _loose[member.Name.TrimStart('_')] = member;
        }
    }

    static void Collect(Type type, List<AuthoredMember> into)
    {
        if (type.BaseType is { } parent && parent != typeof(object)) Collect(parent, into);
        const BindingFlags own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        // The runtime keeps all members that were ever listed: methods would be three in four of them.
        foreach (var member in type.GetProperties(own).Concat<MemberInfo>(type.GetFields(own)))
        {
            if (member.GetCustomAttribute<AuthoredAttribute>(false) is not { } mark) continue;
            // An override takes the place of what it overrides.
            into.RemoveAll(m => m.Name == member.Name && m.IsProperty && member is PropertyInfo);
            into.Add(new(member, mark));
        }
    }

    /// <summary>By its name in code; its first letter's case and an underscore before it don't matter.</summary>
    internal AuthoredMember? Find(string name) => _exact.GetValueOrDefault(name) ?? _loose.GetValueOrDefault(name);
}

sealed class AuthoredMember
{
    static readonly NullabilityInfoContext Nullability = new();

    readonly FieldInfo? _field;
    readonly PropertyInfo? _property;

    internal AuthoredMember(MemberInfo member, AuthoredAttribute mark)
    {
        _field = member as FieldInfo;
        _property = member as PropertyInfo;
        Name = member.Name;
        Type = _field?.FieldType ?? _property!.PropertyType;
        IsInline = mark.Inline;
        ItemType = ValueReader.ItemType(Type);
        lock (Nullability) // it isn't safe for several threads
        {
            var info = _field is not null ? Nullability.Create(_field) : Nullability.Create(_property!);
            IsRequired = !Type.IsValueType && info.WriteState == NullabilityState.NotNull;
        }
    }

    internal string Name { get; }
    internal Type Type { get; }
    /// <summary>Of lists and arrays.</summary>
    internal Type? ItemType { get; }
    internal bool IsInline { get; }
    internal bool IsProperty => _property is not null;
    /// <summary>Declared as "T x = null!": it must have a value when the template is finished.</summary>
    internal bool IsRequired { get; }

    internal object? Get(object on) => _field is not null ? _field.GetValue(on) : _property!.GetValue(on);

    internal void Set(object on, object? value)
    {
        if (_field is not null) _field.SetValue(on, value);
        else _property!.SetValue(on, value, BindingFlags.DoNotWrapExceptions, null, null, null);
    }
}
