/*
 * Runs the game against a double of the account service and checks which player a session ends up
 * with after binding, signing in or out, and refused tokens. Actions in the account window go
 * through InWindow, and their results arrive later, so tests wait for a state before they assert.
 * Where an action starts a new session, AwaitHYID has to replace the stored session before the
 * player is read again. Other tests cover links that open the window and the badge on its button.
 */
using Kestrine.Game.Attribution;
using Kestrine.Game.Social;
using Kestrine.Game.UI.Loading;
using Kestrine.Online.Accounts;
using Kestrine.Online.SignIn;
using Kestrine.Screens.Accounts;
using Kestrine.Screens.DeepLinks;
using Kestrine.Screens.Elements;
using Kestrine.Tests;

namespace Kestrine.Screens.Tests;

/// <summary>Signing in with the account service, in the whole game and with a server that supports it.</summary>
public sealed class SignInTests : PeerTest
{
    /// <summary>
    /// A field initialiser runs before the base constructor, so the double already exists when the
    /// base class starts its work.
    /// </summary>
    readonly AccountServiceDouble service = new();

    /// <summary>The game learns only from the server's configuration that there is an account service.</summary>
    public SignInTests() : base(peerOptions: "--account-service") => Assert.NotNull(HYID);

    public override void Dispose()
    {
        // The base class is torn down first, while the service that its game uses still exists.
        base.Dispose();
        service.Dispose();
    }

    /// <summary>
    /// Resolved anew on each read, because a restart replaces Session and a stored object would
    /// belong to the old one.
    /// </summary>
    string Me => Session.Resolve<SocialPlayers>()!.User.Clide;
    QuillSocialHYID HYID => Session.Resolve<QuillSocialHYID>()!;

    /// <summary>Waits for a new session with the account service, but not for its menus.</summary>
    void AwaitHYID()
    {
        var before = Session;
        // The container must differ from the old one, or the wait would end at once in the session
        // that is about to go.
        Until(() => SessionContext.Current is { } current && current
            && current.Container != before && current.Container.Resolve<QuillSocialHYID>() is not null);
        Session = SessionContext.Current!.Container;
    }

    /// <summary>Opens the account service's window, and lets the player do something there.</summary>
    void InWindow(Action act)
    {
        // The window doesn't count as open until the service reports it, so the action waits for
        // that. Callers still have to wait for the outcome after the window is closed.
        HYID.OpenWindow("");
        Until(() => service.IsOpen);
        act();
        service.Close();
    }

    /// <summary>
    /// The pattern binds more tightly than the comparison, so this asks whether the presence of a
    /// local user equals the wanted state.
    /// </summary>
    void Await(bool isSignedIn) => Until(() => !HYID.IsWindowOpen && HYID.LocalUser is not null == isSignedIn);

    [Fact]
    public void Signing_in_again_restores_the_player_bound_to_the_account()
    {
        var ada = Me;
        InWindow(() => service.Bind("Ada"));
        Await(isSignedIn: true);
        Assert.Equal(ada, Me);

        // The next player on this device is somebody else, until they sign in as Ada.
        InWindow(service.SignOut);
        // The new session doesn't begin until the login screen is answered, so declining has to
        // come before AwaitHYID.
        PlayWithout();
        AwaitHYID();
        Assert.NotEqual(ada, Me);
        InWindow(() => service.SignIn("Ada"));
        AwaitHYID();
        Assert.Equal(ada, Me);
    }

    /// <summary>The player is asked to sign in before the session begins, and declines.</summary>
    static void PlayWithout()
    {
        UIButton? button = null;
        // OnTapped is called directly below, so the search itself makes sure that the button is
        // active and can be used.
        Until(() => (button = SceneObject.FindAll<PlayerLoginUI>().Where(static screen => screen.CanClose())
            .SelectMany(static screen => screen.GetAllInChildren<UIButton>())
            .FirstOrDefault(static one => one.Object.Name == "Without"
                && one is { IsActiveAndEnabled: true, FullyInteractable: true })) != null);
        button!.OnTapped();
    }

    [Fact]
    public void The_account_window_opens_for_the_newest_link_as_soon_as_the_menus_are_open()
    {
        // Link 3 is dispatched last but has the other source. The window is expected to open with
        // p=2, the newer of the two AttributionData links.
        foreach (var (source, secret) in ((AppAttribututionEventSource, int)[])[
            (AppAttribututionEventSource.AttributionData, 1), (AppAttribututionEventSource.AttributionData, 2),
            (AppAttribututionEventSource.ConversionData, 3)])
            Dispatch(new AppAttributionEvent(source, $$"""{"harrowby_id_action":"add","p":"{{secret}}"}"""));
        Assert.False(service.IsOpen);
        Session.Resolve<GameDeepLinkHandler>()!.ProcessDeepLinks();
        Until(() => service.IsOpen);
        Assert.Equal("harrowby_id_action=add&p=2", service.LastCall("openWindow")![1]);
        // The links that weren't used must be gone too, or they could open the window again later.
        Assert.Empty(Session.Resolve<DeepLinkManager>()!.DeepLinkDataEntries);
    }

