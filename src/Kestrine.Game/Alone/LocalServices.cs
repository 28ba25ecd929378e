using System.Collections;
using Kestrine.Game.Ads;
using Kestrine.Game.Commands;
using Kestrine.Game.Social;

namespace Kestrine.Game.Alone;

/// <summary>
/// The services that the game uses without a server. To connect a server, derive from this class, override the members that need the
/// server, and use the new class in the program.
/// </summary>
public class LocalServices : IMorvicDiBindingsRegistra
{
    const string PlayerIdKey = "clide";

    /// <summary>Where the player's profile is stored.</summary>
    public virtual StorageMode StorageMode => StorageMode.Local;

    /// <summary>Binds services that live as long as the game, through all sessions.</summary>
    public virtual void BindApp(DiVantorContainer app) => app.Bind<IAdSdk>().From<NoAdSdk>();

    /// <summary>
    /// Runs before each session, until the session can begin or the player was told why not. Null if there is nothing to wait for.
    /// </summary>
    public virtual IEnumerator? Connect(DiContainer app) => null;

    /// <summary>
    /// Returns the id of the player whose profile the session uses. Called after <see cref="Connect"/>. Without a server, this machine
    /// creates the id.
    /// </summary>
    public virtual string GetPlayerId(DiContainer app)
    {
        var prefs = app.Resolve<IPrefsStorage>()!;
        var playerId = prefs.GetString(PlayerIdKey, "");
        if (playerId.Length > 0) return playerId;
        playerId = "mock-clide-" + Guid.NewGuid();
        prefs.SetString(PlayerIdKey, playerId);
        prefs.Save();
        return playerId;
    }

    /// <summary>Returns the service that sends a new session's commands. Not used if the profile is stored only on this machine.</summary>
    /// <param name="app">The app's container. The session's container doesn't exist yet.</param>
    public virtual IWriteAccessGameService ConnectSession(DiContainer app) => new NoWriteAccessGameService();

    /// <summary>The name of the environment in which the session's player is stored.</summary>
    public virtual string EndPointName => AppConfig.EndPointName;

    /// <summary>The server's data for this session. Null without a server.</summary>
    public virtual SyncResp? SyncResp => null;

    /// <summary>
    /// Whether the server has confirmed all commands about purchases. The player is only asked to pay after that: otherwise, a purchase
    /// would be lost if something happened to this device during the payment.
    /// </summary>
    public virtual bool AreAllPurchasesKnown => true;

    /// <summary>Binds the services that screens use. If several action runners are bound for an action, the last one is used.</summary>
    public virtual void BindSession(DiVantorContainer session)
    {
        BindQuestions(session);
        session.BindAds();
    }

    /// <summary>Binds the services that answer screens' read-only requests.</summary>
    protected virtual void BindQuestions(DiVantorContainer session)
    {
        session.Bind<IReadOnlyGameService>().From<LocalRivals>();
        session.Bind<IProfilePictures>().From<NoProfilePictures>();
    }

    /// <summary>Called when the player's profile is loaded, and screens can use it.</summary>
    public virtual void OnSessionBegun(DiContainer session) { }

    /// <summary>Called when the session is over, and no longer sends anything to the server.</summary>
    public virtual void EndSession() { }

    /// <summary>The latest messages to and from the server, for bug reports.</summary>
    public virtual string? CommsLog => null;

    /// <summary>Registers services that replace those of a server, and creates the seasons and events that run at this time.</summary>
    public virtual void Register(IMorvicDiBindings rules, MorvicContext context)
    {
        new StubExternalLogicInstaller(AppConfig.EndPointName).Register(rules, context);
        // The configurations of seasons and events have to be replaced before the rules use them.
        var now = context.Time.ExecutionTimestamp;
        var player = (MyProfileTO)context.BaseProfileTO;
        Config.TrySetIfExists(
            Config.LiveOpsSeasonConfigHandle, LiveOpsCalendar.CreateSeasons(Config.LiveOpsSeasonConfigHandle.BakedConfig, now, player));
        Config.TrySetIfExists(Config.LiveOpsEventConfigHandle,
            LiveOpsCalendar.CreateEvents(Config.LiveOpsEventConfigHandle.BakedConfig, Config.SongConfig.Beatmaps, now, player));
    }

    /// <summary>Registers the classes that test requirements about accounts and ads.</summary>
    public virtual void RegisterRequirements(Requirements requirements, DiInjector injector)
    {
        requirements.Register<RequireHyidLogin, RequireHyidLoginHandle>(injector);
        requirements.Register<RequireVideoAds, RequireVideoAdsHandle>(injector);
        requirements.Register<RequireVideoAdsInitialisation, RequireVideoAdsInitialisationHandle>(injector);
    }
}
