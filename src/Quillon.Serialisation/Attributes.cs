namespace Quillon.Serialisation;

/// <summary>How a numbered field is written, where the usual form for its type doesn't hold.</summary>
[Flags]
public enum Wire
{
    None = 0,
    /// <summary>Written even when it holds its default.</summary>
    Always = 1,
    /// <summary>Read, never written.</summary>
    Never = 2,
    /// <summary>One field per element, instead of one packed field for the list.</summary>
    Repeated = 4,
    ZigZag = 8,
    /// <summary>
    /// The nested record is created with its owner, and never absent. A database gets it when it comes into use: until then it holds what
    /// was read.
    /// </summary>
    Created = 16,
    /// <summary>Repeated, and a packed list is refused. Other lists of numbers are read in either form.</summary>
    OnlyRepeated = Repeated | 32,
    /// <summary>Repeated, without the texts in it that are empty.</summary>
    RepeatedUnlessEmpty = Repeated | 64,
}

/// <summary>A numbered field of a record: a stored value, or (on a partial property) something resolved from one.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class FAttribute(int number, Wire how = Wire.None) : Attribute
{
    public int Number => number;
    public Wire How => how;
}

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
