using Quillon.Serialisation;

namespace Kestrine.Rules.Tests;

/// <summary>
/// A player and all of the game's rules, with a clock that stands still and an empty configuration. A test first fills in the configuration
/// that matters to it, then runs commands as the game does, and looks at the profile and at what the rules raised.
/// </summary>
public abstract class RulesTest : IMorvicClock
{
    protected readonly TesselRoot Root = new();
    protected readonly GameConfig Config;
    protected readonly SongConfig Songs;
    /// <summary>Moves only when a test moves it.</summary>
    protected DateTime Now = new(2026, 12, 23, 20, 0, 0, DateTimeKind.Utc);

    /// <summary>How much later than a command the machine's clock is: a server runs it after the device.</summary>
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

        // Without a campaign no session starts.
        Config.LocalisedCampaigns = [new(Root) { id = "campaign" }];
        Config.LocalisedCampaignMappings = [new(Root) { id = "everywhere", Campaign_id = "campaign" }];
        Config.LocalisedCampaignSettings.DefaultCampaignMapping_id = "everywhere";
    }

    protected MyProfileTO Profile { get; private set; }

    /// <summary>What the rules have raised, in order.</summary>
    protected List<object> Events => events.List;

    /// <summary>Made when first needed; the configuration must be there by then.</summary>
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

    /// <summary>Runs a command that must refuse, and must have changed nothing by then.</summary>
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

    /// <summary>Saves, and goes on with what was saved: whatever the rules kept elsewhere is gone.</summary>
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
