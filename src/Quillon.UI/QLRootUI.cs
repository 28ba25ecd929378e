namespace Quillon.UI;

/// <summary>Creates the objects on a layer from templates. Replaced if they need dependency injection.</summary>
public interface IUIFactory
{
    SceneObject Instantiate(SceneObject template, SceneObject parent);
}

public sealed class DefaultUIFactory : IUIFactory
{
    public SceneObject Instantiate(SceneObject template, SceneObject parent) => template.Instantiate(parent);
}

/// <summary>
/// Lies on a canvas and gives it layers for huds, dialogs and transitions. It outlives scenes; what lies on its layers doesn't.
/// </summary>
public class QLRootUI : Component
{
    public const int SortOrder_BottomLayer = -2000, SortOrder_HudLayer = -1000, SortOrder_DialogLayer = 1000,
        SortOrder_TransitionLayer = 2000;

    readonly List<UIRect> layers = [];

    /// <summary>The last root that was created.</summary>
    public static QLRootUI? InternalInstance { get; private set; }

    [Authored] public EventDispatcher? EventSystem { get; set; }
    public Canvas Canvas { get; private set; } = null!;
    public UIRect CanvasRect => Rect;
    public UIRect BottomLayer { get; private set; } = null!;
    public UIRect HudLayer { get; private set; } = null!;
    public UIRect DialogLayer { get; private set; } = null!;
    public UIRect TransitionLayer { get; private set; } = null!;
    public QLUIScreenConfig? CurrentScreenConfig { get; private set; }
    public IUIFactory UIFactory { get; set; } = new DefaultUIFactory();
    public virtual QLUIDialogs Dialogs { get; set; } = null!;
    public virtual QLUITransitions Transitions { get; set; } = null!;

    protected override void OnCreated()
    {
        InternalInstance = this;
        InteractionLocker = new(() => SetInput(false), () => SetInput(true));
        Canvas = Get<Canvas>()!;
        if (!Object.Parent) Object.Persistent = true;
        CreateLayers();
        if (!EventSystem) EventSystem = GetInChildren<EventDispatcher>(true);
        if (!EventSystem) EngineLog.Error("RooUI is missing reference to EventSystem.");
        Dialogs = Get<QLUIDialogs>() is { } dialogs && dialogs ? dialogs : Object.Add<QLUIDialogs>();
        Transitions = Get<QLUITransitions>() is { } transitions && transitions ? transitions : Object.Add<QLUITransitions>();
    }

    protected override void OnStarted() => Scenes.Unloading += OnSceneUnloaded;
    protected override void OnDestroyed() => Scenes.Unloading -= OnSceneUnloaded;

    void SetInput(bool on)
    {
        if (EventSystem) EventSystem.Enabled = on;
    }

    protected virtual void CreateLayers()
    {
        BottomLayer = CreateLayer("Bottom", Object, SortOrder_BottomLayer, false);
        HudLayer = CreateLayer("Huds", Object, SortOrder_HudLayer, true);
        DialogLayer = CreateLayer("Dialogs", Object, SortOrder_DialogLayer, true);
        TransitionLayer = CreateLayer("Transition", Object, SortOrder_TransitionLayer, false);
        QLUIOrdering.ApplyOrdering(Object);
    }

    protected UIRect CreateLayer(string name, SceneObject parent, int sortOrder, bool isInSafeRegion)
    {
        var layer = new SceneObject(name, parent).Add<UIRect>();
        layer.StretchToParent();
        if (sortOrder != 0) layer.Object.Add<QLUIOrdering>().UISortOrder = sortOrder;
        if (isInSafeRegion) layer.Object.Add<QLUISafeRegionConstrain>();
        layers.Add(layer);
        return layer;
    }

    // Templates

