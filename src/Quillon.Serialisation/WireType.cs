namespace Quillon.Serialisation;

/// <summary>The form of a field's value. It is stored in the lowest three bits of the tag before the value.</summary>
public enum WireType : sbyte
{
    /// <summary>No field header has been read yet.</summary>
    None = -1,
    Varint = 0,
    Fixed64 = 1,
    String = 2,
    StartGroup = 3,
    EndGroup = 4,
    Fixed32 = 5,
}
