using System.Collections;
using Kestrine.Game.Ads;
using Kestrine.Game.Commands;
using Kestrine.Game.Social;

namespace Kestrine.Game.Alone;

/// <summary>
/// All that this machine answers by itself, each thing named once. Whoever brings a server derives from this class, puts its own answers
/// in place of these, and is named in the program.
/// </summary>
public class AloneServices : IMorvicDiBindingsRegistra
{
    const string PlayerIdKey = "clide";

    /// <summary>Where the player's profile lives.</summary>
    public virtual StorageMode StorageMode => StorageMode.Local;

    /// <summary>What is there from the game's start to its end, through all sessions.</summary>
    public virtual void BindApp(DiVantorContainer app) => app.Bind<IAdSdk>().From<NoAdSdk>();

    /// <summary>
    /// Before each session, until it is known whether one can begin; otherwise the player has been told why. Null where there is nothing to
    /// wait for.
    /// </summary>
    public virtual IEnumerator? Connect(DiContainer app) => null;

    /// <summary>Whose profile a session begins with, once connected. This machine gives its player an id of its own.</summary>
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

    /// <summary>Where a new session's commands go, unless the profile lives only here.</summary>
    /// <param name="app">What there is before a session is.</param>
    public virtual IWriteAccessGameService ConnectSession(DiContainer app) => new NoWriteAccessGameService();

    /// <summary>Where the session's player lives.</summary>
    public virtual string EndPointName => AppConfig.EndPointName;

    /// <summary>What the server has sent for this session. Null without one.</summary>
    public virtual SyncResp? SyncResp => null;

    /// <summary>Nobody may be asked to pay before: what the payment will give could be lost with this device.</summary>
    public virtual bool AreAllPurchasesKnown => true;

    /// <summary>For screens. Runners of actions need no rebinding: a later one takes the place of an earlier one.</summary>
    public virtual void BindSession(DiVantorContainer session)
    {
        BindQuestions(session);
        session.BindAds();
    }

    /// <summary>Who answers when screens only want to know something.</summary>
    protected virtual void BindQuestions(DiVantorContainer session)
    {
        session.Bind<IReadOnlyGameService>().From<LocalRivals>();
        session.Bind<IProfilePictures>().From<NoProfilePictures>();
    }

    /// <summary>The player's profile is there, and screens can ask for it.</summary>
    public virtual void OnSessionBegun(DiContainer session) { }

    /// <summary>Nothing more will come from it.</summary>
    public virtual void EndSession() { }

    /// <summary>What was sent and received lately, for bug reports.</summary>
    public virtual string? CommsLog => null;

    /// <summary>For the rules: what they would ask a server, and events for the player's time.</summary>
    public virtual void Register(IMorvicDiBindings rules, MorvicContext context)
    {
        new StubExternalLogicInstaller(AppConfig.EndPointName).Register(rules, context);
        // Before the rules take hold of the databases.
        var (now, player) = (context.Time.ExecutionTimestamp, (MyProfileTO)context.BaseProfileTO);
        Config.TrySetIfExists(
            Config.LiveOpsSeasonConfigHandle, LiveOpsCalendar.CreateSeasons(Config.LiveOpsSeasonConfigHandle.BakedConfig, now, player));
        Config.TrySetIfExists(Config.LiveOpsEventConfigHandle,
            LiveOpsCalendar.CreateEvents(Config.LiveOpsEventConfigHandle.BakedConfig, Config.SongConfig.Beatmaps, now, player));
    }

    /// <summary>Who decides on requirements that ask for accounts, ads or what else phones have.</summary>
    public virtual void RegisterRequirements(Requirements requirements, DiInjector injector)
    {
        requirements.Register<RequireHyidLogin, RequireHyidLoginHandle>(injector);
        requirements.Register<RequireVideoAds, RequireVideoAdsHandle>(injector);
        requirements.Register<RequireVideoAdsInitialisation, RequireVideoAdsInitialisationHandle>(injector);
    }
}
