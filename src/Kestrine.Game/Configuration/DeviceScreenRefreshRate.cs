using Kestrine.Online.Bridge;

namespace Kestrine.Game.Configuration;

/// <summary>How often the picture is drawn. A phone may let its screen follow, which then says how often that is.</summary>
public static class DeviceScreenRefreshRate
{
    public const string ClassName = "vav.odozizedozez.utils.AndroidSetDisplayRefreshRate";
    const string Channel = "Scaling";

    public static void SetTargetRefreshRate(int targetRate, bool callNativeRefreshRate) =>
        Time.TargetFrameRate = callNativeRefreshRate && PlatformBridge.FindClass(ClassName) is { } screen
            ? LetFollow(screen, targetRate) : targetRate;

    static int LetFollow(IPlatformObject screen, int targetRate)
    {
        try
        {
            var told = screen.Call<float>("SetToPreferredRefreshRate", (float)targetRate);
            var rate = told > 1 ? (int)MathF.Round(told) : targetRate;
            Logger.InfoCh(Channel, $"AndroidSetDisplayRefreshRate.SetToPreferredRefreshRate: {rate}. (requested {targetRate})");
            return rate;
        }
        catch (Exception e)
        {
            Logger.WarnWithCode(Channel, ErrorCodes.AndroidRefreshRate, "Failed to set android display refresh rate.", e);
            return targetRate;
        }
    }
}
