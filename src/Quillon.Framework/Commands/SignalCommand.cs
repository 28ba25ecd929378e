namespace Quillon.Framework.Commands;

// Commands that run when a signal is dispatched. A command that has to wait starts a routine and returns.

public abstract class SignalCommand
{
    public abstract void Execute();
}

public abstract class SignalCommand<A>
{
    public abstract void Execute(A a);
}

public abstract class SignalCommand<A, B>
{
    public abstract void Execute(A a, B b);
}

public abstract class SignalCommand<A, B, C>
{
    public abstract void Execute(A a, B b, C c);
}

public abstract class SignalCommand<A, B, C, D>
{
    public abstract void Execute(A a, B b, C c, D d);
}

/// <summary>Marks a command that is created anew for each dispatch. Others are reused.</summary>
public interface SingleLifespanCommand;
