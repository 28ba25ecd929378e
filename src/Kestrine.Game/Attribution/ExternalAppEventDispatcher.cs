/*
 * Turns game events into named milestones and sends them to the attribution library, the analytics
 * service or both. Signals, direct calls and configured actions all end in the longer SendEvent,
 * which checks the event's limit, tries the chosen services and counts a success. The counts are
 * stored in Prefs under the event's name, so limits hold across sessions, and renaming an event
 * restarts its count.
 */
using System.Collections;
using System.Globalization;
using Kestrine.Game.Tutorials;

namespace Kestrine.Game.Attribution;

/// <summary>
/// Each value is a separate bit, so destinations can be combined: 2 | 4 gives 6, in which HasFlag
/// finds both. A new one needs the next free bit, 8.
/// </summary>
[Flags]
public enum AppEventDestination { None = 0, AppsFlyer = 2, GA4F = 4 }

/// <summary>Reports players' milestones to outside services. Decides which ones are reported, to which services, and how often.</summary>
public sealed class ExternalAppEventDispatcher : IDiDestroyedHandler
{
    const AppEventDestination FullDispatch = AppEventDestination.AppsFlyer | AppEventDestination.GA4F;
    /// <summary>
    /// AdShown is only a key for counting; no event of that name is sent.
    /// </summary>
    const string FireCountKey = "AppsFlyer-EventFired-", AdShown = "ad_shown_video";
    const int WithoutLimit = -1, SongsForAchievement = 20, AdsForMilestone = 5;

    static readonly Dictionary<string, string> NoValues = [];

    [Inject] readonly AppsFlyerEvents appsFlyerEvents = null!;
    [Inject] readonly FirebaseAnalyticsController firebaseAnalytics = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly Signal<VideoAdShownEvent> videoAdShown = null!;
    [Inject] readonly Signal<FacebookLoginChangedEvent> facebookLoginChanged = null!;
    [Inject] readonly Signal<FacebookFriendsLoaded> facebookFriendsLoaded = null!;

    [Inject]
    void Listen()
    {
        videoAdShown.Add(OnVideoAdShown);
        facebookLoginChanged.Add(OnFacebookLoginChanged);
        facebookFriendsLoaded.Add(OnFacebookFriendsLoaded);
    }

    public void OnDiDestroyed()
    {
        videoAdShown.Remove(OnVideoAdShown);
        facebookLoginChanged.Remove(OnFacebookLoginChanged);
        facebookFriendsLoaded.Remove(OnFacebookFriendsLoaded);
    }

    /// <summary>
    /// The limit of 1 makes this a report once per device, however many sessions start.
    /// </summary>
    public void SessionStart()
    {
        if (featureFlags.FacebookEnabled) SendEvent("fb_login_enabled", 1);
    }

    /// <summary>Sends an event that is defined in the configuration.</summary>
    public void DispatchEvent(string eventName, bool eventCanOnlyFireOnce)
    {
        // An empty name in the configuration means that nothing is sent.
        if (eventName.Length > 0) SendEvent(eventName, eventCanOnlyFireOnce ? 1 : WithoutLimit);
    }

    /// <summary>Reports a purchase, after it was claimed.</summary>
    public void PurchaseComplete(ISkuDetails? sku, string purchaseId)
    {
        // With this flag, the server reports purchases.
        if (sku == null || featureFlags.SendServerSidePaymentAttributionEvents) return;
        // The invariant culture keeps a point as the decimal separator, as in 4.99, whatever the
        // device's language.
        Dictionary<string, string> values = new()
        {
            ["purchase_id"] = purchaseId, ["af_quantity"] = "1", ["af_currency"] = sku.PriceCurrencyCode,
            ["af_revenue"] = sku.PriceAmount.ToString(CultureInfo.InvariantCulture),
        };
        // Every purchase goes to the attribution library alone. The first one is also sent under
        // its own name to both services, with the same values.
        SendEvent("af_purchase", values, WithoutLimit, AppEventDestination.AppsFlyer);
        SendEvent("purchase_first", values, 1, FullDispatch);
    }

    /// <summary>
    /// Anything from 20 songs up qualifies, not just exactly 20, so a player who is already past it
    /// is still reported, once.
    /// </summary>
    public void SongCompleted(int uniqueSongsPlayedCount)
    {
        if (uniqueSongsPlayedCount >= SongsForAchievement) SendEvent("achievement_unlocked", 1);
    }

    void OnVideoAdShown(VideoAdShownEvent _)
    {
        // Counts the ad itself, whether or not a service is ready. A stored 4 becomes 5 and sends
        // the milestone; the next ad makes it 6 and doesn't. Since the count only rises, the
        // equality needs no further limit.
        MarkEventFired(AdShown);
        if (GetEventFireCount(AdShown) == AdsForMilestone) SendEvent("ad_shown_video_5", WithoutLimit);
    }

    void OnFacebookLoginChanged(FacebookLoginChangedEvent changed)
    {
        if (changed.LoggedIn) SendEvent("fb_login", 1);
    }

    void OnFacebookFriendsLoaded(FacebookFriendsLoaded loaded)
    {
        if (loaded.FacebookFriendsCount > 0) SendEvent("fb_friends_playing", 1);
    }

    void SendEvent(string eventName, int maxNumEventSends) => SendEvent(eventName, NoValues, maxNumEventSends, FullDispatch);

    /// <summary>
    /// The limit applies to the name, not to each service: one successful delivery uses up a send
    /// for both.
    /// </summary>
    void SendEvent(string eventName, Dictionary<string, string> eventValues, int maxNumEventSends, AppEventDestination destination)
    {
        if (maxNumEventSends != WithoutLimit && GetEventFireCount(eventName) >= maxNumEventSends) return;
        var isTold = destination.HasFlag(AppEventDestination.AppsFlyer) && appsFlyerEvents.SendEvent(eventName, eventValues);
        // The |= still evaluates its right side when the first service has succeeded; || would
        // skip analytics then.
        isTold |= destination.HasFlag(AppEventDestination.GA4F) && firebaseAnalytics.SendEvent(eventName, eventValues);
        // An event that no service has received isn't counted, so that an event with a limit can still be sent later.
        if (!isTold) return;
        Logger.InfoCh("ExternalAppEvents", "Event:" + eventName);
        MarkEventFired(eventName);
    }

    /// <summary>Returns how often an event has been sent from this device.</summary>
    public static int GetEventFireCount(string eventName) => Prefs.GetInt(FireCountKey + eventName);

    /// <summary>
    /// Saved at once, so that a crash soon afterwards can't make a limited event fire again.
    /// </summary>
    static void MarkEventFired(string eventName)
    {
        Prefs.SetInt(FireCountKey + eventName, GetEventFireCount(eventName) + 1);
        Prefs.Save();
    }
}

/// <summary>
/// Lets configured actions send events through the dispatcher. The event is sent in the routine's
/// first step, and the action then ends one step later.
/// </summary>
public sealed class DispatchExternalEventActionRunner(ExternalAppEventDispatcher dispatcher) : BaseActionRunner<DispatchExternalEventAction>
{
    protected override IEnumerator RunAction(DispatchExternalEventAction action, ActionRequest request)
    {
        Logger.Info("Dispatching external event " + action.eventName);
        dispatcher.DispatchEvent(action.eventName, action.eventCanOnlyFireOnce);
        yield return null;
    }
}
