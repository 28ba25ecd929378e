namespace Quillon.Hosting.Contexts;

/// <summary>Adds bindings to a context's container. It is injected before, from what is bound already.</summary>
public interface IDiInstaller
{
    void InstallTo(DiVantorContainer container);
}

/// <summary>An installer that lives on an object template.</summary>
public abstract class DiVantorInstaller : Component, IDiInstaller
{
    public abstract void InstallTo(DiVantorContainer container);
}

/// <summary>Adds nothing.</summary>
public class DiInstaller : IDiInstaller
{
    public virtual void InstallTo(DiVantorContainer container) { }
}

public sealed class DiInstallerCallback(Action<DiVantorContainer>? callback = null) : IDiInstaller
{
    public Action<DiVantorContainer>? Callback = callback;

    public void InstallTo(DiVantorContainer container) => Callback?.Invoke(container);
}

/// <summary>Tells a context that lies in a scene where its parent container is.</summary>
public abstract class ParentDiContainerResource : Component
{
    public abstract DiContainer GetParentContainer();
}
