using Kestrine.Game.Delivery.Queue;

namespace Kestrine.Game.UI.Screens;

/// <summary>
/// Services that show templates on the game's canvas. The container must also provide a coroutine runner, the event bus and the
/// configuration.
/// </summary>
public static class CanvasServices
{
    public static void BindCanvas(this DiContainer container)
    {
        container.Bind<TesselAssetLoader>();
        container.Bind<NetworkMonitor>().Lazy();
        container.Bind<Signal<AppAssetBundleDownloadActiveChanged>>();
        container.Bind<AppAssetBundleQueue>().Lazy();
        container.Bind<SongAssetLoader>().Lazy();
        container.Bind<VantorAssetAssetLoader>().Lazy();

        container.Bind<EventDispatcher>().FromMethodInjected(static app =>
            Keep(Find(app, static audio => audio.EventSystem, static ui => ui.EventSystem) ?? "screens/shell/event_system")
                .Get<EventDispatcher>()!);
        container.Bind<InteractionLocker>();
        container.Bind<GameCanvas>().FromMethod(static app =>
            Keep(Find(app, static audio => audio.GameCanvas, static ui => ui.GameCanvas) ?? "screens/shell/game_canvas", app.Inject)
                .Get<GameCanvas>()!);
        container.Bind<VantorFactory>();
        container.Bind<UIBlurrer>();
    }

    /// <summary>
    /// Returns the template that the configuration names. Null if it names none, or if the template isn't on this device: then the default
    /// is used.
    /// </summary>
    static string? Find(DiContainer app, Func<AudioConfig, VantorAsset?> inAudio, Func<UIConfig, VantorAsset?> inUI)
    {
        var named = app.Resolve<ConfigHandle<AudioConfig>>() is { Data: { } audio } ? inAudio(audio) : null;
        if (named == null && app.Resolve<ConfigHandle<GameConfig>>() is { Data.UIConfig: { } ui }) named = inUI(ui);
        return named != null && Assets.Load<Template>(named.id) ? named.id : null;
    }

    static SceneObject Keep(string template, Action<SceneObject>? prepare = null)
    {
        var copy = Template.Need(template).Instantiate(prepare: prepare);
        copy.Persistent = true;
        return copy;
    }
}
