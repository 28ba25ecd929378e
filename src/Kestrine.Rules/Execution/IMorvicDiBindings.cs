namespace Kestrine.Rules.Execution;

/// <summary>Where the rules say what their container holds.</summary>
public interface IMorvicDiBindings
{
    void Bind<TConcrete>() where TConcrete : class;
    /// <summary>An object of its own, even where the concrete type is bound as well.</summary>
    void Bind<TInterface, TConcrete>() where TInterface : class where TConcrete : class, TInterface;
    /// <summary>One object that answers to both names.</summary>
    void BindBoth<TInterface, TConcrete>() where TInterface : class where TConcrete : class, TInterface;
    void BindInstance<TInterface>(TInterface instance) where TInterface : class;
    /// <summary>In place of what was bound before.</summary>
    void RebindInstance<TInterface>(TInterface instance) where TInterface : class;
    /// <summary>The container behind the bindings.</summary>
    object GetUnderlyingDiImplementation();
}
