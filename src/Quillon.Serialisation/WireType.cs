namespace Quillon.Serialisation;

/// <summary>What follows a field's tag; the tag's lowest three bits.</summary>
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
