namespace Quillon.Framework.Bindory;

/// <summary>All bindings of a container for one type.</summary>
sealed class DiBindings(Type type)
{
    readonly List<(object Id, DiBinding Binding)> ids = [];

    public DiBinding? Main { get; private set; }

    /// <summary>The bindings whose objects are returned together when an array of the type is resolved.</summary>
    public List<DiBinding> Collections { get; } = [];

    public IEnumerable<DiBinding> Singles => (Main == null ? [] : new[] { Main }).Concat(ids.Select(entry => entry.Binding));

    // This is called whenever something is resolved, so it must not allocate a closure.
    public DiBinding? Get(object? id)
    {
        if (id == null) return Main;
        foreach ((var known, var binding) in ids)
            if (known.Equals(id)) return binding;
        return null;
    }

    public void Add(DiBinding binding, object? toId)
    {
        if (Get(toId) != null)
        {
            var known = toId == null
                ? $"Type already binded [{type.FullName}]"
                : $"Type with id already binded [{type.FullName} id: {toId}]";
            throw new BindingFailureException($"{known} if you want multiple things being binded use BindCollection()");
        }
        if (toId == null)
            Main = binding;
        else
            ids.Add((toId, binding));
    }

    public bool Remove(object? id)
    {
        if (id != null) return ids.RemoveAll(entry => entry.Id.Equals(id)) > 0;
        var found = Main != null;
        Main = null;
        return found;
    }

    /// <summary>Takes over the other container's binding, but not its collection. Bindings with ids aren't supported.</summary>
    public void LinkFrom(DiBindings other, DiLinkBindingConflictStrategy strategy)
    {
        if (other.Main != null)
        {
            if (Main != null && strategy == DiLinkBindingConflictStrategy.Throw)
                throw new BindingFailureException($"Link binding failure: type already binded [{Main.Type?.FullName}]");
            if (Main == null || strategy == DiLinkBindingConflictStrategy.TakeOther)
                Main = other.Main;
        }
        if (other.ids.Count > 0)
            throw new NotSupportedException("Merging types with ids is not supported.");
    }
}
