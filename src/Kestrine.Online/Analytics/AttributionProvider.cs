using System.Reflection;
using Kestrine.Online.Bridge;

namespace Kestrine.Online.Analytics;

/// <summary>Provides the attribution data of this device, with its current advertising id.</summary>
/// <param name="appsFlyerId">The attribution library's own id of this install.</param>
public sealed class AttributionProvider(string appsFlyerId) : IAttributionProvider
{
    readonly AttributionTO attribution = new()
    {
        appsflyerId = appsFlyerId, bundleIdentifier = Assembly.GetEntryAssembly()?.GetName().Name ?? "",
        osVersion = AnalyticsDeviceExtensions.GetOsVersion(),
    };

    public Task<AttributionTO?> GetAttributionAsync(CancellationToken cancellationToken = default)
    {
        var info = GetAndroidAdvertiserId();
        attribution.advertisingId = info.AdvertisingID ?? "";
        attribution.lat = info.IsLimitedAdTrackingEnabled;
        return Task.FromResult<AttributionTO?>(attribution);
    }

    public static AndroidAdvertisingInfo GetAndroidAdvertiserId()
    {
        // Only Android devices have this advertising id.
        if (PlatformBridge.FindClass("com.google.android.gms.ads.identifier.AdvertisingIdClient") is not { } client) return default;

        string? id = null;
        try
        {
            var info = client.Call<IPlatformObject>("getAdvertisingIdInfo", PlatformBridge.CurrentActivity)
                ?? throw new InvalidOperationException("There is none");
            id = info.Call<string>("getId");
            var isLimited = info.Call<bool>("isLimitAdTrackingEnabled");
            return new(id, isLimited ? LimitedTrackingStatus.LimitedTracking : LimitedTrackingStatus.NotLimited);
        }
        catch (Exception e)
        {
            Logger.WarnCh("attribution", "Failed to get android advertising id info", e.Message, e);
            return new(id, LimitedTrackingStatus.NA);
        }
    }
}

public readonly record struct AndroidAdvertisingInfo(string? AdvertisingID, LimitedTrackingStatus IsLimitedAdTrackingEnabled);
