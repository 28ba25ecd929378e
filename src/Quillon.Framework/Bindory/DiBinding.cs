namespace Quillon.Framework.Bindory;

/// <summary>
/// Creates the object of a binding. It may call <paramref name="made"/> to have the object injected early: a component needs that before
/// its OnCreated.
/// </summary>
delegate object? DiFactory(DiContainer container, Type? requestedType, Action<object> made);

/// <summary>One way of getting an object. Registered under several types, it gives them all the same one.</summary>
sealed class DiBinding(Type type)
{
    /// <summary>Made when first asked for, not when the container is initialised.</summary>
    public bool Lazy;
    /// <summary>Made anew each time.</summary>
    public bool NotSingle;
    /// <summary>What to construct; null makes the binding resolve to null.</summary>
    public Type? Type = type;
    /// <summary>The object needs no injection any more, or never did.</summary>
    public bool Injected;
    public object? Instance;
    public DiFactory? Callback;

    public void SetInstance(object obj, bool needsInjecting)
    {
        ArgumentNullException.ThrowIfNull(obj);
        if (Callback != null)
            throw new InvalidOperationException("From method callback already defined.");
        Instance = obj;
        Injected = !needsInjecting;
    }

    public void SetMethod(DiFactory callback, bool needsInjecting)
    {
        ArgumentNullException.ThrowIfNull(callback);
        if (Instance != null)
            throw new InvalidOperationException("From object already defined.");
        Callback = callback;
        Injected = !needsInjecting;
    }
}
