using System.Collections.Concurrent;
using System.Reflection;

namespace Kestrine.Baker;

/// <summary>
/// One field of a record, as authors see it. A reference counts as one field, although the record stores its id in another.
/// </summary>
public sealed class RecordField
{
    readonly MemberInfo member;

    public RecordField(MemberInfo member)
    {
        this.member = member;
        Name = member.Name;
        Type = member is FieldInfo field ? field.FieldType : ((PropertyInfo)member).PropertyType;
        IsTable = member.IsDefined(typeof(TableAttribute));
        IsUnread = member.IsDefined(typeof(UnreadAttribute));
        Element = Type.IsArray && Type != typeof(byte[]) ? Type.GetElementType()!
            : Type.IsGenericType && Type.GetGenericTypeDefinition() == typeof(List<>) ? Type.GetGenericArguments()[0]
            : Type;
        IsReference = member is PropertyInfo && Element.IsAssignableTo(typeof(ProtoItem));
        if (IsReference)
            Ids = member.DeclaringType!.GetField(Name + "_id");
    }

    public string Name { get; }
    public Type Type { get; }
    public bool IsTable { get; }
    public bool IsUnread { get; }
    /// <summary>The type of one item if the field is a list, otherwise the field's own type.</summary>
    public Type Element { get; }
    public bool IsList => Element != Type;
    public bool IsRecord => !IsReference && Element.IsAssignableTo(typeof(ProtoItem));
    public bool IsReference { get; }
    /// <summary>The field that stores a reference's id or ids. Null if this field is no reference.</summary>
    public FieldInfo? Ids { get; }

    public object? Get(object record) => member is FieldInfo field ? field.GetValue(record) : ((PropertyInfo)member).GetValue(record);

    /// <summary>Whether the field has a value other than its default.</summary>
    public bool IsSet(object record)
    {
        var value = Read(record);
        if (value is System.Collections.ICollection list) return list.Count > 0;
        return !Equals(value, Read(Activator.CreateInstance(record.GetType())!));

        object? Read(object from) => Ids is { } ids ? ids.GetValue(from) : Get(from);
    }

    public void Set(object record, object? value)
    {
        if (member is FieldInfo field)
            field.SetValue(record, value);
        else
            ((PropertyInfo)member).SetValue(record, value);
    }

    /// <summary>Returns the items as the array or list that the field needs.</summary>
    public static object Collect(Type type, Type element, IReadOnlyList<object> items)
    {
        var array = Array.CreateInstance(element, items.Count);
        for (var i = 0; i < items.Count; i++)
            array.SetValue(items[i], i);
        return type.IsArray ? array : Activator.CreateInstance(type, array)!;
    }
}

public static class RecordSchema
{
    static readonly ConcurrentDictionary<Type, IReadOnlyDictionary<string, RecordField>> fields = new();

    static readonly Lazy<IReadOnlyDictionary<string, Type[]>> types = new(() => typeof(GameConfig).Assembly.GetTypes()
        .Where(type => type.IsAssignableTo(typeof(ProtoItem)) && !type.IsNested)
        .GroupBy(type => type.Name).ToDictionary(group => group.Key, group => group.ToArray()));

    public static IEnumerable<Type> Databases =>
        types.Value.Values.SelectMany(group => group).Where(type => type.IsAssignableTo(typeof(TesselDatabase)));

    /// <summary>Returns the fields of a record by name, inherited ones included.</summary>
    public static IReadOnlyDictionary<string, RecordField> Of(Type type) => fields.GetOrAdd(type, static type => type
        .GetMembers(BindingFlags.Public | BindingFlags.Instance)
        .Where(member => member.IsDefined(typeof(FAttribute)) || member.IsDefined(typeof(TableAttribute)))
        .ToDictionary(member => member.Name, member => new RecordField(member)));

    /// <summary>Returns the record type with this name that can be used as the wanted type.</summary>
    public static Type? Find(string name, Type wanted) =>
        types.Value.GetValueOrDefault(name)?.FirstOrDefault(type => type.IsAssignableTo(wanted));
}