    public virtual SceneObject? AddPrefabToUnderlay(SceneObject? template) => AddPrefabToLayer(template, BottomLayer);
    public virtual T? AddPrefabToUnderlay<T>(T? template) where T : Component => AddPrefabToLayer(template, BottomLayer);
    public virtual SceneObject? AddPrefabToHud(SceneObject? template) => AddPrefabToLayer(template, HudLayer);
    public virtual T? AddPrefabToHud<T>(T? template) where T : Component => AddPrefabToLayer(template, HudLayer);
    public virtual SceneObject? AddPrefabToLayer(SceneObject? template, UIRect layer) => AddPrefabToLayer(template, layer, UIFactory);
    public static SceneObject? AddPrefabToLayer(SceneObject? template, UIRect layer, IUIFactory factory) =>
        template ? factory.Instantiate(template, layer.Object) : null;
    /// <summary>Returns the component of that type on the copy.</summary>
    public virtual T? AddPrefabToLayer<T>(T? template, UIRect layer) where T : Component =>
        template && AddPrefabToLayer(template.Object, layer) is { } added && added ? added.Get<T>() : null;
    public static T? AddPrefabToLayer<T>(T? template, UIRect layer, IUIFactory factory) where T : Component =>
        template && AddPrefabToLayer(template.Object, layer, factory) is { } added && added ? added.Get<T>() : null;
    public virtual SceneObject? AddDialogPrefab(SceneObject? template) => Dialogs.AddDialogPrefab(template);
    public virtual T? AddDialogPrefab<T>(T? template) where T : Component => Dialogs.AddDialogPrefab(template);

    /// <summary>Removes what lies on the layers together with the scene, except objects that are marked to stay.</summary>
    protected virtual void OnSceneUnloaded(Scene scene) => RemoveLayerElements(keepScenePersisted: true);

    public virtual void RemoveLayerElements(bool keepScenePersisted)
    {
        foreach (var layer in new[] { BottomLayer, HudLayer, DialogLayer, TransitionLayer }) RemoveChildren(layer, keepScenePersisted);
    }

    protected virtual void RemoveChildren(UIRect layer, bool keepScenePersisted)
    {
        var children = layer.Object.Children;
        for (var i = children.Count - 1; i >= 0; i--)
            if (!keepScenePersisted || !children[i].Get<QLUISceneLoadPersisted>()) children[i].Destroy();
    }

    // The screen

    /// <summary>Applies the first configuration for the screen's current orientation.</summary>
    public void SetScreenConfig(QLUIScreenConfig[]? configs)
    {
        var orientation = QLUIScreenConfig.CurrentOrientation;
        if (Array.Find(configs ?? [], c => c.ScreenOrientations.Contains(orientation)) is not { } config) return;
        foreach (var layer in layers)
        {
            if (layer.Get<QLUISafeRegionConstrain>() is { } constrain && constrain) constrain.ApplyOffset(config.Offset);
        }
        if (Get<CanvasScaler>() is { } scaler && scaler) scaler.Match = config.ScalerMatchWidthOrHeight;
        CurrentScreenConfig = config;
    }

    public virtual void SetDebugVisible(bool visible) => Canvas.Enabled = visible;

    /// <summary>Relative to the canvas's middle.</summary>
    public Vector2 ViewportToAnchorPosition(Vector2 viewport) => (viewport - new Vector2(0.5f)) * CanvasRect.Area.Size;

    public Vector2 WorldToScreenAnchor(Vector3 worldPoint, Camera? camera)
    {
        if (!camera) return Vector2.Zero;
        var at = camera.WorldToViewport(worldPoint);
        return ViewportToAnchorPosition(new(at.X, at.Y));
    }

    public static Vector3 WorldToScreenPoint(Vector3 worldPoint, Camera camera) => camera.WorldToScreen(worldPoint);
    /// <summary>No camera draws the UI: its world is the screen, in pixels.</summary>
    public static Vector3 ScreenToUIWorldPosition(Vector2 screenPoint) => new(screenPoint, 0);

    // Input

    public QLLocker InteractionLocker { get; private set; } = null!;
    public bool InteractionLocked => !InteractionLocker.Unlocked;
    /// <summary>Nothing answers to touches until every token is released.</summary>
    public QLLocker.LockToken LockInteraction() => InteractionLocker.Retain();

    public virtual bool HasInputActivity(bool ignorePassthrough)
    {
        if (!EventSystem || EventSystem.Selected is not { } selected || !selected) return false;
        return !ignorePassthrough || !selected.GetInParents<QLUITouchPassthrough>(true);
    }
}
