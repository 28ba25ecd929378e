namespace Quillon.Framework.Bindory;

/// <summary>Sets the options of a binding, in chained calls.</summary>
public readonly struct DiBindingChain<T>
{
    readonly DiContainer container;
    readonly DiBinding binding;

    internal DiBindingChain(DiContainer container, DiBinding binding)
    {
        this.container = container;
        this.binding = binding;
    }

    /// <summary>Binds the same object to another type, too.</summary>
    public DiBindingChain<T> And<T2>() => And(typeof(T2));

    public DiBindingChain<T> And(Type type) => AndBindWithId(type, id: null);

    public DiBindingChain<T> AndBindWithId<T2>(object id) => AndBindWithId(typeof(T2), id);

    public DiBindingChain<T> AndBindWithId(Type type, object? id)
    {
        container.Bind(binding, type, id);
        return this;
    }

    public DiBindingChain<T> AndCollection<T2>() => AndCollection(typeof(T2));

    public DiBindingChain<T> AndCollection(Type type)
    {
        container.BindCollection(binding, type);
        return this;
    }

    /// <summary>Postpones the object's creation until its first request.</summary>
    public DiBindingChain<T> Lazy()
    {
        binding.Lazy = true;
        return this;
    }

    /// <summary>Makes the container create a new object for each request.</summary>
    public DiBindingChain<T> NotSingle()
    {
        if (binding.Injected)
            throw new InvalidOperationException(
                "NotSingle() can not be assigned after the binding has been already installed / resolved.");
        binding.Lazy = true;
        binding.NotSingle = true;
        return this;
    }

    /// <summary>Sets the type to construct.</summary>
    public DiBindingChain<T> From<C>()
    {
        if (binding.Injected)
            throw new InvalidOperationException(
                $"From<{typeof(C).FullName}>() can not be set after the binding has been already installed / resolved.");
        binding.Type = typeof(C);
        return this;
    }

    /// <summary>Uses an existing object, which the container doesn't inject.</summary>
    public DiBindingChain<T> FromInstance<C>(C obj)
    {
        binding.SetInstance(obj!, needsInjecting: false);
        return this;
    }

    public DiBindingChain<T> FromInstanceInjected<C>(C obj)
    {
        binding.SetInstance(obj!, needsInjecting: true);
        return this;
    }

    /// <summary>Uses a callback, which creates the object at its first request. The container doesn't inject it.</summary>
    public DiBindingChain<T> FromMethod(Func<DiContainer, T> callback)
    {
        ArgumentNullException.ThrowIfNull(callback);
        return From((resolving, _, _) => callback(resolving), needsInjecting: false);
    }

    public DiBindingChain<T> FromMethodInjected(Func<DiContainer, T> callback)
    {
        ArgumentNullException.ThrowIfNull(callback);
        return From((resolving, _, _) => callback(resolving), needsInjecting: true);
    }

    public DiBindingChain<T> FromObjectMethodInjected(Func<DiContainer, object> callback)
    {
        ArgumentNullException.ThrowIfNull(callback);
        return From((resolving, _, _) => callback(resolving), needsInjecting: true);
    }

    /// <summary>Binds the type to null, so that objects that depend on it can still be injected.</summary>
    public DiBindingChain<T> FromNull()
    {
        binding.Type = null;
        binding.Instance = null;
        binding.Injected = true;
        return this;
    }

    internal DiBindingChain<T> From(DiFactory factory, bool needsInjecting)
    {
        binding.SetMethod(factory, needsInjecting);
        return this;
    }
}
