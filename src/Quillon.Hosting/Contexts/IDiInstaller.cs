namespace Quillon.Hosting.Contexts;

/// <summary>Adds bindings to a context's container. Before that, the installer itself is injected from the existing bindings.</summary>
public interface IDiInstaller
{
    void InstallTo(DiVantorContainer container);
}

/// <summary>An installer that is a component of an object template.</summary>
public abstract class DiVantorInstaller : Component, IDiInstaller
{
    public abstract void InstallTo(DiVantorContainer container);
}

/// <summary>An installer that adds nothing, unless a subclass overrides its method.</summary>
public class DiInstaller : IDiInstaller
{
    public virtual void InstallTo(DiVantorContainer container) { }
}

public sealed class DiInstallerCallback(Action<DiVantorContainer>? callback = null) : IDiInstaller
{
    public Action<DiVantorContainer>? Callback = callback;

    public void InstallTo(DiVantorContainer container) => Callback?.Invoke(container);
}

/// <summary>Provides the parent container of a context in a scene.</summary>
public abstract class ParentDiContainerResource : Component
{
    public abstract DiContainer GetParentContainer();
}
