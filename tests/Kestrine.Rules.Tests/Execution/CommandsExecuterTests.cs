/*
 * Checks which commands the executer accepts. A harmless command is sent with varying timestamps
 * or headers, and the returned error or the profile's save count shows the outcome. Headers are
 * tested by running one command first as the sender, which fills in the header, and then as the
 * receiver. The last test uses a context of its own, whose container fails once.
 */
namespace Kestrine.Rules.Tests.Execution;

public class CommandsExecuterTests : RulesTest
{
    MorvicResult ExecuteAt(DateTime timestamp) =>
        Context.CmdsExecuter.Execute(Context, new MarkSeenRooster_MorvicAudit { query = "s_1", timestamp = timestamp });

    /// <summary>
    /// Both limits are inclusive. A command may be up to 5000 ms ahead of the clock, and the last
    /// save was one second ago, so -1000 ms is accepted and -1001 ms refused.
    /// </summary>
    [Theory]
    [InlineData(5000, 0)]
    [InlineData(5001, MorvicErrorCodes.TimestampInFuture)]
    [InlineData(-1000, 0)]
    [InlineData(-1001, MorvicErrorCodes.TimestampBeforeLastSave)]
    public void A_commands_timestamp_must_lie_between_the_last_save_and_now(int milliseconds, int error)
    {
        // The session starts before the last save, so -1001 ms violates only the rule about the
        // save.
        Profile.morvicData = new(Root) { lastSavedTime = Now.AddSeconds(-1), sessionStartedTime = Now.AddSeconds(-2) };
        Assert.Equal(error, ExecuteAt(Now.AddMilliseconds(milliseconds)).Error);
        // Only an accepted command is counted as a save.
        Assert.Equal(error == 0 ? 1 : 0, Profile.morvicData.saveCount);

        Context.GameSetup.Config.LenientTimeValidation = true;
        Assert.True(ExecuteAt(Now.AddMilliseconds(milliseconds)).IsSuccessful);
    }

    [Fact]
    public void Commands_with_a_timestamp_before_the_session_or_the_minimum_time_are_refused()
    {
        Profile.morvicData = new(Root) { sessionStartedTime = Now };
        Assert.Equal(MorvicErrorCodes.TimestampBeforeLastLogin, ExecuteAt(Now.AddMilliseconds(-1)).Error);
        // Turns off the session check but not the minimum time: that very millisecond is accepted,
        // the one before it refused.
        Context.GameSetup.Config.ValidationsEnabled = false;
        Assert.True(ExecuteAt(Now.AddMilliseconds(-1)).IsSuccessful);
        Assert.True(ExecuteAt(DateTime.UnixEpoch.AddMilliseconds(1_540_000_000_000)).IsSuccessful);
        Assert.Equal(MorvicErrorCodes.TimestampBelowMinTime, ExecuteAt(DateTime.UnixEpoch.AddMilliseconds(1_539_999_999_999)).Error);
    }

    [Fact]
    public void Unknown_commands_are_refused() => Refuses(MorvicErrorCodes.AuditCmdNotFound, new MorvicCmdAudit());

    /// <summary>A command's header holds values from the sender's profile. The receiving side compares them with its own.</summary>
    [Fact]
    public void A_command_is_refused_when_its_header_differs_from_the_profile()
    {
        Config.Config.headerValidationsEnabled = true;
        MarkSeenRooster_MorvicAudit audit = new() { query = "s_1" };
        Do(audit);
        var header = Assert.IsType<MorvicGameCmdHeader>(audit.cmdHeader);
        // The header holds the count from before the command ran. The profile is at 1 afterwards,
        // so 5 is refused and 1 accepted.
        Assert.Equal(0, header.saveCount);
        Assert.Equal(MorvicErrorCodes.SaveCountOutOfSync, ExecuteAsServer(audit, 5).Error);
        Assert.True(ExecuteAsServer(audit, 1).IsSuccessful);
        // The accepted command has raised the count to 2. Passing 2 below gets past that
        // comparison, so the currency is what differs.
        header.softCurrency++;
        Assert.Equal(ErrorCodes.SoftCurrencyOutOfSync, ExecuteAsServer(audit, 2).Error);
    }

    /// <summary>
    /// Makes the executer compare the header instead of writing it. The command must have run
    /// through Do before, because its header is taken as present.
    /// </summary>
    MorvicResult ExecuteAsServer(MorvicCmdAudit audit, int saveCount)
    {
        Context.GameSetup.Config.ProcessHeadersAsClient = false;
        audit.cmdHeader!.saveCount = saveCount;
        return Context.CmdsExecuter.Execute(Context, audit);
    }

    /// <summary>If a command couldn't be created, the next attempt must not continue with a half-initialised one.</summary>
    [Fact]
    public void A_command_can_be_run_again_after_its_creation_has_failed()
    {
        MorvicContext context = new(new MorvicGameSetup(new() { ProcessHeadersAsServer = false }, this), Profile, null);
        // Wraps the container of the test's own context, so everything but the first creation
        // works as usual.
        context.SetupDiContainer(new OnceBroken(Context.DiContainer!));
        MarkSeenRooster_MorvicAudit audit = new() { timestamp = Now };
        Assert.Throws<IOException>(() => context.CmdsExecuter.Execute(context, audit));
        // Uses the same context and executer again, since a new one would have nothing left over
        // from the failure.
        Assert.True(context.CmdsExecuter.Execute(context, audit).IsSuccessful);
    }

    /// <summary>
    /// Passes calls on to the real container, except for the first CreateInstance(Type), which
    /// throws. The generic overload doesn't fail.
    /// </summary>
    sealed class OnceBroken(IMorvicDiContainer container) : IMorvicDiContainer
    {
        bool broke;

        public object CreateInstance(Type type)
        {
            if (broke) return container.CreateInstance(type);
            // Set before the exception, or each later attempt would fail too.
            broke = true;
            throw new IOException();
        }

        public T CreateInstance<T>() where T : class => container.CreateInstance<T>();
        public T Resolve<T>() where T : class => container.Resolve<T>();
        public object Resolve(Type type) => container.Resolve(type);
        public T Inject<T>(T obj) where T : class => container.Inject(obj);
    }
}
