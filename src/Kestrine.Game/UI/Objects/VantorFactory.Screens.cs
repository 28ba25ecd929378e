/*
 * Puts screens and dialogs on the layers of the game canvas, by three routes: loaded from an asset
 * and copied when the load answers, copied at once from a template in memory, or taken from the
 * scene itself. On each route the object is registered with the canvas before Initialise, and the
 * callback comes last. Dialogs and copies of in-memory templates are left inactive, while scene
 * screens are activated and get OnLoaded. Reading Canvas throws as long as there is no canvas.
 */
using System.Collections;
using Kestrine.Game.Delivery.Bundles;
using Kestrine.Game.UI.Loading;

namespace Kestrine.Game.UI.Objects;

// Screens and dialogs on their layers
partial class VantorFactory
{
    /// <summary>Seconds that a download may take before its progress is shown.</summary>
    const double SilentSeconds = 0.5;

    public void InstantiateUIDialog<T>(VantorAsset? asset, Action<T?>? callback = null) where T : UIDialog
    {
        if (asset is null)
        {
            Logger.ErrorCh(Loading, 0, "Failed to load dialog of type ", typeof(T), " because the asset is null.");
            callback?.Invoke(null);
            return;
        }

        var inputLock = eventBus.LockInteraction("InstantiateUIDialog");
        var isAwaited = true;
        // The lambda captures the variable, not its value, so the coroutine notices when the load
        // has answered or the context has ended. An asset without a bundle, or with one that is
        // already downloaded, gets no progress screen.
        if (asset.bundle is { } bundle && !assetsLoader.AssetBundleManager.HasAssetBundleBeenDownloaded(bundle, true))
            coroutineRunner.StartCoroutine(ShowDownload(bundle, () => isAwaited && Alive));

        InstantiateFromVantorAssetAsync<T>(asset, dialog =>
        {
            // Ends ShowDownload. If the load answers after 0.3 seconds, SilentSeconds hasn't
            // passed and no progress screen is made; after 2 seconds, the one on display is
            // closed.
            isAwaited = false;
            // Released on success and failure alike, and before Initialise and the callback, so an
            // exception in either can't keep the input locked.
            inputLock.Dispose();

            if (dialog)
            {
                Canvas.AddDialog(dialog);
                dialog.Object.Active = false;
                dialog.Initialise();
            }
            else
                ReportMissing<T>("dialog", asset);
            callback?.Invoke(dialog);
        }, Canvas.DialogLayer.Object);
    }

    /// <summary>Shows the download of a dialog if it takes long, since nothing can be pressed meanwhile.</summary>
    IEnumerator ShowDownload(VantorAssetBundle bundle, Func<bool> isAwaited)
    {
        yield return new WaitSeconds(SilentSeconds);
        if (!isAwaited()) yield break;

        var screen = InstantiateFromPrefab<BundleLoadingScreen>(
            Assets.Load<Template>("loading/bundles")!.Original, Canvas.DialogLayer.Object)!;
        // The bundles that this one depends on count, too: with 4 in the list and 3 of them
        // downloaded, the screen is given 3 of 4.
        var needed = AssetBundleManager.WithDependencies(bundle, true);
        screen.Initialise(needed.Count);
        screen.TransitionIn();

        // Close doesn't end the loop, which runs until the screen no longer exists. SetComplete
        // and Close can therefore be called in several frames in a row.
        while (screen)
        {
            var arrived = needed.Count(one => assetsLoader.AssetBundleManager.HasAssetBundleBeenDownloaded(one, false));
            screen.SetProgress(arrived);
            if (arrived == needed.Count) screen.SetComplete();
            if (!isAwaited()) screen.Close();
            yield return null;
        }
    }

    /// <summary>Shows a dialog, and waits until it is closed or destroyed. Ends at once if the dialog can't be loaded.</summary>
    public IEnumerator ShowUIDialog<T>(VantorAsset? asset, Action<T>? setup = null) where T : UIDialog
    {
        // Set before the request, because the callback can run inside it: a null asset is answered
        // at once, isOpen becomes false, and the coroutine ends without waiting a frame.
        var isOpen = true;
        InstantiateUIDialog<T>(asset, dialog =>
        {
            isOpen = dialog;
            if (!dialog) return;
            // The wait below depends on this: the dialog has to be destroyed when it leaves, since
            // a dialog that was only hidden would keep isOpen true.
            dialog.SetDestroyOnTransitionOut(true);
            dialog.OnScreenDestroy += _ => isOpen = false;
            setup?.Invoke(dialog);
            dialog.Enter();
        });
        while (isOpen) yield return null;
    }

