namespace Kestrine.Rules.Execution;

/// <summary>The first command of every session: it brings the profile up to date.</summary>
public interface IStartSessionCommand
{
    MorvicResult ExecuteBaseStartSession(IMorvicContext context, StartSessionRequest request);
}

public abstract class StartSessionCommand<TRequest> : IStartSessionCommand where TRequest : StartSessionRequest
{
    MorvicResult IStartSessionCommand.ExecuteBaseStartSession(IMorvicContext context, StartSessionRequest request) =>
        ExecuteStartSession((TRequest)request);

    public abstract MorvicResult ExecuteStartSession(TRequest request);
}

/// <summary>A <see cref="StartSessionCommand{TRequest}"/> for games whose commands work on a context of their own type.</summary>
public abstract class StartSessionCommandWithContext<TContext, TRequest> : IStartSessionCommand where TContext : IMorvicContext
    where TRequest : StartSessionRequest
{
    MorvicResult IStartSessionCommand.ExecuteBaseStartSession(IMorvicContext context, StartSessionRequest request) =>
        ExecuteStartSession((TContext)context, (TRequest)request);

    public abstract MorvicResult ExecuteStartSession(TContext context, TRequest request);
}
