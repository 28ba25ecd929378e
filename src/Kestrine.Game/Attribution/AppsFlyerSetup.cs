/*
 * Configures and starts the attribution library for the signed-in player, then keeps it supplied
 * with the device's push token. Injection runs Start, which does the setup in a fixed order and
 * leaves a coroutine waiting for push notifications. Without a library nothing is started, and the
 * other methods have nothing to do.
 */
using System.Collections;
using Kestrine.Game.Reminders;
using Kestrine.Online.Reminders;

namespace Kestrine.Game.Attribution;

/// <summary>Starts the attribution library, if the game has one, for a session's player.</summary>
public sealed class AppsFlyerSetup(
    [Inject(Optional = true)] IAttributionSdk? sdk, LumoraNotificationsService notifications) : IDiDestroyedHandler
{
    const string Channel = "AppsFlyer";

    /// <summary>Null until push notifications are available.</summary>
    IPlatformNotifications? pushes;

    /// <summary>
    /// The library is initialised first, and the host and player id are set before sdk.Start, so
    /// that they already apply when it begins to report.
    /// </summary>
    [Inject]
    void Start(AppsFlyerEventListener eventListener, UserBasicInfo basicInfo, GameConfig gameConfig, ICoroutineRunner coroutineRunner)
    {
        if (sdk == null) return;
        InitSdk(sdk, eventListener);
        var settings = gameConfig.Config;
        if (settings.appsFlyerHostName.Length > 0) sdk.SetHost(settings.appsFlyerHostPrefix, settings.appsFlyerHostName);
        sdk.SetCustomerUserId(basicInfo.Clide);
        sdk.Start();
        sdk.SubscribeForDeepLinks();
        coroutineRunner.StartCoroutine(SetupNotifications());
    }

    /// <summary>
    /// Checks once per frame. The current token is sent by hand, because the event only tells of
    /// later changes.
    /// </summary>
    IEnumerator SetupNotifications()
    {
        while (notifications.PlatformNotifications == null) yield return null;
        pushes = notifications.PlatformNotifications;
        SendToken(pushes.DeviceToken);
        pushes.OnDeviceTokenChanged += SendToken;
    }

    /// <summary>
    /// The field is still null if there is no library or the wait hasn't ended; then there is no
    /// subscription to undo.
    /// </summary>
    public void OnDiDestroyed()
    {
        if (pushes != null) pushes.OnDeviceTokenChanged -= SendToken;
    }

    void SendToken(string? token)
    {
        // The sdk can't be null here: the coroutine that leads to this method only starts after
        // the null check in Start.
        if (!string.IsNullOrEmpty(token)) sdk!.UpdateUninstallToken(token);
    }

    /// <summary>Initialises the attribution library. After that, the library's id of this install is known.</summary>
    public static void InitSdk(IAttributionSdk sdk, AppsFlyerEventListener eventListener)
    {
        // An empty setting is skipped because Split would turn it into one empty domain. Entries
        // aren't trimmed, so the setting must have no spaces around its commas.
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
