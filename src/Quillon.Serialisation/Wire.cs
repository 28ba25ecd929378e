namespace Quillon.Serialisation;

/// <summary>Determines how a numbered field is written if this differs from the usual form for its type.</summary>
[System.Flags]
public enum Wire
{
    None = 0,
    /// <summary>The field is written even if it has its default value.</summary>
    Always = 1,
    /// <summary>The field is read, but never written.</summary>
    Never = 2,
    /// <summary>A list is written as one field per element, instead of one packed field.</summary>
    Repeated = 4,
    ZigZag = 8,
    /// <summary>
    /// The nested record is created together with the record that contains it, so the field is never null. In a database, it may be null
    /// until the database is registered.
    /// </summary>
    Created = 16,
    /// <summary>Like <see cref="Repeated"/>, but a packed list is refused. Other lists of numbers are read in either form.</summary>
    OnlyRepeated = Repeated | 32,
    /// <summary>Like <see cref="Repeated"/>, but empty texts are left out.</summary>
    RepeatedUnlessEmpty = Repeated | 64,
}
