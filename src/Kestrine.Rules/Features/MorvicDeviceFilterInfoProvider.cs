/*
 * Turns the player's platform number and session into the facts that device filters compare.
 * Without a session, environment and country are null, and a filter that lists environments or
 * countries then doesn't match.
 */
namespace Kestrine.Rules.Features;

/// <summary>Provides facts about the device from the player's session.</summary>
public sealed class MorvicDeviceFilterInfoProvider(IMorvicPlayerData playerData, MyProfileTO profileTO) : IDeviceFilterInfoProvider
{
    public Platform DevicePlatform => GetPlatformEnumFromInt(playerData.Platform);
    public string? EnvironmentName => profileTO.session?.environment;
    public string? CountryCode => profileTO.session?.country;

    public static Platform GetPlatformEnumFromInt(int code) => code switch
    {
        8 => Platform.IOS,
        11 => Platform.ANDROID,
        17 => Platform.WEB,
        2 => Platform.WINDOWS_PHONE,
        _ => Platform.NA,
    };

    /// <summary>
    /// Reverses GetPlatformEnumFromInt for the four platforms it knows. Others give 0, which that
    /// method reads as NA.
    /// </summary>
    public static int GetPlatformIntFromEnum(Platform platform) => platform switch
    {
        Platform.IOS => 8,
        Platform.ANDROID => 11,
        Platform.WEB => 17,
        Platform.WINDOWS_PHONE => 2,
        _ => 0,
    };
}
