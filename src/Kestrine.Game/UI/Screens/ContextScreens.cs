using System.Collections;

namespace Kestrine.Game.UI.Screens;

/// <summary>
/// The list of a context's screens, with each screen's template, layer, time of creation and lifetime. Each context has a subclass that
/// adds its screens in the constructor, and features add theirs.
/// </summary>
public abstract class ContextScreens(VantorFactory vantorFactory) : IDiDestroyedHandler
{
    [Inject] readonly ScreenManager screenManager = null!;

    readonly List<ScreenDefinition> screens = [];
    bool initialised;

    /// <param name="layerIndex">On the same layer, screens with a higher index are drawn above others.</param>
    public void Add<T>(
        VantorAsset? asset, ScreenLayer layer, int layerIndex, ScreenCreationType creation = ScreenCreationType.CreateWithContext,
        ScreenPersistenceType persistence = ScreenPersistenceType.DestroyWhenContextDestroyed) where T : UIScreen =>
        AddScreenDefinition(CreateDefinition<T>(asset, layer, layerIndex, creation, persistence));

    /// <summary>
    /// Adds a dialog, which is created when it is first requested. It needs no layer index: the dialog opened last is on top.
    /// </summary>
    public void AddDialog<T>(
        VantorAsset? asset, ScreenPersistenceType persistence = ScreenPersistenceType.DestroyWhenContextDestroyed) where T : UIDialog =>
        Add<T>(asset, ScreenLayer.Dialog, 0, ScreenCreationType.CreateOnDemand, persistence);

    /// <summary>Adds a dialog whose template isn't named by the configuration.</summary>
    public void AddDialog<T>(
        string template, ScreenPersistenceType persistence = ScreenPersistenceType.DestroyWhenContextDestroyed) where T : UIDialog =>
        AddDialog<T>(new VantorAsset { id = template, name = template }, persistence);

    public ScreenDefinition CreateDefinition<T>(
        VantorAsset? asset, ScreenLayer layer, int layerIndex, ScreenCreationType creation = ScreenCreationType.CreateWithContext,
        ScreenPersistenceType persistence = ScreenPersistenceType.DestroyWhenContextDestroyed) where T : UIScreen =>
        CreateDefinition(typeof(T), asset, layer, layerIndex, creation, persistence);

    public ScreenDefinition CreateDefinition(
        Type type, VantorAsset? asset, ScreenLayer layer, int layerIndex, ScreenCreationType creation, ScreenPersistenceType persistence)
    {
        if (!ValidateCreationAndPersistenceTypesWorkTogether(creation, persistence))
            Logger.ErrorCh(
                "UI", 2702, "Creating screen of type ", type, " with creation and persistence parameters that don't match: ", creation,
                " / ", persistence);
        return new(vantorFactory, type, asset, layer, layerIndex, creation, persistence);
    }

    /// <summary>
    /// Returns false for a screen that is created with its context, but destroyed when it closes: nothing would create it again.
    /// </summary>
    public static bool ValidateCreationAndPersistenceTypesWorkTogether(ScreenCreationType creation, ScreenPersistenceType persistence) =>
        creation != ScreenCreationType.CreateWithContext || persistence != ScreenPersistenceType.NeverPersist;

    public void AddScreenDefinition(ScreenDefinition definition)
    {
        screens.Add(definition);
        if (initialised)
            screenManager.AddScreen(definition);
    }

    /// <summary>Creates a screen at once, for classes into which the screen is injected: they can't wait until it has loaded.</summary>
    public T Create<T>() where T : UIScreen
    {
        var definition = screens.Find(static screen => screen.Type == typeof(T))!;
        var screen = vantorFactory.InstantiateUIScreen<T>(
            Assets.Load<Template>(definition.Asset!.id)!.Original, vantorFactory.GetLayer(definition.Layer))!;
        screenManager.HandleScreenLoaded(screen, null);
        return screen;
    }

    /// <summary>Templates of the screens that are created with the context, so that they can be loaded ahead.</summary>
    public IEnumerable<VantorAsset> MadeWithContext =>
        screens.Where(static screen => screen.CreationType == ScreenCreationType.CreateWithContext).Select(static screen => screen.Asset)
            .OfType<VantorAsset>();

    [Inject]
    void OnInject() => Initialise();

    /// <summary>Declares the screens to the screen manager. Screens that are added later are declared at once.</summary>
    protected virtual void Initialise()
    {
        EnsureAllScreensAdded();
        initialised = true;
    }

    /// <summary>Declares the screens that aren't declared yet.</summary>
    public void EnsureAllScreensAdded() => screenManager.AddScreens(screens);
    public void InitialiseScreens() => screenManager.InitialiseScreens(screens);
    public IEnumerator CloseAndDisableAllScreens() => screenManager.CloseAndDisableScreens(screens);
    public void OnDiDestroyed() => screenManager.RemoveScreens(screens);
}

public enum ScreenLayer { Dialog, Top, HUD, Bottom, Debug }

/// <summary>When a screen is loaded: with its context, or when it is first requested.</summary>
public enum ScreenCreationType { CreateWithContext, CreateOnDemand }

/// <summary>How long a loaded screen exists. One that never persists is destroyed when it closes.</summary>
public enum ScreenPersistenceType { DestroyWhenContextDisabled, DestroyWhenContextDestroyed, NeverPersist }

/// <summary>Describes a screen before it is created.</summary>
/// <param name="VantorFactory">The factory of the context that declares the screen. It instantiates the screen.</param>
/// <param name="Type">The screen's own class, by which it is requested.</param>
/// <param name="Asset">The screen's template. Null when the screen is part of the scene.</param>
/// <param name="LayerIndex">On the same layer, screens with a higher index are drawn above others.</param>
public sealed record ScreenDefinition(
    VantorFactory VantorFactory, Type Type, VantorAsset? Asset, ScreenLayer Layer, int LayerIndex,
    ScreenCreationType CreationType, ScreenPersistenceType PersistenceType);

/// <summary>Screens that the menus and a play share.</summary>
public sealed class SessionContextScreens : ContextScreens
{
    public SessionContextScreens(
        VantorFactory vantorFactory, ConfigHandle<GameConfig> gameConfig, IReadOnlyList<Feature> features) : base(vantorFactory)
    {
        foreach (var feature in features) feature.AddSessionScreens(this, gameConfig.Data.UIConfig.Screens);
    }
}

/// <summary>Screens of the menus.</summary>
public sealed class FrontendContextScreens : ContextScreens
{
    public FrontendContextScreens(
        VantorFactory vantorFactory, ConfigHandle<GameConfig> gameConfig, IReadOnlyList<Feature> features) : base(vantorFactory)
    {
        foreach (var feature in features) feature.AddFrontendScreens(this, gameConfig.Data.UIConfig.Screens);
    }
}
