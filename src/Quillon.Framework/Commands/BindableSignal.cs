namespace Quillon.Framework.Commands;

/// <summary>A signal with a current value, which is passed at once to each callback that binds to it.</summary>
public sealed class BindableSignal<T1>(Func<T1>? bindingFunc) : Signal<T1>
{
    /// <summary>Used by containers, which create signals by their type.</summary>
    public BindableSignal() : this(null) { }

    /// <summary>Sets the function that returns the value, and sends the value to all listeners.</summary>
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
