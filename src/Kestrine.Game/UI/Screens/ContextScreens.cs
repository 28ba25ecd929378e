using System.Collections;

namespace Kestrine.Game.UI.Screens;

/// <summary>
/// The screens of a context: where each one's template is, on which layer it lies, when it is made and how long it lives. A context's own
/// list derives from this and adds its screens in the constructor.
/// </summary>
public abstract class ContextScreens(VantorFactory vantorFactory) : IDiDestroyedHandler
{
    [Inject] readonly ScreenManager screenManager = null!;

    readonly List<ScreenDefinition> screens = [];
    bool initialised;

    protected void Add<T>(
        VantorAsset? asset, ScreenLayer layer, int layerIndex, ScreenCreationType creation = ScreenCreationType.CreateWithContext,
        ScreenPersistenceType persistence = ScreenPersistenceType.DestroyWhenContextDestroyed) where T : UIScreen =>
        AddScreenDefinition(CreateDefinition<T>(asset, layer, layerIndex, creation, persistence));

    public ScreenDefinition CreateDefinition<T>(
        VantorAsset? asset, ScreenLayer layer, int layerIndex, ScreenCreationType creation = ScreenCreationType.CreateWithContext,
        ScreenPersistenceType persistence = ScreenPersistenceType.DestroyWhenContextDestroyed) where T : UIScreen
    {
        if (creation == ScreenCreationType.CreateWithContext && persistence == ScreenPersistenceType.NeverPersist)
            Logger.ErrorCh("UI", 2702, "Creating screen of type ", typeof(T), " with creation and persistence parameters that don't match: ", creation, " / ", persistence);
        return new(vantorFactory, typeof(T), asset, layer, layerIndex, creation, persistence);
    }

    public void AddScreenDefinition(ScreenDefinition definition)
    {
        screens.Add(definition);
        if (initialised)
            screenManager.AddScreen(definition);
    }

    [Inject]
    void OnInject()
    {
        EnsureAllScreensAdded();
        initialised = true;
    }

    /// <summary>Those that are known already aren't loaded again.</summary>
    public void EnsureAllScreensAdded() => screenManager.AddScreens(screens);
    public void InitialiseScreens() => screenManager.InitialiseScreens(screens);
    public IEnumerator CloseAndDisableAllScreens() => screenManager.CloseAndDisableScreens(screens);
    public void OnDiDestroyed() => screenManager.RemoveScreens(screens);
}
