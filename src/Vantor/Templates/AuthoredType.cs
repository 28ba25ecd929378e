using System.Collections.Concurrent;
using System.Reflection;

namespace Vantor.Templates;

/// <summary>
/// The members of a class that templates can set: its authored fields and properties, including inherited and private ones. They are looked
/// up only once.
/// </summary>
sealed class AuthoredType
{
    static readonly ConcurrentDictionary<Type, AuthoredType> Cache = new();

    readonly Dictionary<string, AuthoredMember> exact = [];
    readonly Dictionary<string, AuthoredMember> loose = new(StringComparer.OrdinalIgnoreCase);

    internal AuthoredMember[] Members { get; }

    internal static AuthoredType Of(Type type) => Cache.GetOrAdd(type, static t => new(t));

    AuthoredType(Type type)
    {
        var members = new List<AuthoredMember>();
        Collect(type, members);
        Members = [.. members];
        foreach (var member in Members)
        {
            // If several members have the same name, the one of the most derived class is used.
            exact[member.Name] = member;
            loose[member.Name.TrimStart('_')] = member;
        }
    }

    static void Collect(Type type, List<AuthoredMember> into)
    {
        if (type.BaseType is { } parent && parent != typeof(object)) Collect(parent, into);
        const BindingFlags own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        // Methods aren't listed: the runtime caches every member that was ever listed, and three quarters of them would be methods.
        foreach (var member in type.GetProperties(own).Concat<MemberInfo>(type.GetFields(own)))
        {
            if (member.GetCustomAttribute<AuthoredAttribute>(false) is not { } mark) continue;
            // An override replaces the member that it overrides.
            into.RemoveAll(m => m.Name == member.Name && m.IsProperty && member is PropertyInfo);
            into.Add(new(member, mark));
        }
    }

    /// <summary>Finds a member by its name in code, regardless of case and of underscores before it.</summary>
    internal AuthoredMember? Find(string name) => exact.GetValueOrDefault(name) ?? loose.GetValueOrDefault(name);
}

sealed class AuthoredMember
{
    static readonly NullabilityInfoContext Nullability = new();

    readonly FieldInfo? field;
    readonly PropertyInfo? property;

    internal AuthoredMember(MemberInfo member, AuthoredAttribute mark)
    {
        field = member as FieldInfo;
        property = member as PropertyInfo;
        Name = member.Name;
        Type = field?.FieldType ?? property!.PropertyType;
        IsInline = mark.Inline;
        ItemType = ValueReader.ItemType(Type);
        lock (Nullability) // it isn't thread-safe
        {
            var info = field is not null ? Nullability.Create(field) : Nullability.Create(property!);
            IsRequired = !Type.IsValueType && info.WriteState == NullabilityState.NotNull;
        }
    }

    internal string Name { get; }
    internal Type Type { get; }
    /// <summary>The type of the items if this is a list or an array, otherwise null.</summary>
    internal Type? ItemType { get; }
    internal bool IsInline { get; }
    internal bool IsProperty => property is not null;
    /// <summary>
    /// Whether the member must have a value when the template is finished. This is the case if it is declared as "T x = null!".
    /// </summary>
    internal bool IsRequired { get; }

    internal object? Get(object on) => field is not null ? field.GetValue(on) : property!.GetValue(on);

    internal void Set(object on, object? value)
    {
        if (field is not null) field.SetValue(on, value);
        else property!.SetValue(on, value, BindingFlags.DoNotWrapExceptions, null, null, null);
    }
}
