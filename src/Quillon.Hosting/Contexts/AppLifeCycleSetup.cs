using Vantor.Templates;

namespace Quillon.Hosting.Contexts;

/// <summary>Says which installers fill the game's contexts. It comes from a template of its own.</summary>
public sealed class AppLifeCycleSetup : Component
{
    public const string RESOURCE_NAME = "AppLifecycleSetup";

    static AppLifeCycleSetup? resourceInstance;

    [Authored] public DiVantorInstaller? BootstrapInstaller = null;
    [Authored] public DiVantorInstaller? AppInstaller = null;
    /// <summary>Serves every session.</summary>
    [Authored] public DiVantorInstaller? SessionInstaller = null;
    /// <summary>Serves every game scene.</summary>
    [Authored] public DiVantorInstaller? SharedSceneInstaller = null;

    /// <summary>Loaded at the first access, unless another setup was assigned before.</summary>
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
