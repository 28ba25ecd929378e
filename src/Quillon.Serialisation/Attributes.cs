namespace Quillon.Serialisation;

/// <summary>A numbered field of a record: a stored value, or (on a partial property) something resolved from one.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class FAttribute(int number, Wire how = Wire.None) : Attribute
{
    public int Number => number;
    public Wire How => how;
}

/// <summary>Marks a field that is stored and passed on, but never read in this code: changing it has no effect.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class UnreadAttribute : Attribute;

/// <summary>An id-keyed table of a database.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class TableAttribute(int number, Wire how = Wire.None) : Attribute
{
    public int Number => number;
    public Wire How => how;
    /// <summary>False where another database answers references to this row type.</summary>
    public bool Serves { get; init; } = true;
}

/// <summary>Marks a partial class whose reading, writing and registration are generated.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class RecordAttribute : Attribute;

/// <summary>Marks the base of a polymorphic family; its subtypes carry <see cref="KindAttribute"/>.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class FamilyAttribute : Attribute
{
    /// <summary>On the wire, a subtype's content holds the family's fields as well.</summary>
    public bool Nests { get; init; }
}

/// <summary>Marks a subtype of a family by the number that stands for it on the wire.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class KindAttribute(int id) : Attribute
{
    public int Id => id;
}

/// <summary>Marks a root record that holds tables and answers references to their rows.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class DatabaseAttribute : Attribute;
