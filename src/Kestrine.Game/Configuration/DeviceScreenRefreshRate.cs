/*
 * Sets the engine's target frame rate and, on request, first asks a platform object to switch the
 * screen. The rate that this object reports then replaces the requested one. If the class isn't
 * found or the call throws, the requested rate is used.
 */
using Kestrine.Online.Bridge;

namespace Kestrine.Game.Configuration;

/// <summary>Sets the frame rate. A phone's screen may switch to a matching refresh rate, which then becomes the frame rate.</summary>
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
            // An answer of 1 or less doesn't count as a rate: 59.94 gives 60, but 0 keeps
            // targetRate.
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
