namespace Kestrine.Rules.Execution;

/// <summary>Adds bindings to the container of a context.</summary>
public interface IMorvicDiBindingsRegistra
{
    void Register(IMorvicDiBindings container, MorvicContext context);
}
