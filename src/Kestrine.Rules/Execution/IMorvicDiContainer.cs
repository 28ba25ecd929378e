namespace Kestrine.Rules.Execution;

/// <summary>
/// The dependency container for one player's rules. It creates one shared object of each bound type, and other objects for a single use.
/// </summary>
public interface IMorvicDiContainer
{
    T Resolve<T>() where T : class;
    object Resolve(Type type);
    /// <summary>Injects the members that an object has marked, and returns the object.</summary>
    T Inject<T>(T obj) where T : class;
    T CreateInstance<T>() where T : class;
    object CreateInstance(Type type);
}
