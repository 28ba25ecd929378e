namespace Quillon.Base.Text;

/// <summary>Reads enumerations from texts that people have written.</summary>
public static class EnumUtils
{
    /// <summary>
    /// Parses a name in upper or lower case, a number, or several names with commas between them. Throws for anything else.
    /// </summary>
    public static T ParseEnum<T>(string? value) where T : struct, Enum => Enum.Parse<T>(value ?? "", ignoreCase: true);

    /// <summary>Parses a member's exact name. Returns the default for any other text.</summary>
    public static T ParseEnum<T>(string? value, T defaultValue) where T : struct, Enum =>
        value != null && Enum.IsDefined(typeof(T), value) ? Enum.Parse<T>(value) : defaultValue;
}
