namespace Quillon.Framework.Bindory;

/// <summary>Determines which binding is kept when a container takes over another one's bindings, and both bind the same type.</summary>
public enum DiLinkBindingConflictStrategy { Throw = 0, KeepOriginal = 1, TakeOther = 2 }

/// <summary>
/// Creates the objects of an open generic type. <see cref="Create"/> is called with the closed type that was requested. If it returns null,
/// the parent container resolves this type.
/// </summary>
public interface DiObjectFactory
{
    object? Create(DiContainer container, Type type);
}

/// <summary>
/// Creates services, injects their dependencies, and returns them by type. Types that aren't bound here are requested from the parent
/// container. An object is always created and injected by the container that binds it. Not thread-safe.
/// </summary>
public class DiContainer
{
    const int DeepestResolve = 100;

    readonly Dictionary<Type, DiBindings> bindingsByType = [];
    readonly DiLifecycle lifecycle;
    int resolvingDepth;

    public string Name = "";
    public DiSettings Settings;

    public DiContainer(DiContainer? parent = null, DiSettings? settings = null)
    {
        Parent = parent;
        Settings = settings ?? parent?.Settings ?? DiSettings.Default;
        lifecycle = new DiLifecycle(this);
        Bind<DiContainer>().FromInstance(this);
        Bind<DiInjector>().Lazy();
        Bind<IDiInitializer>().And<IDiDestroyer>().FromInstance(lifecycle);
    }

    public DiContainer? Parent { get; }
    public bool HasInitialized { get; private set; }
    public bool HasDestroyed { get; private set; }

    /// <summary>The bindings by type, for diagnostics.</summary>
    internal IReadOnlyDictionary<Type, DiBindings> Debugging_BindingsByType => bindingsByType;
    internal DiLifecycle Lifecycle => lifecycle;
    internal string DebugName => Name != "" ? Name : $"{GetType().FullName}:{GetHashCode()}";

    /// <summary>Binds a type. Without further options, its object is created and injected when the container is initialised.</summary>
    public DiBindingChain<T> Bind<T>() => BindWithId<T>(id: null);

    public DiBindingChain<T> BindWithId<T>(object? id)
    {
        DiBinding binding = new(typeof(T));
        Bind(binding, typeof(T), id);
        return new DiBindingChain<T>(this, binding);
    }

    public DiBindingChain<TContract> Bind<TContract, TConcrete>(object? id = null) => BindWithId<TContract>(id).From<TConcrete>();

    /// <summary>Adds an object to the array that is resolved for <c>T[]</c>.</summary>
    public DiBindingChain<T> BindCollection<T>()
    {
        DiBinding binding = new(typeof(T));
        BindCollection(binding, typeof(T));
        return new DiBindingChain<T>(this, binding);
    }

    /// <summary>Binds an open generic type to the factory that creates its objects.</summary>
    public void Bind(Type type, DiObjectFactory factory)
    {
        DiBinding binding = new(type) { Lazy = true, NotSingle = true };
        binding.SetMethod((container, requested, _) => factory.Create(container, requested!), needsInjecting: true);
        Bind(binding, type, toId: null);
    }

    /// <summary>
    /// Removes a binding of this container, but none of its parents'. An object that the binding has already created isn't destroyed.
    /// </summary>
    public bool UnBind<T>(object? id = null) => bindingsByType.TryGetValue(typeof(T), out var bindings) && bindings.Remove(id);

    /// <summary>Replaces this container's binding for the type.</summary>
    public DiBindingChain<T> Rebind<T>()
    {
        UnBind<T>();
        return Bind<T>();
    }

    /// <summary>Adds another container's bindings to this one. Both then use the same objects.</summary>
    public void LinkBindingsFrom(DiContainer other, DiLinkBindingConflictStrategy strategy)
    {
        foreach ((var type, var theirs) in other.bindingsByType)
            if (!bindingsByType.TryAdd(type, theirs))
                bindingsByType[type].LinkFrom(theirs, strategy);
    }

    /// <summary>Returns the object bound to the type, or null.</summary>
    public T? Resolve<T>(object? id = null) => Resolve(typeof(T), id) is T found ? found : default;

    public object? Resolve(Type type, object? id = null)
    {
        if (resolvingDepth > DeepestResolve)
            throw new BindingFailureException(
                $"Possible infinite dependency issue detected while resolving {type.FullName}" +
                " (or game have thrown a lot of other exceptions from within Inject method/constructors.)");

        if (bindingsByType.TryGetValue(type, out var bindings))
        {
            if (bindings.Get(id) is { } binding) return GetObjFrom(binding, type);
        }
        else if (id == null && type.IsArray)
        {
            var elementType = type.GetElementType()!;
            if (bindingsByType.TryGetValue(elementType, out bindings) && bindings.Collections.Count > 0)
                return CollectionOf(elementType, bindings.Collections);
        }
        else if (type.IsConstructedGenericType && bindingsByType.TryGetValue(type.GetGenericTypeDefinition(), out bindings))
        {
            if (bindings.Get(id) is { } binding && GetObjFrom(binding, type) is { } made) return made;
        }

