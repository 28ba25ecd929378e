namespace Quillon.Serialisation;

/// <summary>How a numbered field is written, where the usual form for its type doesn't hold.</summary>
[System.Flags]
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
    /// The nested record is created with its owner, and never null. In a database, it is created only when the database is registered:
    /// until then, it may be missing.
    /// </summary>
    Created = 16,
    /// <summary>Repeated, and a packed list is refused. Other lists of numbers are read in either form.</summary>
    OnlyRepeated = Repeated | 32,
    /// <summary>Repeated, without the texts in it that are empty.</summary>
    RepeatedUnlessEmpty = Repeated | 64,
}
