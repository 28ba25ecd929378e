namespace Kestrine.Game.Commands;

/// <summary>Makes the signal of a rules' event when somebody in the session first asks for it, so that no list names them.</summary>
public sealed class RuleSignals : DiObjectFactory
{
    readonly Dictionary<Type, object> signals = [];

    public object? Create(DiContainer container, Type type)
    {
        // Events of screens are bound where they belong: for the menus, say, or for one play.
        if (type.GenericTypeArguments[0].Assembly != typeof(IMorvicEventDispatcher).Assembly) return null;
        if (!signals.TryGetValue(type, out var signal)) signals[type] = signal = Activator.CreateInstance(type)!;
        return signal;
    }
}
