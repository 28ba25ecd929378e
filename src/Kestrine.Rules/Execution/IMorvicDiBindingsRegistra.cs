namespace Kestrine.Rules.Execution;

/// <summary>Adds what it knows to the bindings of a context.</summary>
public interface IMorvicDiBindingsRegistra
{
    void Register(IMorvicDiBindings container, MorvicContext context);
}
