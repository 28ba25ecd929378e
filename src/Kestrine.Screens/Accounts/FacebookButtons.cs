using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Social;
using Kestrine.Game.Widgets.Players;

namespace Kestrine.Screens.Accounts;

/// <summary>A button that connects the player's account with Facebook, or disconnects it.</summary>
public sealed class SyncFacebookButton : Component
{
    [Inject] readonly FacebookHandler facebook = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly AppTrackingPopups appTracking = null!;
    [Inject] readonly Signal<AttemptFacebookLoginEvent> facebookConnect = null!;
    [Inject] readonly Signal<DisconnectFacebookEvent> facebookDisconnect = null!;
    [Inject] readonly Signal<FacebookLoginChangedEvent> facebookChanged = null!;

    [Authored] UIButton syncFacebookButton = null!, disconnectFacebookButton = null!;
    [Authored] bool showDisconnectButton = true;
    [Authored] SceneObject[] enableWhenFacebookEnabled = [], disableWhenFacebookEnabled = [], enableWhenFacebookConnected = [],
        disableWhenFacebookConnected = [];

    [Inject]
    void Listen()
    {
        syncFacebookButton.AddListener(() => facebookConnect.Dispatch(new(OnSyncResult)));
        disconnectFacebookButton.AddListener(() => facebookDisconnect.Dispatch(new(null, SilentMode: false)));
        facebookChanged.Add(_ => UpdateState(), this);
        UpdateState();
    }

    /// <summary>
    /// Updates the Facebook buttons of a screen that is reused, since social features may have been unlocked in the meantime.
    /// </summary>
    public static void UpdateAllOn(UIScreen screen)
    {
        foreach (var button in screen.Object.GetAllInChildren<SyncFacebookButton>(true)) button.UpdateState();
    }

    public void UpdateState()
    {
        var isShown = featureFlags.FacebookEnabled && requirements.IsRequirementsMet(gameConfig.FtueConfig.socialUnlockedRequirement);
        var isConnected = facebook.IsLoggedIn;
        syncFacebookButton.Object.Active = isShown && !isConnected;
        disconnectFacebookButton.Object.Active = isShown && isConnected && showDisconnectButton;
        Show(enableWhenFacebookEnabled, isShown);
        Show(disableWhenFacebookEnabled, !isShown);
        if (!isShown) return;
        Show(enableWhenFacebookConnected, isConnected);
        Show(disableWhenFacebookConnected, !isConnected);
    }

    static void Show(SceneObject[] parts, bool isShown)
    {
        foreach (var part in parts) part.Active = isShown;
    }

    /// <summary>
    /// Continues after a successful login. Does nothing after a failed one, which the player has already been told about.
    /// </summary>
    void OnSyncResult(bool success)
    {
        if (!success) return;
        if (facebook.IsLimitedLogin) appTracking.Explain("facebook-post-signin", ContinueAfterFacebookSync);
        else ContinueAfterFacebookSync();
    }

    void ContinueAfterFacebookSync()
    {
        if (featureFlags.FacebookProfilePicturesEnabled) screenManager.RequestDialog<UseFacebookProfilePictureDialog>();
    }
}

/// <summary>
/// Explains why not all of the player's Facebook friends are found. Shown only if the device's tracking settings are the reason.
/// </summary>
public sealed class FacebookFriendsButton : Component
{
    [Inject] readonly FacebookHandler facebook = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly AppTrackingPopups appTracking = null!;
    [Inject] readonly Signal<FacebookLoginChangedEvent> facebookChanged = null!;

    [Authored] UIButton friendsButton = null!;
    [Authored] SceneObject[] thingsToEnableWhenFacebookEnabled = [], thingsToDisableWhenFacebookEnabled = [];

    [Inject]
    void Listen()
    {
        friendsButton.AddListener(() => appTracking.Explain("facebook-friends-button", null));
        facebookChanged.Add(_ => UpdateState(), this);
        UpdateState();
    }

    public void UpdateState()
    {
        var isShown = featureFlags.FacebookEnabled && facebook.IsLoggedIn && appTracking.IsLimited;
        friendsButton.Object.Active = isShown;
        foreach (var part in thingsToEnableWhenFacebookEnabled) part.Active = isShown;
        foreach (var part in thingsToDisableWhenFacebookEnabled) part.Active = !isShown;
    }
}

/// <summary>Offers to use the player's Facebook picture for their profile.</summary>
public sealed class UseFacebookProfilePictureDialog : UIDialog, IBackButtonHandler
{
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly SocialPlayers socialPlayers = null!;
    [Inject] readonly FacebookHandler facebookHandler = null!;
    [Inject] readonly ProfileImageProvider imgProvider = null!;

    [Authored] TamberText? numFriendsAddedLbl = null;
    [Authored] UIButton useFbImageBtn = null!, closeBtn = null!;
    [Authored] ProfileElement? profileElement = null;

    bool waiting;

    [Inject]
    void Listen()
    {
        useFbImageBtn.AddListener(OnUseFacebookProfile);
        closeBtn.AddListener(() => OnBackButton());
    }

    protected override IEnumerator TransitionIn()
    {
        if (numFriendsAddedLbl) numFriendsAddedLbl.SetLoc(TamberLang.GetTranslator("facebook-friends-added")
            .Bind("numFriends", socialPlayers.GetNumOfFriendsWithType(includeGameFriends: false, includeFbFriends: true)));
        if (profileElement)
        {
            // Shows the current picture until the one from Facebook is loaded, which may be at once.
            profileElement.Setup(socialPlayers.User);
            LoadPicture();
        }
        yield return base.TransitionIn();
    }

    /// <summary>
    /// Loads the Facebook picture that other players would see. If no address is configured for such pictures, uses the picture from the
    /// login.
    /// </summary>
    void LoadPicture()
    {
        if (facebookHandler.FacebookId is { } id && imgProvider.GetFbCustomImageUrl(id) != null)
            imgProvider.DownloadFacebookProfileImage(id, OnFacebookImageLoaded);
        else facebookHandler.Picture?.Bind(OnFacebookImageLoaded);
    }

    void OnFacebookImageLoaded(Texture picture)
    {
        if (profileElement) profileElement.SetCustomIcon(picture);
    }

    void OnUseFacebookProfile()
    {
        if (waiting) return;
        waiting = true;
        Logger.InfoCh("comms", "UseFacebookProfilePicture_MorvicRpcReq facebookHandler.AuthTokenType:", facebookHandler.AuthTokenType);
        morvicClient.Request(new UseFacebookProfilePicture_MorvicRpcReq(Config.Root)
        {
            authToken = facebookHandler.AuthToken ?? "", authTokenType = facebookHandler.AuthTokenType,
        }, _ =>
        {
            waiting = false;
            TryClose();
        });
    }

    /// <summary>Closes the dialog, unless it is waiting for the server.</summary>
    public bool OnBackButton()
    {
        if (!waiting) TryClose();
        return waiting;
    }
}
