using Quillon.Serialisation;

namespace Gallery;

/// <summary>The game's canvas with the services that its templates need, and the shipped texts.</summary>
public static class CanvasFixture
{
    [System.Runtime.CompilerServices.ModuleInitializer]
    internal static void Prepare() => Config.ReadFromContent();

    public static DiContext Start(Action<DiVantorContainer>? install = null, TesselRoot? root = null)
    {
        Kestrine.Screens.Shell.GameTemplates.Register();
        var texts = new LangConfigHandle(root ?? new(), new());
        PlayerFixture.InitTexts(texts.Data);
        // Loads the configuration that names the canvas's templates.
        if (root == null) _ = new ConfigHandle<AssetsConfig>(texts.Root).Data;
        return DiContext.Create<DiContext>("Gallery", [new DiInstallerCallback(container =>
        {
            container.Bind<ICoroutineRunner>().From<BaseCoroutineRunner>();
            container.Bind<EventBus>();
            container.BindCanvas();
            container.Bind<ConfigHandle<GameConfig>>().FromInstance(new ConfigHandle<GameConfig>(texts.Root));
            install?.Invoke(container);
        })]);
    }

    /// <summary>Adds an instance of the template to the canvas's lowest layer.</summary>
    public static SceneObject Add(this DiContext context, string template) => context.Container.Resolve<VantorFactory>()!
        .InstantiateFromPrefab(Assets.Load<Template>(template)!.Original, context.Container.Resolve<GameCanvas>()!.BottomLayer.Object)!;
}
