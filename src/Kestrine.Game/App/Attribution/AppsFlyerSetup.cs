/*
 * Configures and starts the attribution library when a session's dependencies are injected.
 * InitSdk passes the link domains, debug mode and keys; Start then adds the host and the player's
 * id, starts the library and subscribes for deep links.
 */
using Kestrine.Game.Developer;

namespace Kestrine.Game.App.Attribution;

/// <summary>Starts the attribution library for a session's player, where there is one.</summary>
public sealed class AppsFlyerSetup
{
    const string Channel = "AppsFlyer";

    [Inject]
    void Start(
        [Inject(Optional = true)] IAttributionSdk? sdk, AppsFlyerEventListener eventListener, UserBasicInfo basicInfo, GameConfig gameConfig)
    {
        if (sdk == null) return;
        InitSdk(sdk, eventListener);
        var settings = gameConfig.Config;
        if (settings.appsFlyerHostName.Length > 0) sdk.SetHost(settings.appsFlyerHostPrefix, settings.appsFlyerHostName);
        // Set before the start, so the library knows the player from its first moment.
        sdk.SetCustomerUserId(basicInfo.Clide);
        sdk.Start();
        sdk.SubscribeForDeepLinks();
    }

    /// <summary>From then on it knows its own id of this install.</summary>
    public static void InitSdk(IAttributionSdk sdk, AppsFlyerEventListener eventListener)
    {
        // Checked first because splitting an empty string gives one empty domain, not none. "a,b"
        // gives two domains.
        if (AppConfig.AttributionLinkDomains.Length > 0)
        {
            Logger.LogCh(Channel, "Setting custom link domains");
            sdk.SetCustomLinkDomains(AppConfig.AttributionLinkDomains.Split(','));
        }
        Logger.LogCh(Channel, "Initialising");
        sdk.SetIsDebug(DeveloperRun.IsOn);
        sdk.Initialise(AppConfig.AttributionDevelopmentKey, AppConfig.AttributionAppStoreId, eventListener);
    }
}
