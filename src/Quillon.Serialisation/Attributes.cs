namespace Quillon.Serialisation;

/// <summary>Marks a numbered field of a record. It can also mark a partial property that returns a time, a duration or rows.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class FAttribute(int number, Wire how = Wire.None) : Attribute
{
    public int Number => number;
    public Wire How => how;
}

/// <summary>Marks a field that is stored and passed on, but never read in this code: changing it has no effect.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class UnreadAttribute : Attribute;

/// <summary>Marks a table of a database, whose rows have ids.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class TableAttribute(int number, Wire how = Wire.None) : Attribute
{
    public int Number => number;
    public Wire How => how;
    /// <summary>Whether references to this row type are looked up in this table. Otherwise, another database has the rows.</summary>
    public bool Serves { get; init; } = true;
}

/// <summary>Marks a partial class whose reading, writing and registration are generated.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class RecordAttribute : Attribute;

/// <summary>Marks the base class of a family of record types. Its subtypes are marked with <see cref="KindAttribute"/>.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class FamilyAttribute : Attribute
{
    /// <summary>Whether the encoded content of a subtype also contains the family's fields.</summary>
    public bool Nests { get; init; }
}

/// <summary>Marks a subtype of a family, with the number that identifies it in messages.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class KindAttribute(int id) : Attribute
{
    public int Id => id;
}

/// <summary>Marks a database: a record with tables, in which other records look up the rows that they refer to.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class DatabaseAttribute : Attribute;
