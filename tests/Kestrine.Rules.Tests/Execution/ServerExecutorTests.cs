namespace Kestrine.Rules.Tests.Execution;

public class ServerExecutorTests : RulesTest
{
    MorvicResultWithEvents Run(params MorvicCmdAudit[] audits)
    {
        MorvicGameSetup setup = new(new() { ProcessHeadersAsServer = false }, this);
        foreach (var audit in audits) audit.timestamp = Now;
        return ServerExecutorUtils.ExecuteAudits(setup, Profile, audits, events =>
        {
            MorvicContext context = new(setup, Profile, events);
            MorvicBindoryBridge.AddDiToContext(context, new StubExternalLogicInstaller("test"));
            return context;
        });
    }

    [Fact]
    public void The_result_of_a_command_reports_its_refusal_or_exception()
    {
        Assert.True(Run(new MarkSeenRooster_MorvicAudit()).IsSuccessful);
        var refused = Run(new MarkSeenRooster_MorvicAudit(), new MorvicCmdAudit());
        Assert.Equal(
            (MorvicErrorCodes.AuditCmdNotFound, "MorvicCmdAudit: AuditCmdNotFound for MorvicCmdAudit"),
            (refused.Result.Error, refused.Result.ErrorMessage));
        var broken = Run(new MarkSeenRooster_MorvicAudit { queries = null! });
        Assert.Equal(
            (MorvicErrorCodes.ExceptionWasThrown, nameof(MarkSeenRooster_MorvicAudit)), (broken.Result.Error, broken.Result.ErrorMessage));
        Assert.True(broken.Exception.HasValue);
        Assert.Empty(broken.Events);
        var empty = ServerExecutorUtils.ExecuteAuditRequest(new MorvicGameSetup(new(), this), Profile, new());
        Assert.Equal(MorvicErrorCodes.ExceptionWasThrown, empty.Result.Error);
        var missing = Assert.Throws<ArgumentException>(() => ServerExecutorUtils.ExecuteStartSession(null!, null!, null!));
        Assert.Equal("sharedSetup param is required", missing.Message);
    }
}
