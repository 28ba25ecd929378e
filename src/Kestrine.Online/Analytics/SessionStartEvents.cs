namespace Kestrine.Online.Analytics;

/// <summary>Fills in the event that is sent when a session starts.</summary>
public static class AnalyticsEventSessionStartExtensions
{
    public static void SetDevice(this AnalyticsEventSessionStartTO sessionStart, string locale, string country_code, string lang)
    {
        AnalyticsDeviceTO device = new();
        device.PopulateDefaults();
        device.locale = locale;
        device.country_code = country_code;
        device.lang = lang;
        sessionStart.device = device;
    }

    /// <param name="id">The provider's id of this installation.</param>
    public static void SetAttribution(this AnalyticsEventSessionStartTO sessionStart, string provider, string id) =>
        sessionStart.attribution = new()
        {
            provider = provider, id = id,
            // If the player's choice is unknown, tracking counts as limited.
            lat = AttributionProvider.GetAndroidAdvertiserId().IsLimitedAdTrackingEnabled != LimitedTrackingStatus.NotLimited,
        };

    public static void AddTesting(this AnalyticsEventSessionStartTO sessionStart, string configVersion) =>
        sessionStart.testing.AddRange(GetTestingGroups(configVersion));

    /// <summary>Returns the test groups that a configuration's version lists after the plus: "3.1+tutorial=B;shop=control".</summary>
    public static IEnumerable<AnalyticsTestGroupTO> GetTestingGroups(string? configVersion) =>
        configVersion?.Split('+', 2) is not [_, var groups] ? []
            : groups.Split(';', StringSplitOptions.RemoveEmptyEntries).Select(static group => group.Split('='))
                .Where(static pair => pair.Length == 2)
                .Select(static pair => new AnalyticsTestGroupTO { name = pair[0], variant = pair[1] });
}