    public void InstantiateUIScreen<T>(VantorAsset? asset, ScreenLayer layer, Action<T?>? callback = null) where T : UIScreen =>
        InstantiateUIScreen(asset, GetLayer(layer), callback);

    public void InstantiateUIScreen<T>(VantorAsset? asset, UIRect layer, Action<T?>? callback = null) where T : UIScreen =>
        InstantiateFromVantorAssetAsync<T>(asset, screen =>
        {
            if (screen)
            {
                Canvas.AddScreen(screen);
                screen.Initialise();
                screen.OnLoaded();
            }
            else
                ReportMissing<T>("screen", asset);
            callback?.Invoke(screen);
        }, layer.Object);

    /// <summary>Logs an error, unless the context has ended meanwhile.</summary>
    void ReportMissing<T>(string what, VantorAsset? asset)
    {
        // Once Alive is false, InstantiateFromVantorAssetAsync answers null without loading
        // anything, which is no error.
        if (Alive)
            Logger.ErrorCh(Loading, 0, $"Failed to load {what} of type ", typeof(T), " - ", asset?.name);
    }

    /// <summary>
    /// The template is valid only until the callback returns, so it is copied inside the callback,
    /// by the overload that takes a prefab. The screen therefore arrives inactive and without a
    /// call to OnLoaded, unlike one from InstantiateUIScreen with an asset.
    /// </summary>
    public IEnumerator InstantiateUIScreenCoroutine<T>(VantorAsset? asset, UIRect layer, Action<T?>? callback = null) where T : UIScreen =>
        LoadGameObjectAsyncCoroutine(asset, prefab =>
        {
            // The context may have ended meanwhile.
            if (Alive) InstantiateUIScreen(prefab, layer, callback);
            else callback?.Invoke(null);
        });

    public void InstantiateUIBottomScreen<T>(VantorAsset? asset, Action<T?>? callback = null) where T : UIScreen =>
        InstantiateUIScreen(asset, Canvas.BottomLayer, callback);
    public void InstantiateUIHudScreen<T>(VantorAsset? asset, Action<T?>? callback = null) where T : UIScreen =>
        InstantiateUIScreen(asset, Canvas.HudLayer, callback);
    public void InstantiateUITopScreen<T>(VantorAsset? asset, Action<T?>? callback = null) where T : UIScreen =>
        InstantiateUIScreen(asset, Canvas.TopLayer, callback);
    public void InstantiateUITransitionScreen<T>(VantorAsset? asset, Action<T?>? callback = null) where T : UIScreen =>
        InstantiateUIScreen(asset, Canvas.TransitionLayer, callback);
    public void InstantiateUITutorialScreen<T>(VantorAsset? asset, Action<T?>? callback = null) where T : UIScreen =>
        InstantiateUIScreen(asset, Canvas.TutorialLayer, callback);

    /// <summary>
    /// The layer is read as soon as this is called, so a missing canvas throws here, but the load
    /// starts only when the enumerator is first advanced.
    /// </summary>
    public IEnumerator InstantiateUIBottomScreenCoroutine<T>(VantorAsset? asset, Action<T?>? callback = null) where T : UIScreen =>
        InstantiateUIScreenCoroutine(asset, Canvas.BottomLayer, callback);
    public IEnumerator InstantiateUIHudCoroutine<T>(VantorAsset? asset, Action<T?>? callback = null) where T : UIScreen =>
        InstantiateUIScreenCoroutine(asset, Canvas.HudLayer, callback);
    public IEnumerator InstantiateUITopScreenCoroutine<T>(VantorAsset? asset, Action<T?>? callback = null) where T : UIScreen =>
        InstantiateUIScreenCoroutine(asset, Canvas.TopLayer, callback);
    public IEnumerator InstantiateUITransitionScreenCoroutine<T>(VantorAsset? asset, Action<T?>? callback = null) where T : UIScreen =>
        InstantiateUIScreenCoroutine(asset, Canvas.TransitionLayer, callback);
    public IEnumerator InstantiateUITutorialScreenCoroutine<T>(VantorAsset? asset, Action<T?>? callback = null) where T : UIScreen =>
        InstantiateUIScreenCoroutine(asset, Canvas.TutorialLayer, callback);

