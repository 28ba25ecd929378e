namespace Quillon.Framework.Commands;

// What a chain asks. True claims the event: nobody further is asked.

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

/// <summary>Marks a chain command that serves one dispatch; others serve all.</summary>
public interface IChainLifespanCommand;
