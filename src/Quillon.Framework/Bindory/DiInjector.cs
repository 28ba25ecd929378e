/*
 * Forwards work to the container that injected it; CreateInstance also passes the new object
 * through Inject, so its members are filled after construction.
 */
namespace Quillon.Framework.Bindory;

/// <summary>Injects and constructs objects for a container.</summary>
public sealed class DiInjector
{
    [Inject] readonly DiContainer container = null!;

    public T Inject<T>(T obj)
    {
        container.Inject(obj);
        return obj;
    }

    public T CreateInstance<T>() => (T)CreateInstance(typeof(T));

    public object CreateInstance(Type type) => Inject(DiTypeInjector.CreateInstance(container, type));
}
