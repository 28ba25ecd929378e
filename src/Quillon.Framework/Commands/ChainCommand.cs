namespace Quillon.Framework.Commands;

// Commands that a chain calls. If one returns true, it has handled the event, and no further callback is called.

public abstract class ChainCommand
{
    public abstract bool Execute();
}

public abstract class ChainCommand<A>
{
    public abstract bool Execute(A a);
}

public abstract class ChainCommand<A, B>
{
    public abstract bool Execute(A a, B b);
}

public abstract class ChainCommand<A, B, C>
{
    public abstract bool Execute(A a, B b, C c);
}

public abstract class ChainCommand<A, B, C, D>
{
    public abstract bool Execute(A a, B b, C c, D d);
}

/// <summary>Marks a chain command that is created anew for each dispatch. Others are reused.</summary>
public interface IChainLifespanCommand;
