using System.Collections;
using Quillon.UI;

namespace Kestrine.Game.UI.Screens;

/// <summary>
/// Draws the whole UI on several layers. Locks input while a screen is in transition, and keeps the layers clear of notches and rounded
/// corners.
/// </summary>
public class UICanvas : Component
{
    public const int SortOrder_BottomLayer = -2000;
    public const int SortOrder_HudLayer = -1000;
    public const int SortOrder_TopLayer = 2000;
    public const int SortOrder_DialogLayer = 2200;
    public const int SortOrder_DebugLayer = 2500;
    public const int SortOrder_TransitionLayer = 3000;

    [Inject] readonly EventBus eventBus = null!;

    [Authored] protected UIRect layerParent = null!;
    /// <summary>Makes the safe region visible for developers.</summary>
    [Authored] SceneObject? safeRegionObj = null;

    readonly List<UIScreen> screens = [];
    /// <summary>Screens in transition, once for each lock that they hold.</summary>
    readonly List<UIScreen> locking = [];
    readonly UIDialogs dialogs = new();
    readonly List<UIRect> layers = [];
    readonly List<QLUISafeRegionConstrain> safeRegionConstrains = [];
    Vector2? canvasReferenceResolution;
    Rect lastSafeArea;
    bool isChanging;

    public UIRect BottomLayer { get; private set; } = null!;
    public UIRect HudLayer { get; private set; } = null!;
    public UIRect DialogLayer { get; private set; } = null!;
    public UIRect TopLayer { get; private set; } = null!;
    public UIRect TransitionLayer { get; private set; } = null!;
    public UIRect DebugLayer { get; private set; } = null!;
    public Canvas Canvas { get; private set; } = null!;
    public CanvasScaler? CanvasScaler { get; private set; }
    public QLUIScreenConfig? CurrentScreenConfig { get; private set; }
    public IReadOnlyList<UIScreen> Screens => screens;
    public IReadOnlyList<UIRect> Layers => layers;

    protected override void OnCreated()
    {
        Canvas = Get<Canvas>()!;
        CanvasScaler = Get<CanvasScaler>();
        if (CanvasScaler)
            canvasReferenceResolution = CanvasScaler.ReferenceSize;
        layerParent.Object.SetParent(Object, keepWorldPlacement: false);
        layerParent.Fill();
        if (safeRegionObj)
            safeRegionConstrains.Add(safeRegionObj.Add<QLUISafeRegionConstrain>());
        CreateLayers();
    }

    protected override void OnStarted() => RefreshScreenConfig();

    protected virtual void CreateLayers()
    {
        BottomLayer = CreateLayer("Bottom", SortOrder_BottomLayer, true);
        HudLayer = CreateLayer("Huds", SortOrder_HudLayer, true);
        DialogLayer = CreateLayer("Dialogs", SortOrder_DialogLayer, true);
        TopLayer = CreateLayer("Top", SortOrder_TopLayer, true);
        TransitionLayer = CreateLayer("Transition", SortOrder_TransitionLayer, false);
        DebugLayer = CreateLayer("Debug", SortOrder_DebugLayer, false);
        QLUIOrdering.ApplyOrdering(layerParent.Object);
    }

    public UIRect CreateLayer(string name, int sortOrder, bool constrainedInSafeRegion)
    {
        var layer = new SceneObject(name, layerParent.Object).Add<UIRect>();
        layer.Pivot = Vector2.Zero;
        layer.Fill();
        layer.Object.Add<CanvasGroup>();
        if (sortOrder != 0)
            layer.Object.Add<QLUIOrdering>().UISortOrder = sortOrder;
        if (constrainedInSafeRegion)
            safeRegionConstrains.Add(layer.Object.Add<QLUISafeRegionConstrain>());
        layers.Add(layer);
        return layer;
    }

    // Screens

    public virtual void AddScreen(UIScreen? screen)
    {
        if (!screen) return;
        screens.Add(screen);
        screen.OnScreenTransitionBegin += BeginLock;
        screen.OnScreenTransitionEnd += EndLock;
        screen.OnScreenDestroy += Forget;
    }

    public virtual void AddDialog(UIDialog? dialog)
    {
        if (!dialog) return;
        AddScreen(dialog);
        dialog.OnDialogEnter += entered =>
        {
            entered.Object.SiblingIndex = int.MaxValue;
            dialogs.AddDialog(entered);
        };
    }

