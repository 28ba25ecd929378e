using Kestrine.Game.Delivery.Queue;

namespace Kestrine.Game.UI.Screens;

/// <summary>What shows templates on the game's canvas. It still needs a coroutine runner, the event bus and the configuration.</summary>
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
        container.Bind<EventDispatcher>().FromMethodInjected(
            _ => Keep(Config.AudioConfig.EventSystem, "screens/shell/event_system").Get<EventDispatcher>()!);
        container.Bind<InteractionLocker>();
        container.Bind<GameCanvas>().FromMethod(
            resolving => Keep(Config.AudioConfig.GameCanvas, "screens/shell/game_canvas", resolving.Inject).Get<GameCanvas>()!);
        container.Bind<VantorFactory>();
        container.Bind<UIBlurrer>();
    }

    static SceneObject Keep(VantorAsset? configured, string usual, Action<SceneObject>? prepare = null)
    {
        var copy = Assets.Load<Template>(configured?.id ?? usual)!.Instantiate(prepare: prepare);
        copy.Persistent = true;
        return copy;
    }
}
