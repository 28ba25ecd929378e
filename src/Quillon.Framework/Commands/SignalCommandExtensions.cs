/*
 * Lets the dispatch of a signal run a command class, with overloads for none to four arguments.
 * Each call pairs a new signal with its own BoundCommand, and the listener gets the command from
 * it, executes it and then reports that it is done. Execute returns nothing, so the listener has
 * no result to hand back to the signal.
 */
namespace Quillon.Framework.Commands;

public static class SignalCommandExtensions
{
    // Each method creates a signal, binds it in the container, and adds the command as the signal's first listener.

    public static void BindCommand<SIGNAL, COMMAND>(this DiContainer container)
        where SIGNAL : Signal, new() where COMMAND : SignalCommand, new()
    {
        BoundCommand<COMMAND, SingleLifespanCommand> command = new(container);
        Bind<SIGNAL>(container).Add(() =>
        {
            command.Get().Execute();
            // Lets go of a command marked with SingleLifespanCommand. A routine that it started
            // can go on using the old instance while the next dispatch gets a new one. An unmarked
            // command is shared by such routines, and so are its fields.
            command.Executed();
        });
    }

    /// <summary>
    /// The type arguments occur in no parameter, so C# can't infer them and callers have to write
    /// out the whole list.
    /// </summary>
    public static void BindCommand<SIGNAL, COMMAND, A>(this DiContainer container)
        where SIGNAL : Signal<A>, new() where COMMAND : SignalCommand<A>, new()
    {
        BoundCommand<COMMAND, SingleLifespanCommand> command = new(container);
        Bind<SIGNAL>(container).Add((a) =>
        {
            command.Get().Execute(a);
            command.Executed();
        });
    }

    public static void BindCommand<SIGNAL, COMMAND, A, B>(this DiContainer container)
        where SIGNAL : Signal<A, B>, new() where COMMAND : SignalCommand<A, B>, new()
    {
        BoundCommand<COMMAND, SingleLifespanCommand> command = new(container);
        Bind<SIGNAL>(container).Add((a, b) =>
        {
            command.Get().Execute(a, b);
            command.Executed();
        });
    }

    public static void BindCommand<SIGNAL, COMMAND, A, B, C>(this DiContainer container)
        where SIGNAL : Signal<A, B, C>, new() where COMMAND : SignalCommand<A, B, C>, new()
    {
        BoundCommand<COMMAND, SingleLifespanCommand> command = new(container);
        Bind<SIGNAL>(container).Add((a, b, c) =>
        {
            command.Get().Execute(a, b, c);
            command.Executed();
        });
    }

    public static void BindCommand<SIGNAL, COMMAND, A, B, C, D>(this DiContainer container)
        where SIGNAL : Signal<A, B, C, D>, new() where COMMAND : SignalCommand<A, B, C, D>, new()
    {
        BoundCommand<COMMAND, SingleLifespanCommand> command = new(container);
        Bind<SIGNAL>(container).Add((a, b, c, d) =>
        {
            command.Get().Execute(a, b, c, d);
            command.Executed();
        });
    }

    static SIGNAL Bind<SIGNAL>(DiContainer container) where SIGNAL : new()
    {
        SIGNAL signal = new();
        container.Bind<SIGNAL>().FromInstance(signal);
        return signal;
    }
}
