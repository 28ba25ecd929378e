namespace Kestrine.Rules.Execution;

/// <summary>Adds bindings to the rules' container.</summary>
public interface IMorvicDiBindings
{
    void Bind<TConcrete>() where TConcrete : class;
    /// <summary>Binds the interface to an object of its own, even if the concrete type is bound as well.</summary>
    void Bind<TInterface, TConcrete>() where TInterface : class where TConcrete : class, TInterface;
    /// <summary>Binds one object to both types.</summary>
    void BindBoth<TInterface, TConcrete>() where TInterface : class where TConcrete : class, TInterface;
    void BindInstance<TInterface>(TInterface instance) where TInterface : class;
    /// <summary>Replaces an earlier binding.</summary>
    void RebindInstance<TInterface>(TInterface instance) where TInterface : class;
    /// <summary>The container behind the bindings.</summary>
    object GetUnderlyingDiImplementation();
}