    /// <summary>
    /// Works synchronously: the callback runs before the method returns, and gets the same screen.
    /// A null prefab is logged by InstantiateFromPrefab, and both results are null.
    /// </summary>
    public T? InstantiateUIScreen<T>(SceneObject? prefab, UIRect layer, Action<T?>? callback = null) where T : UIScreen
    {
        var screen = InstantiateFromPrefab<T>(prefab, layer.Object);
        if (screen)
        {
            Canvas.AddScreen(screen);
            screen.Object.Active = false;
            screen.Initialise();
        }
        callback?.Invoke(screen);
        return screen;
    }

    /// <summary>Copies an element that isn't a screen to the bottom layer.</summary>
    public T? InstantiateUIBottom<T>(SceneObject? prefab) where T : Component =>
        InstantiateFromPrefab<T>(prefab, Canvas.BottomLayer.Object);
    public T? InstantiateUIHud<T>(SceneObject? prefab) where T : Component => InstantiateFromPrefab<T>(prefab, Canvas.HudLayer.Object);
    public T? InstantiateUIBottomScreen<T>(SceneObject? prefab, Action<T?>? callback = null) where T : UIScreen =>
        InstantiateUIScreen(prefab, Canvas.BottomLayer, callback);
    public T? InstantiateUITopScreen<T>(SceneObject? prefab, Action<T?>? callback = null) where T : UIScreen =>
        InstantiateUIScreen(prefab, Canvas.TopLayer, callback);
    public T? InstantiateUIHudScreen<T>(SceneObject? prefab, Action<T?>? callback = null) where T : UIScreen =>
        InstantiateUIScreen(prefab, Canvas.HudLayer, callback);
    public T? InstantiateUITransitionScreen<T>(SceneObject? prefab, Action<T?>? callback = null) where T : UIScreen =>
        InstantiateUIScreen(prefab, Canvas.TransitionLayer, callback);
    public T? InstantiateUITutorialScreen<T>(SceneObject? prefab, Action<T?>? callback = null) where T : UIScreen =>
        InstantiateUIScreen(prefab, Canvas.TutorialLayer, callback);

    /// <summary>
    /// A value that isn't listed falls back to the dialog layer. The transition and tutorial layers
    /// are never returned here, as they have methods of their own.
    /// </summary>
    public UIRect GetLayer(ScreenLayer layer) => layer switch
    {
        ScreenLayer.Top => Canvas.TopLayer,
        ScreenLayer.HUD => Canvas.HudLayer,
        ScreenLayer.Bottom => Canvas.BottomLayer,
        ScreenLayer.Debug => Canvas.DebugLayer,
        _ => Canvas.DialogLayer,
    };

    /// <summary>Uses a screen that is part of the scene, if there is one: it is moved to its layer instead of being copied.</summary>
    public bool TryInstantiateScreenFromScenePrefab(Type type, ScreenLayer layer, Action<UIScreen>? callback)
    {
        // False means that nothing was moved and the callback wasn't called, so the caller can
        // load the screen instead. A match leaves the container when it is moved: with two
        // templates of this type, the first call takes the last one, the second call the other,
        // and a third returns false.
        if (!prefabsScene || prefabsScene.FindPrefabWithComponent(type) is not { } prefab || prefab.Get(type) is not UIScreen screen)
            return false;

        // The layer argument has no effect on dialogs. They are switched off before the move, so
        // that they aren't active on the canvas before they are injected.
        if (screen is UIDialog dialog)
        {
            prefab.Active = false;
            prefab.SetParent(Canvas.DialogLayer.Object, keepWorldPlacement: false);
            dialog.Rect.Fill();
            Canvas.AddDialog(dialog);
            container.Inject(prefab);
            dialog.Initialise();
        }
        else
        {
            // The screen needs its services when it becomes active.
            container.Inject(prefab);
            prefab.SetParent(GetLayer(layer).Object, keepWorldPlacement: false);
            prefab.Active = true;
            Canvas.AddScreen(screen);
            screen.Initialise();
            screen.OnLoaded();
        }

        callback?.Invoke(screen);
        return true;
    }
}
