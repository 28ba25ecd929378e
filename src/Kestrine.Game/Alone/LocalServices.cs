using System.Collections;
using Kestrine.Game.Ads;
using Kestrine.Game.Commands;
using Kestrine.Game.Social;

namespace Kestrine.Game.Alone;

/// <summary>
/// The services of a game without a server, each defined once. To connect a server, derive from this class, override what the server
/// answers, and name the new class in the program.
/// </summary>
public class LocalServices : IMorvicDiBindingsRegistra
{
    const string PlayerIdKey = "clide";

    /// <summary>Where the player's profile lives.</summary>
    public virtual StorageMode StorageMode => StorageMode.Local;

    /// <summary>Binds services that live as long as the game, through all sessions.</summary>
    public virtual void BindApp(DiVantorContainer app) => app.Bind<IAdSdk>().From<NoAdSdk>();

    /// <summary>
    /// Runs before each session, until one can begin or the player has been told why not. Null if there is nothing to wait for.
    /// </summary>
    public virtual IEnumerator? Connect(DiContainer app) => null;

    /// <summary>
    /// Returns the id of the player whose profile a session begins with, once connected. Without a server, this machine creates one.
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

    /// <summary>Returns the service that sends a new session's commands, unless the profile is stored only on this machine.</summary>
    /// <param name="app">The app's container, which exists before the session's.</param>
    public virtual IWriteAccessGameService ConnectSession(DiContainer app) => new NoWriteAccessGameService();

    /// <summary>The name of the environment in which the session's player is stored.</summary>
    public virtual string EndPointName => AppConfig.EndPointName;

    /// <summary>What the server has sent for this session. Null without one.</summary>
    public virtual SyncResp? SyncResp => null;

    /// <summary>
    /// Whether the server has confirmed all purchases. Until then no payment may start, since what it buys could be lost with this device.
    /// </summary>
    public virtual bool AreAllPurchasesKnown => true;

    /// <summary>
    /// Binds the services that screens use. Action runners can simply be bound again: a later one replaces an earlier one.
    /// </summary>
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

    /// <summary>The player's profile is there, and screens can ask for it.</summary>
    public virtual void OnSessionBegun(DiContainer session) { }

    /// <summary>Called when the session is over, and sends nothing more.</summary>
    public virtual void EndSession() { }

    /// <summary>What was sent and received lately, for bug reports.</summary>
    public virtual string? CommsLog => null;

    /// <summary>Registers what the rules would otherwise ask a server, and creates events for the player's current time.</summary>
    public virtual void Register(IMorvicDiBindings rules, MorvicContext context)
    {
        new StubExternalLogicInstaller(AppConfig.EndPointName).Register(rules, context);
        // These configurations have to be replaced before the rules use them.
        var now = context.Time.ExecutionTimestamp;
        var player = (MyProfileTO)context.BaseProfileTO;
        Config.TrySetIfExists(
            Config.LiveOpsSeasonConfigHandle, LiveOpsCalendar.CreateSeasons(Config.LiveOpsSeasonConfigHandle.BakedConfig, now, player));
        Config.TrySetIfExists(Config.LiveOpsEventConfigHandle,
            LiveOpsCalendar.CreateEvents(Config.LiveOpsEventConfigHandle.BakedConfig, Config.SongConfig.Beatmaps, now, player));
    }

    /// <summary>Registers the classes that test requirements about accounts, ads and other features of phones.</summary>
    public virtual void RegisterRequirements(Requirements requirements, DiInjector injector)
    {
        requirements.Register<RequireHyidLogin, RequireHyidLoginHandle>(injector);
        requirements.Register<RequireVideoAds, RequireVideoAdsHandle>(injector);
        requirements.Register<RequireVideoAdsInitialisation, RequireVideoAdsInitialisationHandle>(injector);
    }
}
