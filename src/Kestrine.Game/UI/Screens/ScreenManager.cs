using System.Collections;

namespace Kestrine.Game.UI.Screens;

/// <summary>
/// Provides screens by their class, and loads them if necessary. Callbacks are always called, with null if there is no such screen.
/// </summary>
public sealed class ScreenManager
{
    const string Channel = "UI";
    const string RequestLock = "RequestScreen";

    [Inject] readonly UIContainer uiContainer = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject(Optional = true)] readonly UIBlurrer? blurrer = null;

    readonly Dictionary<Type, ScreenToLoad> screensCurrentlyLoading = [];
    readonly HashSet<UIDialog> dialogsBeingShown = [];

    sealed class ScreenToLoad(Action<UIScreen?>? onLoaded)
    {
        public Action<UIScreen?>? OnLoaded = onLoaded;
    }

    public bool HasScreensCurrentlyLoading => screensCurrentlyLoading.Count > 0;

    public void RequestScreen<T>(Action<T?>? callback = null, bool lockInput = true) where T : UIScreen
    {
        if (uiContainer.GetScreen<T>() is { } present)
        {
            callback?.Invoke(present);
            return;
        }
        IEventBus? locked = lockInput ? eventBus : null;
        var requestLock = locked.LockInteraction(RequestLock);

        void Answer(UIScreen? loaded)
        {
            using (requestLock)
                callback?.Invoke(As<T>(loaded));
        }

        if (screensCurrentlyLoading.TryGetValue(typeof(T), out var running))
            running.OnLoaded += Answer;
        else if (uiContainer.GetScreenDef<T>() is { VantorFactory.Alive: true } definition)
            LoadScreen(definition, Answer);
        else
            Answer(null);
    }

    /// <summary>
    /// Calls back with a screen as soon as it is loaded, without locking input. The callback is skipped if the asking component is
    /// destroyed by then.
    /// </summary>
    public void UseScreen<T>(Component asking, Action<T> use) where T : UIScreen => RequestScreen<T>(screen =>
    {
        if (screen && asking) use(screen);
    }, lockInput: false);

    static T? As<T>(UIScreen? loaded) where T : UIScreen
    {
        if (loaded is null or T) return (T?)loaded;
        Logger.ErrorCh(
            Channel, 2701, "Requested prefab ", loaded.Name, " was expected to be of type ", typeof(T), " but it was actually ",
            loaded.GetType());
        return null;
    }

    public void RequestDialog<T>() where T : UIDialog => RequestDialog<T>(static _ => { });

    /// <summary>
    /// Sets up a dialog and shows it. Each class has a single instance: while that is open, another request changes nothing.
    /// </summary>
    public void RequestDialog<T>(Action<T> setup) where T : UIDialog => RequestScreen<T>(dialog =>
    {
        if (!dialog || !dialog.CanEnter()) return;
        setup(dialog);
        dialog.Enter();
    });

    public IEnumerator GetScreen<T>(Action<T?>? callback = null) where T : UIScreen
    {
        T? answer = null;
        var isAnswered = false;
        RequestScreen<T>(screen =>
        {
            answer = screen;
            isAnswered = true;
        });
        while (!isAnswered)
            yield return null;
        callback?.Invoke(answer);
    }

    /// <summary>
    /// Shows a dialog and waits until it has gone: closed by a button or the back key, destroyed with its context, or never opened at all.
    /// </summary>
    public IEnumerator ShowDialog<T>(Action<T>? setup = null) where T : UIDialog
    {
        T? dialog = null;
        // Until the dialog is loaded, nothing below it can be pressed.
        using (eventBus.LockInteraction("ShowDialog"))
        {
            yield return GetScreen<T>(loaded => dialog = loaded);
            if (dialog) yield return dialog.EnsureInitialisedCoroutine();
        }

        // Another caller may be showing the same instance, and still has to read the result from it.
        while (dialog && (!dialog.CanEnter() || dialogsBeingShown.Contains(dialog))) yield return null;
        if (!dialog) yield break;

        dialogsBeingShown.Add(dialog);
        try
        {
            setup?.Invoke(dialog);
            dialog.Enter();
            while (dialog && (dialog.IsAwaited || dialog.State != ScreenState.Inactive)) yield return null;
        }
        finally { dialogsBeingShown.Remove(dialog); }
    }

    /// <param name="own">The template of a dialog that replaces the usual one. Null for the usual one.</param>
    public IEnumerator ShowDialog<T>(VantorAsset? own, VantorFactory factory, Action<T>? setup = null) where T : UIDialog =>
        own == null ? ShowDialog(setup) : factory.ShowUIDialog(own, setup);

    public IEnumerator EnsureScreenLoaded<T>() where T : UIScreen => GetScreen<T>();

    public IEnumerator EnsureAllScreensLoaded()
    {
        while (HasScreensCurrentlyLoading)
            yield return null;
    }

    // Declaring

    public void AddScreen(ScreenDefinition definition) => AddScreens([definition]);

    /// <summary>Declares all screens, and only then loads the first one: it may request others as soon as it is created.</summary>
    public void AddScreens(IReadOnlyList<ScreenDefinition> definitions)
    {
        foreach (var definition in definitions.Where(uiContainer.AddScreenConfig).ToList())
            // Another screen may have requested this one meanwhile.
            if (definition.CreationType == ScreenCreationType.CreateWithContext && !uiContainer.GetScreen(definition.Type)
                && !screensCurrentlyLoading.ContainsKey(definition.Type))
                LoadScreen(definition);
    }

    public void RemoveScreenConfig(ScreenDefinition definition) => RemoveScreenConfig(definition.Type);

    public void RemoveScreenConfig(Type type)
    {
        DestroyScreen(type);
        uiContainer.RemoveScreen(type);
    }

    public void RemoveScreens(IReadOnlyList<ScreenDefinition> definitions)
    {
        foreach (var definition in definitions)
            RemoveScreenConfig(definition);
    }

    // Loading

    public void LoadScreen(ScreenDefinition definition, Action<UIScreen?>? callback = null)
    {
        var factory = definition.VantorFactory;
        if (factory.TryInstantiateScreenFromScenePrefab(definition.Type, definition.Layer, screen => HandleScreenLoaded(screen, callback)))
            return;
        if (definition.Asset is null)
            Logger.Error(ErrorCodes.UI,
                $"LoadScreen: asset is null for screen of type {definition.Type.FullName}. Either the prefab is new and doesn't exist in the build yet OR it is supposed to be in the prefab scene (such as MainMenu scene)");

        ScreenToLoad load = new(callback);
        screensCurrentlyLoading[definition.Type] = load;
        // Calls back in the next frame: instantiating a large screen takes a whole frame's time, and so does showing it.
        void Loaded(UIScreen? screen) => MainThread.Post(() =>
        {
            // The screen may have been destroyed and requested again meanwhile.
            if (screensCurrentlyLoading.GetValueOrDefault(definition.Type) == load)
                screensCurrentlyLoading.Remove(definition.Type);
            HandleScreenLoaded(screen, load.OnLoaded);
        });
        if (definition.Type.IsSubclassOf(typeof(UIDialog)))
            factory.InstantiateUIDialog<UIDialog>(definition.Asset, Loaded);
        else
            factory.InstantiateUIScreen<UIScreen>(definition.Asset, definition.Layer, Loaded);
    }

    public void HandleScreenLoaded(UIScreen? screen, Action<UIScreen?>? callback)
    {
        if (screen)
        {
            if (uiContainer.GetScreenDef(screen.GetType()) is { PersistenceType: ScreenPersistenceType.NeverPersist })
                screen.SetDestroyOnTransitionOut(true);
            uiContainer.SetScreen(screen);
            uiContainer.SortScreensOfType(screen);
            blurrer?.RefreshBlurrerPositions();
        }
        callback?.Invoke(screen);
    }

    /// <summary>Destroys a screen. One that is still loading is destroyed as soon as its callbacks have run.</summary>
    public void DestroyScreen(Type type)
    {
        if (uiContainer.GetScreen(type) is { } screen && screen)
        {
            screen.Deinitialise();
            screen.Object.Destroy();
        }
        if (!screensCurrentlyLoading.Remove(type, out var load)) return;
        load.OnLoaded += static loaded =>
        {
            if (loaded)
                loaded.Object.Destroy();
        };
    }

    public void InitialiseScreens(IEnumerable<ScreenDefinition> definitions)
    {
        foreach (var definition in definitions)
            // A screen that was requested while the context was disabled is initialised already.
            if (uiContainer.GetScreen(definition.Type) is { Initialised: false } screen && screen)
                screen.Initialise();
    }

    /// <summary>Closes all screens of a context together when the game leaves it, and destroys those that aren't kept.</summary>
    public IEnumerator CloseAndDisableScreens(IReadOnlyList<ScreenDefinition> definitions)
    {
        foreach (var definition in definitions)
        {
            var screen = uiContainer.GetScreen(definition.Type);
            while (screen && screen.State == ScreenState.TransitioningIn)
                yield return null;
            if (screen && screen.State == ScreenState.Active)
                screen.Close();
        }

        foreach (var definition in definitions)
        {
            var screen = uiContainer.GetScreen(definition.Type);
            while (screen && screen.State != ScreenState.Inactive)
            {
                // Another screen may have opened this one while it closed.
                if (screen.State == ScreenState.Active) screen.Close();
                yield return null;
            }

            if (!screen) continue;
            screen.Object.Active = false;
            if (definition.PersistenceType == ScreenPersistenceType.DestroyWhenContextDisabled)
                DestroyScreen(definition.Type);
        }
    }
}