    [Fact]
    public void An_account_link_that_arrives_during_a_loading_screen_opens_the_account_window_afterwards()
    {
        Session.Resolve<AppStateMonitor>()!.StartingFrontend();
        var cover = Session.Resolve<LoadingScreenController>()!;
        cover.Show(LoadingScreenType.Default);
        Dispatch(new AppAttributionEvent(AppAttribututionEventSource.AttributionData, """{"harrowby_id_action":"add","p":"1"}"""));
        // The link has to stay waiting while the cover is fully shown, not just while it fades in.
        Until(() => !cover.Transitioning);
        Assert.False(service.IsOpen);
        cover.Hide();
        Until(() => !cover.Showing);
        // One frame after the cover is gone the link must already be taken, while the window
        // itself may need longer to open.
        Engine.Frame();
        Assert.Empty(Session.Resolve<DeepLinkManager>()!.DeepLinkDataEntries);
        Until(() => service.IsOpen);
    }

    [Fact]
    public void The_account_button_shows_a_badge_that_arrived_before_the_button_was_created()
    {
        service.SetBadge(2);
        // The badge must have reached the game before the button exists, so the button can only
        // show it by reading the current value when it is created.
        Until(() => HYID.NotificationBadge == 2);
        var row = Session.Resolve<VantorFactory>()!.InstantiateFromPrefab<HYIDButton>(
            Assets.Load<Template>("screens/accounts/options_row")!.Original, Session.Resolve<GameCanvas>()!.DialogLayer.Object)!;
        Assert.True(row.Object.GetInChildren<Rooster>(true)!.RoosteringAlert);
    }

    [Fact]
    public void The_player_keeps_the_previous_account_if_the_server_refuses_a_new_one()
    {
        var me = Me;
        InWindow(() => service.Bind("Ada"));
        Await(isSignedIn: true);
        InWindow(() => service.Bind(AccountServiceDouble.Impostor));
        // Both conditions are needed: the refusal must have been reported, and the window closed,
        // before the account is compared.
        Until(() => service.LastCall("accountBindingFailed") != null && !HYID.IsWindowOpen);
        Assert.Equal("Ada", service.Current);
        Assert.Equal(me, Me);
    }

    [Fact]
    public void Players_keep_their_account_after_the_server_has_refused_an_invalid_token()
    {
        var me = Me;
        InWindow(() => service.Bind("Ada"));
        Await(isSignedIn: true);
        // The flag is static and would spoil later sign-ins, so it is reset in the finally block,
        // before the player goes on without the account.
        HYIDAuthProvider.CorruptToken = true;
        try
        {
            Dispatch(new RestartForHYIDChange_Event());
            Until(() => service.LastCall("loginFailed") != null);
        }
        finally { HYIDAuthProvider.CorruptToken = false; }
        // The refused token must not wipe what the device itself keeps, since playing without the
        // account has to lead back to the same player.
        Assert.NotEmpty(VeskorProvider.Veskor);
        PlayWithout();
        AwaitHYID();
        Assert.Equal(me, Me);
    }
}

/// <summary>A new device, on which a player is signed in to the account service before the game first starts.</summary>
public sealed class SignedInBeforeTests : PeerTest
{
    readonly AccountServiceDouble service = new();

    public SignedInBeforeTests() : base(peerOptions: "--account-service") { }

    /// <summary>
    /// Puts the account in place before the game starts, so the first session already finds a
    /// signed-in user.
    /// </summary>
    protected override void Prepare() => service.Remember("Ada");

    public override void Dispose()
    {
        base.Dispose();
        service.Dispose();
    }

    [Fact]
    public void A_new_player_keeps_their_account_even_if_the_credential_of_the_device_is_lost()
    {
        var ada = Session.Resolve<SocialPlayers>()!.User.Clide;
        // With the device's credential gone, only the account can lead the restarted game back to
        // the same player.
        VeskorProvider.Forget();
        Dispatch(new RestartForHYIDChange_Event());
        // Session still holds the old container here, so the new player is read from the current
        // context instead.
        Until(() => SessionContext.Current is { } current && current && current.Container != Session);
        Assert.Equal(ada, SessionContext.Current!.Container.Resolve<SocialPlayers>()!.User.Clide);
    }
}
