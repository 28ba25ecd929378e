/*
 * Runs a game session against a recording attribution SDK and checks what the game makes of its
 * callbacks: the stored campaign profile, the link signals, the rewards to be collected and the
 * events sent back. The fake reaches the game through the static GameStart.Services, which is
 * replaced by a fresh instance on disposal. Tests play the SDK's part by calling the listener that
 * the game passed to Initialise, then read session services or the list of sent events. A second
 * class runs without this fake.
 */
using Kestrine.Game.Alone;
using Kestrine.Game.Attribution;
using Kestrine.Rules.Giving;
using Kestrine.Rules.Player;
using Kestrine.Screens.DeepLinks;
using Kestrine.Screens.Shell;

namespace Kestrine.Screens.Tests;

/// <summary>Which advertisement brought a player, and which milestones the game reports about them.</summary>
public sealed class AttributionTests : SessionTest, IDisposable
{
    /// <summary>Reports where the install came from as soon as it is initialised, and only once, since the origin never changes.</summary>
    internal sealed class Sdk : IAttributionSdk
    {
        public readonly List<string> Told = [];
        public IAttributionListener Listener { get; private set; } = null!;

        public string InstallId => "install";
        public void Initialise(string developmentKey, string appStoreId, IAttributionListener listener)
        {
            // Has to be read before the assignment below. A later call only swaps the listener and
            // does not repeat the conversion data.
            var isFirst = Listener == null;
            Listener = listener;
            if (isFirst) listener.OnConversionDataSuccess("""{"campaign":"spring","af_ad":"guitar","clicks":3}""");
        }

        /// <summary>
        /// An event without values is recorded as its bare name, which is the form that the
        /// milestones test compares.
        /// </summary>
        public void SendEvent(string name, IReadOnlyDictionary<string, string> values) =>
            Told.Add(name + string.Concat(values.Select(static value => $" {value.Key}={value.Value}")));

        public void SetCustomLinkDomains(string[] domains) { }
        public void SetIsDebug(bool isDebug) { }
        public void SetHost(string prefix, string name) { }
        public void SetCustomerUserId(string clide) { }
        public void Start() { }
        public void SubscribeForDeepLinks() { }
        public void UpdateUninstallToken(string token) { }
    }

    sealed class Services : LocalServices
    {
        public readonly Sdk Sdk = new();

        public override void BindApp(DiVantorContainer app)
        {
            base.BindApp(app);
            // Binds the very instance that the test holds, so that Library.Listener is the game's
            // own listener.
            app.Bind<IAttributionSdk>().FromInstance(Sdk);
        }
    }

    /// <summary>Set before the base constructor starts the game.</summary>
    readonly Services services = Offer();

    /// <summary>
    /// A derived class's field initialisers run before the base constructor, so the static is
    /// assigned here. A constructor body would be too late.
    /// </summary>
    static Services Offer()
    {
        Services offered = new();
        GameStart.Services = offered;
        return offered;
    }

    /// <summary>
    /// Hides the base method, but since the class names IDisposable again, a call through the
    /// interface also arrives here.
    /// </summary>
    public new void Dispose()
    {
        GameStart.Services = new();
        base.Dispose();
    }

    Sdk Library => services.Sdk;

    (string, string, string) Known
    {
        get
        {
            var known = Session<UserAttributionProfile>();
            return (known.Campaign, known.Creative, known.AdSet);
        }
    }

    [Fact]
    public void A_link_opened_later_does_not_change_the_campaign_that_led_to_the_installation()
    {
        Assert.Equal(("spring", "guitar", ""), Known);
        // The number 7 is kept as the text "7", and the creative survives although this answer
        // does not mention it.
        Library.Listener.OnConversionDataSuccess("""{"campaign":"spring","af_adset":7}""");
        Assert.Equal(("spring", "guitar", "7"), Known);

        List<string> links = [];
        Session<Signal<AppAttributionEvent>>().Add(told => links.Add(told.Data));
        Library.Listener.OnAppOpenAttribution("""{"campaign":"link"}""");
        // A nested click_event object is passed on instead of the whole data, hence "b" and not
        // "a". Without one, as for "c", the whole data is passed on. A click_event that is text,
        // an error status and broken JSON all signal nothing.
        Library.Listener.OnDeepLinking(DeepLinkStatus.Found, """{"campaign":"a","click_event":{"campaign":"b"}}""");
        Library.Listener.OnDeepLinking(DeepLinkStatus.Found, """{"campaign":"c"}""");
        Library.Listener.OnDeepLinking(DeepLinkStatus.Found, """{"click_event":"text"}""");
        Library.Listener.OnDeepLinking(DeepLinkStatus.Error, """{"campaign":"d"}""");
        Library.Listener.OnDeepLinking(DeepLinkStatus.Found, "[1");
        Assert.Equal(["""{"campaign":"link"}""", """{"campaign":"b"}""", """{"campaign":"c"}"""], links);
        Library.Listener.OnConversionDataSuccess("");
        Library.Listener.OnConversionDataSuccess("""{"campaign":"x","campaign":"y"}""");
        Assert.Equal(("spring", "guitar", "7"), Known);
        Assert.Empty(Session<AppAttributionManager>().AppAttributionDataEntries);
    }

    [Fact]
    public void An_install_link_gives_its_reward_only_at_the_first_start()
    {
        int Promised()
        {
            // Gives the game three frames to turn a callback into a reward before counting. A
            // missing list counts as 0.
            for (var i = 0; i < 3; i++) Engine.Frame();
            return Session<DeeplinkRewardSystem>().GetAllRewardsToBeCollected()?.Count ?? 0;
        }
        Library.Listener.OnConversionDataSuccess("""{"reward":"encore","is_first_launch":false}""");
        Library.Listener.OnAppOpenAttribution("""{"reward":7}""");
        Assert.Equal(0, Promised());
        Library.Listener.OnConversionDataSuccess("""{"reward":"encore","is_first_launch":true,"campaign":12}""");
        Assert.Equal(1, Promised());
        Assert.Equal("12", Session<DeeplinkRewardSystem>().GetAllRewardsToBeCollected()![0].campaignIdForAnalytics);
        Assert.Empty(Session<DeepLinkManager>().DeepLinkDataEntries);
    }

    [Fact]
    public void Milestones_are_reported_once_and_repeatable_events_each_time()
    {
        var milestones = Session<ExternalAppEventDispatcher>();
        // Completing 18 to 22 songs passes the milestone at 20 once, and seven videos pass the one
        // at 5 once. The empty name and the friends event with 0 must add nothing.
        for (var songs = 18; songs < 23; songs++) milestones.SongCompleted(songs);
        for (var i = 0; i < 7; i++) Session<Signal<VideoAdShownEvent>>().Dispatch(default);
        milestones.DispatchEvent("", false);
        milestones.DispatchEvent("often", false);
        milestones.DispatchEvent("often", false);
        Session<Signal<FacebookFriendsLoaded>>().Dispatch(new(0));
        Assert.Equal(["achievement_unlocked", "ad_shown_video_5", "often", "often"], Library.Told);
    }
}

public sealed class NoAttributionSdkTests : SessionTest
{
    [Fact]
    public void Without_an_SDK_a_one_time_event_is_not_counted_as_sent()
    {
        // Twenty songs reach the milestone, yet the count stays 0, so an attempt without an SDK
        // does not use up the event.
        Session<ExternalAppEventDispatcher>().SongCompleted(20);
        Assert.Equal(0, ExternalAppEventDispatcher.GetEventFireCount("achievement_unlocked"));
    }
}
