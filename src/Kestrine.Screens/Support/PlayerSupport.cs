/*
 * Starts the help desk once on injection and again on each signal that the context is enabled, and
 * cleans it up when the context is disabled or this object is destroyed. ZendeskHelper loads and
 * opens the help desk, and hands unread answers to PlayerSupportRoosters, which counts them for
 * the badges. Setup runs as a coroutine, so IsEnabled stays false until the library has reported
 * that it is initialised.
 */
namespace Kestrine.Screens.Support;

/// <summary>Connects the menus with an external help desk, if there is one.</summary>
public sealed class PlayerSupport(
    ZendeskHelper zendeskHelper, PlayerSupportRoosters playerSupportRoosters, PlayerSupportAccountInfo playerSupportAccountInfo,
    FeatureFlags featureFlags, ICoroutineRunner coroutineRunner, MyProfileTO profileTO) : IDiDestroyedHandler
{
    /// <summary>
    /// Read once on construction, so a token that the profile receives later isn't noticed here. If
    /// it is blank, the library isn't loaded at all.
    /// </summary>
    readonly string zendeskUserToken = profileTO.zendeskUserToken;

    [Inject]
    void OnInit(
        [Inject(Optional = true)] Signal<ContextEnabledEvent>? contextEnabledEvent,
        [Inject(Optional = true)] Signal<ContextDisabledEvent>? contextDisabledEvent)
    {
        contextEnabledEvent?.Add(_ => SetUpHelper());
        contextDisabledEvent?.Add(_ => zendeskHelper.Clean());
        SetUpHelper();
    }

    bool IsWanted => featureFlags.PlayerSupportEnabled && !string.IsNullOrWhiteSpace(zendeskUserToken);

    void SetUpHelper()
    {
        if (IsWanted) coroutineRunner.StartCoroutine(zendeskHelper.SetUp(playerSupportRoosters.AddRoosters, zendeskUserToken));
    }

    public bool IsEnabled() => IsWanted && zendeskHelper.IsEnabled;

    /// <summary>Opens the help desk.</summary>
    /// <param name="onCloseCallback">Called when the player returns to the game.</param>
    public void OpenSupportPanel(Action? onCloseCallback)
    {
        // Clears only the badges behind the gear button. The gear's own count stays until
        // SetMainMenuSeen.
        playerSupportRoosters.SetSubMenuSeen();
        zendeskHelper.SetInvisibleCustomFields(playerSupportAccountInfo.GetPlayerInfo());
        zendeskHelper.OpenSupportPanel(onCloseCallback);
    }

    public void OpenHelpCenter()
    {
        zendeskHelper.SetInvisibleCustomFields(playerSupportAccountInfo.GetPlayerInfo());
        zendeskHelper.OpenHelpCenter();
    }

    public int GetMainMenuCount() => playerSupportRoosters.GetMainMenuCount();
    public void SetMainMenuSeen() => playerSupportRoosters.SetMainMenuSeen();
    public int GetSubMenuCount() => playerSupportRoosters.GetSubMenuCount();

    public void OnDiDestroyed() => zendeskHelper.Clean();
}
