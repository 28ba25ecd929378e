namespace Kestrine.Game.Attribution;

/// <summary>Sends players' milestones, and the revenue of ads, to the push platform's analytics.</summary>
public sealed class FirebaseAnalyticsController(
    FirebaseController firebaseController, Signal<VideoAdPaidRevenueEvent> videoAdPaidRevenueEvent, IMorvicPlayerData playerData)
    : IDiDestroyedHandler
{
    /// <summary>The platform that receives events. Null if analytics are turned off, or the platform isn't ready.</summary>
    IPushPlatform? Receiver => firebaseController.AnalyticsFeatureEnabled ? firebaseController.ReadyPlatform : null;

    [Inject]
    void Listen() => videoAdPaidRevenueEvent.Add(OnVideoAdPaidRevenueEvent);

    public void Initialise()
    {
        if (firebaseController.AnalyticsFeatureEnabled) firebaseController.AddIsReadyCallback(FirebaseIsReadyCallback);
    }

    public void OnDiDestroyed()
    {
        videoAdPaidRevenueEvent.Remove(OnVideoAdPaidRevenueEvent);
        firebaseController.RemoveIsReadyCallback(FirebaseIsReadyCallback);
    }

    void FirebaseIsReadyCallback()
    {
        Receiver?.SetAnalyticsCollectionEnabled(true);
        Receiver?.SetUserId(playerData.Clide);
    }

    /// <summary>Sends an event. Returns false if analytics are turned off, or not ready.</summary>
    public bool SendEvent(string eventName, IReadOnlyDictionary<string, string> eventValues)
    {
        if (Receiver is not { } receiver) return false;
        receiver.LogEvent(eventName, [.. eventValues.Where(static value => value.Key.Length > 0)
            .Select(static value => (value.Key, (object)(value.Value ?? "")))]);
        Logger.InfoCh("Firebase", "Firebase Analytics Event:" + eventName);
        return true;
    }

    void OnVideoAdPaidRevenueEvent(VideoAdPaidRevenueEvent paid)
    {
        if (paid.ImpressionData is { } ad)
            Receiver?.LogEvent(
                "ad_impression", ("ad_platform", "Mediation"), ("ad_source", ad.NetworkName), ("ad_unit_name", ad.AdUnitIdentifier),
                ("ad_format", ad.AdFormat), ("value", ad.Revenue), ("currency", "USD"));
    }

    public string Status() => $"FirebaseAnalytics\n ShouldSendAnalytics:{Receiver != null}";
}
