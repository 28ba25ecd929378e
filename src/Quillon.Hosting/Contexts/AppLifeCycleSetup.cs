using Vantor.Templates;

namespace Quillon.Hosting.Contexts;

/// <summary>Determines the installers of the game's contexts. It is loaded from a template of its own.</summary>
public sealed class AppLifeCycleSetup : Component
{
    public const string RESOURCE_NAME = "AppLifecycleSetup";

    static AppLifeCycleSetup? resourceInstance;

    [Authored] public DiVantorInstaller? BootstrapInstaller = null;
    [Authored] public DiVantorInstaller? AppInstaller = null;
    /// <summary>The installer for each session.</summary>
    [Authored] public DiVantorInstaller? SessionInstaller = null;
    /// <summary>The installer for each game scene.</summary>
    [Authored] public DiVantorInstaller? SharedSceneInstaller = null;

    /// <summary>The setup, which is loaded at the first access unless another one was assigned before.</summary>
    public static AppLifeCycleSetup ResourceInstance
    {
        get => resourceInstance ? resourceInstance : resourceInstance = Load();
        set => resourceInstance = value;
    }

    internal static List<IDiInstaller> ListOf(params ReadOnlySpan<IDiInstaller?> installers)
    {
        List<IDiInstaller> given = [];
        foreach (var installer in installers)
            if (installer.Exists())
                given.Add(installer);
        return given;
    }

    internal static void CheckServesMany(DiVantorInstaller? installer, string field)
    {
        if (installer && installer is not IMultipleInjectable)
            EngineLog.Error($"{nameof(AppLifeCycleSetup)}.{field} \"{installer.GetType().FullName}\" "
                + $"must implement {typeof(IMultipleInjectable).FullName}");
    }

    static AppLifeCycleSetup Load()
    {
        var holder = Assets.Has<Template>(RESOURCE_NAME) ? Template.Need(RESOURCE_NAME).Instantiate() : new SceneObject(RESOURCE_NAME);
        holder.Persistent = true;
        if (holder.TryGet(out AppLifeCycleSetup? setup)) return setup;
        EngineLog.Error($"No {nameof(AppLifeCycleSetup)} in the template \"{RESOURCE_NAME}\": all contexts stay empty.");
        return holder.Add<AppLifeCycleSetup>();
    }
}
