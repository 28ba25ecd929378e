namespace Kestrine.Rules.Execution;

public interface IAuditBaseCommand
{
    MorvicResult ExecuteBaseAudit(IMorvicContext context, MorvicCmdAudit audit);
}

/// <summary>Marks the command that runs one kind of audit.</summary>
public interface IAuditCommand<TAudit> : IAuditBaseCommand where TAudit : MorvicCmdAudit;

/// <summary>
/// A command that carries out one kind of player action. One object serves all audits of its kind, so it keeps no state between them and
/// takes its dependencies in the constructor. It makes every check before its first change, since nothing is rolled back.
/// </summary>
public abstract class AuditCommand<TAudit> : IAuditCommand<TAudit> where TAudit : MorvicCmdAudit
{
    MorvicResult IAuditBaseCommand.ExecuteBaseAudit(IMorvicContext context, MorvicCmdAudit audit) => Execute((TAudit)audit);

    public abstract MorvicResult Execute(TAudit audit);
}

/// <summary>An <see cref="AuditCommand{TAudit}"/> for games whose commands work on a context of their own type.</summary>
public abstract class AuditCommandWithContext<TContext, TAudit> : IAuditCommand<TAudit> where TContext : MorvicContext
    where TAudit : MorvicCmdAudit
{
    MorvicResult IAuditBaseCommand.ExecuteBaseAudit(IMorvicContext context, MorvicCmdAudit audit) =>
        Execute((TContext)context, (TAudit)audit);

    public abstract MorvicResult Execute(TContext context, TAudit audit);
}
