using Quillon.Serialisation;

namespace Kestrine.Rules.Tests;

/// <summary>
/// A player and all of the game's rules, with a clock that stands still and an empty configuration. A test first fills in the configuration
/// that matters to it, then runs commands as the game does, and checks the profile and the events that the rules have raised.
/// </summary>
public abstract class RulesTest : IMorvicClock
{
    protected readonly TesselRoot Root = new();
    protected readonly GameConfig Config;
    protected readonly SongConfig Songs;
    /// <summary>The time of the game. It only changes when a test changes it.</summary>
    protected DateTime Now = new(2026, 12, 23, 20, 0, 0, DateTimeKind.Utc);

    /// <summary>
    /// How far the rules' clock is ahead of a command's timestamp. On a server it is ahead, since the server runs the command after the
    /// device.
    /// </summary>
    protected TimeSpan Delay;

    readonly ListMorvicEventDispatcher events = new();
    MorvicContext? context;

    protected RulesTest()
    {
        Config = new(Root);
        Config.AddMissing();
        Songs = new(Root);
        _ = new LiveOpsBundleConfig(Root);
        _ = new LiveOpsEventConfig(Root);
        _ = new LiveOpsDeeplinkRewardConfig(Root);
        _ = new LiveOpsSeasonConfig(Root);
        _ = new LiveOpsCallingCardsConfig(Root);
        _ = new LiveOpsProfileIconConfig(Root);
        _ = new LiveOpsTrackSkinConfig(Root);
        _ = new LiveOpsEmojiConfig(Root);
        Profile = new(Root);

        // Without a campaign, no session starts.
        Config.LocalisedCampaigns = [new(Root) { id = "campaign" }];
        Config.LocalisedCampaignMappings = [new(Root) { id = "everywhere", Campaign_id = "campaign" }];
        Config.LocalisedCampaignSettings.DefaultCampaignMapping_id = "everywhere";
    }

    protected MyProfileTO Profile { get; private set; }

    /// <summary>The events that the rules have raised, in order.</summary>
    protected List<object> Events => events.List;

    /// <summary>Created on first use. The configuration must be complete by then.</summary>
    protected MorvicContext Context => context ??= CreateContext();

    DateTime IMorvicClock.Now() => Now + Delay;

    /// <summary>One of the rules' systems, as a command would get it.</summary>
    protected T Get<T>() where T : class => Context.DiContainer!.Resolve<T>();

    protected MorvicResult Execute(MorvicCmdAudit audit)
    {
        audit.timestamp = Now;
        return Context.CmdsExecuter.Execute(Context, audit);
    }

    /// <summary>Runs a command that must succeed.</summary>
    protected void Do(MorvicCmdAudit audit)
    {
        var result = Execute(audit);
        Assert.True(result.IsSuccessful, result.ErrorMessage);
    }

    /// <summary>Runs a command that must be refused, and must not have changed the profile.</summary>
    protected void Refuses(int error, MorvicCmdAudit audit)
    {
        _ = Context;
        var before = Profile.ToBytes();
        Assert.Equal(error, Execute(audit).Error);
        Assert.Equal(before, Profile.ToBytes());
    }

    protected MorvicResult StartSession() => Context.CmdsExecuter.ExecuteStartSession(Context, new StartMorvicSessionRequest(Root)
    {
        timestamp = Now, clide = "mock-clide-1", session = new(Root),
        morvicData = new(Root) { version = MorvicLogicVersions.CURRENT_VERSION, platform = 11, sessionGuid = "session" },
    });

    /// <summary>
    /// Continues with a copy of the profile, as after a restart. Everything that the rules kept outside the profile is lost.
    /// </summary>
    protected void Reload()
    {
        Profile = (MyProfileTO)Profile.DeepCopy();
        context = null;
    }

    MorvicContext CreateContext()
    {
        MorvicContext created = new(new MorvicGameSetup(new() { ProcessHeadersAsClient = true }, this), Profile, events);
        created.Time.ExecutionTimestamp = Now;
        MorvicBindoryBridge.AddDiToContext(created, new StubExternalLogicInstaller("test")).Container.Initialize();
        return created;
    }
}
