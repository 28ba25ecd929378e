namespace Quillon.Base.Text;

/// <summary>Reads enumerations from texts that people have written.</summary>
public static class EnumUtils
{
    /// <summary>In any case; also by number, or several names with commas between. Anything else fails.</summary>
    public static T ParseEnum<T>(string? value) where T : struct, Enum => Enum.Parse<T>(value ?? "", ignoreCase: true);

    /// <summary>Only a member's exact name counts.</summary>
    public static T ParseEnum<T>(string? value, T defaultValue) where T : struct, Enum =>
        value != null && Enum.IsDefined(typeof(T), value) ? Enum.Parse<T>(value) : defaultValue;
}
