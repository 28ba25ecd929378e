/*
 * Binds a chain and its command in one call, for commands with none to four arguments. Binding
 * creates no command: the callback captures a BoundCommand, which makes and injects the command
 * when a dispatch first reaches it, so it can depend on things bound later. The command's result
 * goes back to the chain, where true ends the dispatch.
 */
namespace Quillon.Framework.Commands;

public static class ChainCommandExtensions
{
    // Each method creates a chain, binds it in the container, and adds the command as the chain's first callback.

    public static void BindChainCommand<CHAIN, COMMAND>(this DiContainer container)
        where CHAIN : Chain, new() where COMMAND : ChainCommand, new()
    {
        // Each call has a holder of its own, so a command type that is bound to two chains gets a
        // separate instance for each.
        BoundCommand<COMMAND, IChainLifespanCommand> command = new(container);
        Bind<CHAIN>(container).Add(() =>
        {
            var claimed = command.Get().Execute();
            // Must follow Execute, since it lets go of a command marked with
            // IChainLifespanCommand. Until then, a dispatch nested in Execute gets the same
            // instance.
            command.Executed();
            return claimed;
        });
    }

    public static void BindChainCommand<CHAIN, COMMAND, A>(this DiContainer container)
        where CHAIN : Chain<A>, new() where COMMAND : ChainCommand<A>, new()
    {
        BoundCommand<COMMAND, IChainLifespanCommand> command = new(container);
        Bind<CHAIN>(container).Add((a) =>
        {
            var claimed = command.Get().Execute(a);
            command.Executed();
            return claimed;
        });
    }

    public static void BindChainCommand<CHAIN, COMMAND, A, B>(this DiContainer container)
        where CHAIN : Chain<A, B>, new() where COMMAND : ChainCommand<A, B>, new()
    {
        BoundCommand<COMMAND, IChainLifespanCommand> command = new(container);
        Bind<CHAIN>(container).Add((a, b) =>
        {
            var claimed = command.Get().Execute(a, b);
            command.Executed();
            return claimed;
        });
    }

    public static void BindChainCommand<CHAIN, COMMAND, A, B, C>(this DiContainer container)
        where CHAIN : Chain<A, B, C>, new() where COMMAND : ChainCommand<A, B, C>, new()
    {
        BoundCommand<COMMAND, IChainLifespanCommand> command = new(container);
        Bind<CHAIN>(container).Add((a, b, c) =>
        {
            var claimed = command.Get().Execute(a, b, c);
            command.Executed();
            return claimed;
        });
    }

    public static void BindChainCommand<CHAIN, COMMAND, A, B, C, D>(this DiContainer container)
        where CHAIN : Chain<A, B, C, D>, new() where COMMAND : ChainCommand<A, B, C, D>, new()
    {
        BoundCommand<COMMAND, IChainLifespanCommand> command = new(container);
        Bind<CHAIN>(container).Add((a, b, c, d) =>
        {
            var claimed = command.Get().Execute(a, b, c, d);
            command.Executed();
            return claimed;
        });
    }

    static CHAIN Bind<CHAIN>(DiContainer container) where CHAIN : new()
    {
        // A second call for the same CHAIN makes another chain; it doesn't add its command to the
        // first one.
        CHAIN chain = new();
        container.Bind<CHAIN>().FromInstance(chain);
        return chain;
    }
}
