namespace Quillon.Framework.Commands;

/// <summary>A signal that hands its current value to whoever binds to it.</summary>
public sealed class BindableSignal<T1>(Func<T1>? bindingFunc) : Signal<T1>
{
    /// <summary>For containers, which make their signals themselves.</summary>
    public BindableSignal() : this(null) { }

    /// <summary>Sets where the value comes from, and tells it to all listeners.</summary>
    public void SetBinder(Func<T1>? bindingValueFunc)
    {
        bindingFunc = bindingValueFunc;
        if (bindingValueFunc != null)
            Dispatch(bindingValueFunc());
    }

    public void Bind(Action<T1>? action)
    {
        if (action == null) return;
        Add(action);
        if (bindingFunc != null)
            action(bindingFunc());
    }
}
