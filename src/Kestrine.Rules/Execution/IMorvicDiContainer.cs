namespace Kestrine.Rules.Execution;

/// <summary>The container of one player's rules: a shared object of every bound type, and new ones for a single use.</summary>
public interface IMorvicDiContainer
{
    T Resolve<T>() where T : class;
    object Resolve(Type type);
    /// <summary>Injects the members that an object has marked, and returns the object.</summary>
    T Inject<T>(T obj) where T : class;
    T CreateInstance<T>() where T : class;
    object CreateInstance(Type type);
}
