/*
 * Chooses how objects of the game's classes are made: CreateClassFactory returns a factory that
 * uses the context's container if there is one, and one that uses Activator otherwise. Both
 * implement the same interface, so callers need not know which they hold.
 */
namespace Kestrine.Rules.Execution;

/// <summary>Creates objects of classes that the game chooses.</summary>
public interface IClassFactoryConstraint<TBaseType>
{
    T CreateInstance<T>() where T : class, TBaseType;
}

/// <summary>Creates objects through the rules' container, which injects their dependencies.</summary>
readonly record struct DiClassFactoryConstraint<TBaseType>(IMorvicDiContainer Container) : IClassFactoryConstraint<TBaseType>
{
    public T CreateInstance<T>() where T : class, TBaseType => Container.CreateInstance<T>();
}

readonly record struct ActivatorClassFactoryConstraint<TBaseType> : IClassFactoryConstraint<TBaseType>
{
    /// <summary>
    /// Nothing is injected here, so T needs a public parameterless constructor; without one,
    /// Activator throws a MissingMethodException.
    /// </summary>
    public T CreateInstance<T>() where T : class, TBaseType => Activator.CreateInstance<T>();
}

static class ClassFactoryConstraintCreator
{
    public static IClassFactoryConstraint<TBaseType> CreateClassFactory<TBaseType>(IMorvicContext context) =>
        context.DiContainer is { } container
            ? new DiClassFactoryConstraint<TBaseType>(container) : new ActivatorClassFactoryConstraint<TBaseType>();
}
