/*
 * Builds the states and contexts in which integration tests run this game's rules. CreateContext
 * registers databases in the state's root, then sets up a context whose clock stands still, on the
 * profile of that state. Commands therefore change the state that was passed in.
 * CreateServerResponseGameState goes the other way, and wraps a context's profile in a new state.
 */
namespace Kestrine.Peer.IntegrationTests;

/// <summary>
/// Provides this game's rules to the integration tests. Databases that the state doesn't contain are those that the game ships with.
/// </summary>
public sealed class KestrineIntegrationTest(KestrineIntegrationTestState state)
    : IMorvicLocalIntegrationTest, IMorvicRemoteIntegrationTest<KestrineIntegrationTestState>
{
    public static KestrineIntegrationTestState CreateState()
    {
        TesselRoot root = new();
        return new(root) { profile = new(root), metaVersion = MorvicLogicVersions.CURRENT_VERSION };
    }

    public MorvicContext CreateContext() => CreateContext(state, MorvicTime.GetTesselSafeTime(DateTime.UtcNow));

    public MorvicContext CreateContext(KestrineIntegrationTestState gameStatePackage, DateTime dateTime)
    {
        var root = gameStatePackage.Root;
        // The state's own databases must come first, since the next loop skips the types that it
        // finds in the root. A state with its own songConfig thus isn't given the shipped one as
        // well.
        foreach (var database in (TesselDatabase?[])[
            gameStatePackage.gameConfig, gameStatePackage.beatmapsConfig, gameStatePackage.liveOpsBundleConfig,
            gameStatePackage.liveOpsEventConfig, gameStatePackage.liveOpsDeeplinkRewardConfig, gameStatePackage.songConfig,
            gameStatePackage.seasonConfig, gameStatePackage.liveOpsCallingCardsConfig, gameStatePackage.liveOpsProfileIconConfig,
            gameStatePackage.liveOpsTrackSkinConfig, gameStatePackage.liveOpsEmojiConfig])
            root.Register(database, true);
        foreach (var handle in Config.AllConfigHandles)
            if (root.GetDbs().All(database => database.GetType() != handle.GetData()!.GetType())) root.Register(handle.GetData(), false);
        // The clock returns the given time however long a test takes, so that results don't depend
        // on its speed.
        MorvicGameSetup setup = new(new() { FailIfTimeStampInFutureSecs = -1 }, new FixedClock(dateTime));
        // A new profile is also stored in the state. Otherwise the commands' changes would be
        // missing from what GetClientGameState returns.
        MorvicContext context = new(setup, gameStatePackage.profile ??= new(root), new ListMorvicEventDispatcher());
        context.Time.ExecutionTimestamp = dateTime;
        MorvicBindoryBridge.AddDiToContext(context, new StubExternalLogicInstaller("test")).Container.Initialize();
        return context;
    }

    public KestrineIntegrationTestState GetClientGameState() => state;
    public void SetGameState(KestrineIntegrationTestState gameStatePackage) => state = gameStatePackage;

    /// <summary>
    /// Takes the profile from the server's context, without copying it, but the two databases from
    /// this test's own state. The other databases stay null in the result.
    /// </summary>
    public KestrineIntegrationTestState CreateServerResponseGameState(MorvicContext serverContext) => new(serverContext.TesselRoot)
    {
        profile = (MyProfileTO)serverContext.BaseProfileTO, metaVersion = serverContext.GameSetup.CurrentVersion,
        liveOpsEventConfig = state.liveOpsEventConfig, seasonConfig = state.seasonConfig,
    };

    sealed class FixedClock(DateTime time) : IMorvicClock
    {
        public DateTime Now() => time;
    }
}
