namespace Quillon.Framework.Bindory;

/// <summary>
/// Creates the object of a binding. The factory may pass the object to <paramref name="made"/> to have it injected early: a component must
/// be injected before its OnCreated.
/// </summary>
delegate object? DiFactory(DiContainer container, Type? requestedType, Action<object> made);

/// <summary>
/// Determines how a container gets an object. If a binding has several types, all of them are resolved to the same object.
/// </summary>
sealed class DiBinding(Type type)
{
    /// <summary>Whether the object is created at its first request, not when the container is initialised.</summary>
    public bool Lazy;
    /// <summary>Whether each request gets a new object.</summary>
    public bool NotSingle;
    /// <summary>The type to construct. If it is null, the binding resolves to null.</summary>
    public Type? Type = type;
    /// <summary>Whether the object was already injected, or needs no injection.</summary>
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