        return Parent?.Resolve(type, id);
    }

    /// <summary>Whether this container or an ancestor binds exactly this type.</summary>
    public bool BindingExists(Type type, object? id = null) =>
        bindingsByType.TryGetValue(type, out var bindings) && bindings.Get(id) != null || Parent?.BindingExists(type, id) == true;

    /// <summary>Injects those members of an existing object that are marked with <see cref="InjectAttribute"/>.</summary>
    public virtual void Inject(object? target) => DiTypeInjector.InjectUsing(this, target);

    /// <summary>Creates all objects whose bindings aren't lazy. Bindings that are added later count as lazy.</summary>
    public void Initialize()
    {
        if (HasInitialized)
            throw new InvalidOperationException(DebugName + " has already initialized.");
        foreach (var binding in bindingsByType.Values.SelectMany(bindings => bindings.Singles))
            if (!binding.Injected && !binding.NotSingle && !binding.Lazy)
                GetObjFrom(binding, requestedType: null);
        HasInitialized = true;
        lifecycle.Initialize();
    }

    /// <summary>Ends the container, and notifies every <see cref="IDiDestroyedHandler"/> that was injected or added.</summary>
    public void Destroy()
    {
        if (!HasInitialized)
            throw new InvalidOperationException(DebugName + " has not initialized yet.");
        if (HasDestroyed)
            throw new InvalidOperationException(DebugName + " has already destroyed.");
        Abandon();
    }

    /// <summary>Destroys a container in any state. Even if its installation failed, it may contain objects that must be notified.</summary>
    internal void Abandon()
    {
        HasDestroyed = true;
        lifecycle.Destroy();
    }

    internal void Bind(DiBinding binding, Type toType, object? toId) => BindingsOf(toType).Add(binding, toId);

    internal void BindCollection(DiBinding binding, Type toType)
    {
        if (!toType.IsAssignableFrom(binding.Type))
            throw new BindingFailureException(
                $"Can not bind collection as {binding.Type?.FullName} does not implement {toType.FullName}");
        BindingsOf(toType).Collections.Add(binding);
    }

    /// <summary>
    /// Constructs an object. Overrides that create a component must call <paramref name="made"/> before its OnCreated: this injects the
    /// component.
    /// </summary>
    protected virtual object CreateInstance(Type type, Action<object> made) => DiTypeInjector.CreateInstance(this, type);

    DiBindings BindingsOf(Type type)
    {
        if (!bindingsByType.TryGetValue(type, out var bindings))
            bindingsByType[type] = bindings = new DiBindings(type);
        return bindings;
    }

    Array CollectionOf(Type elementType, List<DiBinding> bindings)
    {
        var collection = Array.CreateInstance(elementType, bindings.Count);
        for (var i = 0; i < bindings.Count; i++)
            collection.SetValue(GetObjFrom(bindings[i], elementType), i);
        return collection;
    }

    object? GetObjFrom(DiBinding binding, Type? requestedType)
    {
        if (binding.Instance != null && binding.Injected) return binding.Instance;

        var isReady = binding.Instance != null;
        var wasInjected = binding.Injected;
        resolvingDepth++;
        try
        {
            if (!isReady) return Create(binding, requestedType);
            Adopt(binding, binding.Instance!);
            return binding.Instance;
        }
        catch
        {
            // After a failure, the object must not be resolved later as if it had been injected.
            binding.Injected = wasInjected;
            if (!isReady)
                binding.Instance = null;
            throw;
        }
        finally
        {
            resolvingDepth--;
        }
    }

    object? Create(DiBinding binding, Type? requestedType)
    {
        var adopted = false;
        void Made(object made)
        {
            if (adopted) return;
            adopted = true;
            // The requested type is null only during the container's initialisation.
            if (requestedType == null && binding.Instance != null)
                throw new BindingFailureException(
                    $"Circular dependency issue detected while resolving {made.GetType().FullName}" +
                    " - most likely a constructor dependency depends on the object being constructed.");
            Adopt(binding, made);
        }

        object? obj = null;
        if (binding.Callback != null)
        {
            obj = binding.Callback(this, requestedType, Made);
            if (obj == null && binding.Type is not { IsGenericTypeDefinition: true })
                throw new InvalidOperationException(
                    $"FromMethod(...) callback binding of {binding.Type?.FullName} returned null, callback: {binding.Callback.Method}");
        }
        else if (binding.Type != null)
            obj = CreateInstance(binding.Type, Made);
        if (obj != null)
            Made(obj);
        return obj;
    }

    /// <summary>Stores the object before it is injected, so that its dependencies can depend on it, too.</summary>
    void Adopt(DiBinding binding, object obj)
    {
        var needsInjecting = !binding.Injected;
        if (!binding.NotSingle)
        {
            binding.Instance = obj;
            binding.Injected = true;
        }
        if (needsInjecting)
            Inject(obj);
    }
}