    void BeginLock(UIScreen screen)
    {
        if (!screen.ShouldLockInteractionDuringTransition) return;
        locking.Add(screen);
        eventBus.Fire(new BeginInteractionLock(screen.Name));
    }

    void EndLock(UIScreen screen)
    {
        if (locking.Remove(screen))
            eventBus.Fire(new EndInteractionLock(screen.Name));
    }

    // A screen that is destroyed during its transition never reports the end of it, so its locks are released here.
    void Forget(UIScreen screen)
    {
        screens.Remove(screen);
        while (locking.Contains(screen))
            EndLock(screen);
    }

    public bool IsScreenShowing<T>() where T : UIScreen =>
        screens.Exists(static screen => screen is T && screen && screen.State != ScreenState.Inactive);

    public bool ShowingDialogs => dialogs.DialogCount > 0;
    public bool HasActiveDialogLayerChildren => DialogLayer.Object.Children.Any(static child => child.Active);
    public bool HasOtherDialogsApartFrom(UIDialog? dialog) => dialogs.HasOtherDialogsApartFrom(dialog);
    public bool ShouldUse3dSceneForBgBlur() => dialogs.ShouldUse3dSceneForBgBlur();
    public void ClearAllDialogEntries() => dialogs.ClearAll();
    public IEnumerator CloseAllDialogs() => dialogs.CloseAllDialogs();

    public IEnumerator CloseAllHudAndDialog()
    {
        SceneObject[] closing = [TopLayer.Object, BottomLayer.Object, HudLayer.Object, DialogLayer.Object];
        return UIDialogs.CloseAll(screens.FindAll(screen => screen && Array.IndexOf(closing, screen.Object.Parent) >= 0));
    }

    protected void DestroyScreensExceptOn(UIRect layer)
    {
        foreach (var screen in screens.FindAll(screen => screen && screen.Object.Parent != layer.Object))
        {
            screens.Remove(screen);
            screen.Object.Destroy();
        }
    }

    // The shape of the screen

    protected override void OnUpdate()
    {
        // The system changes the safe area over several frames. The layout is only updated after the last change.
        var safeArea = Display.SafeArea;
        if (safeArea != lastSafeArea)
        {
            lastSafeArea = safeArea;
            isChanging = true;
        }
        else if (isChanging)
        {
            isChanging = false;
            RefreshScreenConfig();
        }
    }

    public void RefreshScreenConfig() => SetScreenConfig(GetUIConfig(Canvas));

    public QLUIScreenConfig GetUIConfig(Canvas canvas)
    {
        const float match = 0.5f;
        if (CanvasScaler && canvasReferenceResolution is { } resolution)
        {
            var insets = SafeRegions.ViewportSafeRegionInsets;
            CanvasScaler.ReferenceSize = resolution + new Vector2(
                MathF.Round(resolution.X * (insets.X + insets.Z)), MathF.Round(resolution.Y * (insets.Y + insets.W)));
            CanvasScaler.Match = match;
            // Applies the new scale at once: the insets below are in units of the canvas.
            Canvas.ForceUpdate();
        }

        var offset = SafeRegions.GetCanvasSafeRegionInsets(canvas);
        return new()
        {
            Offset = new((int)offset.X, (int)offset.Z, (int)offset.W, (int)offset.Y), ScalerMatchWidthOrHeight = match,
            ScreenOrientations = [ScreenOrientation.LandscapeLeft, ScreenOrientation.LandscapeRight, QLUIScreenConfig.CurrentOrientation],
        };
    }

    public void SetScreenConfig(QLUIScreenConfig config)
    {
        if (safeRegionObj)
            safeRegionObj.Active = true;
        foreach (var constrain in safeRegionConstrains)
            constrain.ApplyOffset(config.Offset);
        if (CanvasScaler)
            CanvasScaler.Match = config.ScalerMatchWidthOrHeight;
        CurrentScreenConfig = config;
        foreach (var part in Object.GetAllInChildren<IUIScreenConfigComponent>())
            part.ApplyScreenConfig(config);
    }

    public void ToggleSafeRegionDisplay()
    {
        if (!safeRegionObj) return;
        foreach (var child in safeRegionObj.Children)
            child.Active = !child.Active;
    }
}
