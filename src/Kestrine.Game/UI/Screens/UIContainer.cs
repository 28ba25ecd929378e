namespace Kestrine.Game.UI.Screens;

/// <summary>All declared screens by their class. Screens that are loaded also have their instance here.</summary>
public sealed class UIContainer : IDiDestroyedHandler
{
    readonly Dictionary<Type, UIContainerScreen> screens = [];

    sealed class UIContainerScreen(ScreenDefinition definition)
    {
        public readonly ScreenDefinition Definition = definition;
        public UIScreen? Screen;
    }

    /// <summary>Declares a screen. Returns false, and changes nothing, if its class is declared already.</summary>
    public bool AddScreenConfig(ScreenDefinition definition) => screens.TryAdd(definition.Type, new(definition));

    public void SetScreen(UIScreen screen)
    {
        if (screens.TryGetValue(screen.GetType(), out var entry) && entry.Definition.PersistenceType != ScreenPersistenceType.NeverPersist)
            entry.Screen = screen;
    }

    public void RemoveScreen(Type type) => screens.Remove(type);

    public UIScreen? GetScreen(Type type) => screens.TryGetValue(type, out var entry) && entry.Screen ? entry.Screen : null;
    public T? GetScreen<T>() where T : UIScreen => GetScreen(typeof(T)) as T;
    public ScreenDefinition? GetScreenDef(Type type) => screens.GetValueOrDefault(type)?.Definition;
    public ScreenDefinition? GetScreenDef<T>() where T : UIScreen => GetScreenDef(typeof(T));

    /// <summary>
    /// Sorts all screens on the given screen's layer by their layer index. Open dialogs stay above the other screens, in the order in which
    /// they were opened.
    /// </summary>
    public void SortScreensOfType(UIScreen screen)
    {
        if (GetScreenDef(screen.GetType()) is not { Layer: var layer }) return;
        foreach (var entry in screens.Values.Where(entry => entry.Definition.Layer == layer && entry.Screen)
                     .OrderByDescending(static entry => entry.Definition.LayerIndex))
            if (layer != ScreenLayer.Dialog || entry.Screen!.State == ScreenState.Inactive)
                entry.Screen!.Object.SiblingIndex = 0;
    }

    public void OnDiDestroyed()
    {
        foreach (var entry in screens.Values)
            if (entry.Screen)
                entry.Screen.Object.Destroy();
        screens.Clear();
    }
}
