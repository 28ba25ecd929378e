using System.Collections;
using System.Reflection;

namespace Kestrine.Game.UI.Screens;

/// <summary>
/// The services and screens that a feature adds to the session, the menus or a play. Each feature's folder registers its subclass, as in
/// [assembly: Feature&lt;ShopFeature&gt;], so that there is no list of all features.
/// </summary>
public abstract class Feature
{
    /// <summary>Binds services for the whole run of the game, before there is a session.</summary>
    public virtual void BindApp(DiVantorContainer container) { }
    public virtual void BindSession(DiVantorContainer container) { }
    public virtual void BindFrontend(DiVantorContainer container) { }
    public virtual void BindPlay(DiVantorContainer container) { }

    /// <param name="templates">The screens' templates that the configuration names.</param>
    public virtual void AddSessionScreens(ContextScreens screens, UIConfigScreens templates) { }
    public virtual void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates) { }
    public virtual void AddPlayScreens(ContextScreens screens, UIConfigScreens templates) { }

    /// <summary>Opens the feature's replacement for the home screen. Null if it has none.</summary>
    public virtual IEnumerator? OpenInsteadOfHome(DiContainer frontend) => null;

    /// <summary>Creates the features that the assemblies announce, sorted by name so that the order is the same on every machine.</summary>
    public static IReadOnlyList<Feature> AllOf(params IEnumerable<Assembly> assemblies) =>
        [.. assemblies.SelectMany(static assembly => assembly.GetCustomAttributes<FeatureAttribute>())
            .Select(static announced => announced.Create())
            .OrderBy(static feature => feature.GetType().Name, StringComparer.Ordinal)];
}

public abstract class FeatureAttribute : Attribute
{
    internal abstract Feature Create();
}

[AttributeUsage(AttributeTargets.Assembly, AllowMultiple = true)]
public sealed class FeatureAttribute<T> : FeatureAttribute where T : Feature, new()
{
    internal override Feature Create() => new T();
}

public static class SignalBindings
{
    /// <summary>Binds a signal unless it is bound already, since several features may listen to the same one.</summary>
    public static void BindSignal<T>(this DiVantorContainer container)
    {
        if (!container.BindingExists(typeof(Signal<T>))) container.Bind<Signal<T>>();
    }
}
