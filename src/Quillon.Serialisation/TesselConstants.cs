namespace Quillon.Serialisation;

public static class TesselConstants
{
    /// <summary>Origin of every time that is stored in milliseconds.</summary>
    public static readonly DateTime Epoch = DateTime.UnixEpoch;

    public const int ReservedFieldNumberPolymorphicId = 1;
    public const int ReservedFieldNumberPolymorphicContent = 2;
    public const int ReservedBaseClassTagUnknown = 0;
    public const int ReservedBaseClassTagDefault = 1;
}
