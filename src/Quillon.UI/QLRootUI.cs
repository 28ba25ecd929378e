namespace Quillon.UI;

/// <summary>Creates objects on a layer from templates. A game can replace the factory, for example to inject dependencies.</summary>
public interface IUIFactory
{
    SceneObject Instantiate(SceneObject template, SceneObject parent);
}

public sealed class DefaultUIFactory : IUIFactory
{
    public SceneObject Instantiate(SceneObject template, SceneObject parent) => template.Instantiate(parent);
}

/// <summary>
/// Adds layers for huds, dialogs and transitions to its canvas. It stays when the scene changes, but objects on its layers are removed.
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
    /// <summary>Adds a copy of a template to a layer, and returns the copy's component of that type.</summary>
    public virtual T? AddPrefabToLayer<T>(T? template, UIRect layer) where T : Component =>
        template && AddPrefabToLayer(template.Object, layer) is { } added && added ? added.Get<T>() : null;
    public static T? AddPrefabToLayer<T>(T? template, UIRect layer, IUIFactory factory) where T : Component =>
        template && AddPrefabToLayer(template.Object, layer, factory) is { } added && added ? added.Get<T>() : null;
    public virtual SceneObject? AddDialogPrefab(SceneObject? template) => Dialogs.AddDialogPrefab(template);
    public virtual T? AddDialogPrefab<T>(T? template) where T : Component => Dialogs.AddDialogPrefab(template);

    /// <summary>Clears the layers when a scene is unloaded, except for objects that are marked to stay.</summary>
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

    /// <summary>Converts fractions of the screen to a position relative to the canvas's middle.</summary>
    public Vector2 ViewportToAnchorPosition(Vector2 viewport) => (viewport - new Vector2(0.5f)) * CanvasRect.Area.Size;

    public Vector2 WorldToScreenAnchor(Vector3 worldPoint, Camera? camera)
    {
        if (!camera) return Vector2.Zero;
        var at = camera.WorldToViewport(worldPoint);
        return ViewportToAnchorPosition(new(at.X, at.Y));
    }

    public static Vector3 WorldToScreenPoint(Vector3 worldPoint, Camera camera) => camera.WorldToScreen(worldPoint);
    /// <summary>Converts a point on the screen to the UI's space, which is the same: no camera draws the UI.</summary>
    public static Vector3 ScreenToUIWorldPosition(Vector2 screenPoint) => new(screenPoint, 0);

    // Input

    public QLLocker InteractionLocker { get; private set; } = null!;
    public bool InteractionLocked => !InteractionLocker.Unlocked;
    /// <summary>Blocks all touches. They are accepted again when all tokens that this method has returned are released.</summary>
    public QLLocker.LockToken LockInteraction() => InteractionLocker.Retain();

    public virtual bool HasInputActivity(bool ignorePassthrough)
    {
        if (!EventSystem || EventSystem.Selected is not { } selected || !selected) return false;
        return !ignorePassthrough || !selected.GetInParents<QLUITouchPassthrough>(true);
    }
}
