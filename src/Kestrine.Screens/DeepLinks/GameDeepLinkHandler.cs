using System.Collections;
using System.Text.Json;
using Kestrine.Game.Attribution;
using Kestrine.Game.UI.Loading;
using Kestrine.Online.SignIn;

namespace Kestrine.Screens.DeepLinks;

/// <summary>
/// Passes each link to its handler. Rewards are claimed at any time; the account service's window opens only over the menus, and only for
/// the newest link to it.
/// </summary>
public sealed class GameDeepLinkHandler(
    DeepLinkManager deepLinkManager, Signal<DeepLinkReceivedEvent> deepLinkReceived, AppStateMonitor appStateMonitor,
    LoadingScreenController loadingScreenController, ICoroutineRunner coroutineRunner, FeatureFlags featureFlags,
    DeeplinkRewardSystem deeplinkRewardSystem, DeeplinkClaims claims, [Inject(Optional = true)] QuillSocialHYID? hyid) : IDiDestroyedHandler
{
    const string Channel = "DeepLinks", ActionKey = "harrowby_id_action";

    List<AppAttributionData> Entries => deepLinkManager.DeepLinkDataEntries;

    [Inject]
    void OnInject() => deepLinkReceived.Add(OnDeepLinkReceived);

    public void OnDiDestroyed() => deepLinkReceived.Remove(OnDeepLinkReceived);

    void OnDeepLinkReceived(DeepLinkReceivedEvent received)
    {
        Logger.InfoCh(Channel, "OnDeepLinkReceived:", "AppState:", appStateMonitor.appState, received.AppAttributionData);
        coroutineRunner.StartCoroutine(ProcessWhenMenusAreSeen());
        ProcessGlobalDeepLinks();
    }

    IEnumerator ProcessWhenMenusAreSeen()
    {
        while (loadingScreenController.Showing) yield return null;
        // If the player isn't in the menus, the link waits until they come back there.
        if (appStateMonitor.appState == AppStateType.Frontend) ProcessFrontendDeepLinks();
    }

    /// <summary>
    /// Handles the links that have arrived: claims rewards, and opens the account service's window. To be called each time the menus open.
    /// </summary>
    public void ProcessDeepLinks()
    {
        ProcessFrontendDeepLinks();
        ProcessGlobalDeepLinks();
    }

    void ProcessFrontendDeepLinks()
    {
        RemoveInvalidDeepLinkEntries();
        var links = Take(IsHYIDDeepLinkData);
        foreach (var link in links) ProcessFrontendDeepLinkEntry(link, isMostRecent: link == links[^1]);
    }

    void ProcessFrontendDeepLinkEntry(AppAttributionData link, bool isMostRecent)
    {
        Logger.InfoCh(Channel, "ProcessFrontendDeepLinkEntry:", "AppState:", appStateMonitor.appState, link);
        Logger.InfoCh(Channel, "ProcessDeepLink: It's a HYID link, using constructed url:", ConstructHYIDLink(link, "..."));
        Logger.InfoCh(Channel, isMostRecent
            ? "ProcessDeepLink: This is The most recent HYID deeplink so passing to HYID"
            : "ProcessDeepLink: Not the most recent HYID deeplink so ignoring");
        if (isMostRecent) hyid!.HandleDeepLink(ConstructHYIDLink(link));
    }

    void ProcessGlobalDeepLinks()
    {
        RemoveInvalidDeepLinkEntries();
        foreach (var link in Take(IsRewardDeepLinkData))
        {
            Logger.InfoCh(Channel, "ProcessGlobalDeepLinkEntry:", "AppState:", appStateMonitor.appState, link);
            claims.ClaimLink(GetValues(link), link.Source);
        }
    }

    List<AppAttributionData> Take(Predicate<AppAttributionData> isWanted)
    {
        var taken = Entries.FindAll(isWanted);
        Entries.RemoveAll(taken.Contains);
        return taken;
    }

    void RemoveInvalidDeepLinkEntries()
    {
        foreach (var unwanted in Take(entry => !IsHYIDDeepLinkData(entry) && !IsRewardDeepLinkData(entry)))
            Logger.InfoCh(Channel, "ProcessDeepLinks: Removing unwanted deeplink:", unwanted);
    }

    /// <summary>
    /// Whether the link opens the account service's window. False for links that led the player to install the game, since the player
    /// didn't follow these to sign in.
    /// </summary>
    bool IsHYIDDeepLinkData(AppAttributionData entry)
    {
        if (entry.DataDictionary == null) return false;
        if (entry.Source == AppAttribututionEventSource.AttributionData) return hyid?.WillHandleDeepLink(ConstructHYIDLink(entry)) == true;
        Logger.LogCh(Channel, "Not processing HYID deeplink because it's from ConversionData (deferred install).");
        return false;
    }

    bool IsRewardDeepLinkData(AppAttributionData entry) =>
        featureFlags.DeeplinkRewardsEnabled && entry.DataDictionary != null && deeplinkRewardSystem.WillHandleDeepLink(GetValues(entry));

    /// <summary>Returns the link in the account service's format. Null if the link has no action or no secret.</summary>
    /// <param name="inPlaceOfSecret">The text that hides the secret in logs. Null to include the secret itself.</param>
    static string? ConstructHYIDLink(AppAttributionData entry, string? inPlaceOfSecret = null)
    {
        var values = GetValues(entry);
        return values.GetValueOrDefault(ActionKey) is string { Length: > 0 } action
            && values.GetValueOrDefault(LinkSecrets.Name) is string { Length: > 0 } secret
            ? $"/HarrowbyID?{ActionKey}={action}&{LinkSecrets.Name}={inPlaceOfSecret ?? secret}" : null;
    }

    /// <summary>Returns the link's values by name. Strings and booleans are converted, all others stay JSON.</summary>
    static Dictionary<string, object?> GetValues(AppAttributionData entry) => entry.DataDictionary?.ToDictionary(
        static value => value.Key, static value => value.Value?.GetValueKind() switch
        {
            JsonValueKind.String => value.Value.GetValue<string>(),
            JsonValueKind.True => true,
            JsonValueKind.False => (object)false,
            _ => value.Value,
        }) ?? [];
}
