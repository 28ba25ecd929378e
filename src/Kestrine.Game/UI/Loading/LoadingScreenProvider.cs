/*
 * Keeps at most one loading screen per type, in a dictionary that creation, lookup and removal
 * share. The creating coroutine asks the subclass whether it serves the type, loads the subclass's
 * template, instantiates it and stores the result. Subclasses supply the choice of types, the
 * priority and the template. The default provider accepts each type at priority 0 and takes its
 * templates from configuration.
 */
using System.Collections;

namespace Kestrine.Game.UI.Loading;

public enum LoadingScreenType { None, Default, LoadingTitle, RhythmGame, IntroQuestionnaire }

/// <summary>Creates loading screens of certain types, each only once, and keeps them.</summary>
public abstract class LoadingScreenProvider
{
    [Inject] readonly VantorFactory vantorFactory = null!;

    readonly Dictionary<LoadingScreenType, LoadingScreen> loadingScreenByType = [];

    /// <summary>If several providers have a suitable screen, the one with the highest priority is used.</summary>
    public abstract int Priority { get; }
    public abstract bool CanShowLoadingScreenForType(LoadingScreenType type);
    public abstract bool ShouldShowLoadingScreen(LoadingScreenType type, LoadingScreenDataProvider data);
    protected abstract VantorAsset? GetTemplate(LoadingScreenType type);

    /// <summary>
    /// A stored screen that the engine has destroyed tests as false and counts as missing, so it
    /// can be created again.
    /// </summary>
    public LoadingScreen? GetLoadingScreenForType(LoadingScreenType type) =>
        loadingScreenByType.TryGetValue(type, out var screen) && screen ? screen : null;

    /// <summary>
    /// The callback runs on each path that reaches the end, with null if the type isn't supported
    /// or no screen could be made. The override factory, if given, does both the loading and the
    /// instantiating.
    /// </summary>
    public virtual IEnumerator CreateLoadingScreenIfNecessary(
        LoadingScreenType type, VantorFactory? overrideVantorFactory, Action<LoadingScreen?>? onComplete)
    {
        if (!CanShowLoadingScreenForType(type))
        {
            onComplete?.Invoke(null);
            yield break;
        }

        if (GetLoadingScreenForType(type) == null)
        {
            var factory = overrideVantorFactory ?? vantorFactory;
            Template? template = null;
            // The coroutine is suspended here, so the dictionary may have changed by the next line
            // and has to be checked again.
            yield return factory.LoadAsyncCoroutine<Template>(GetTemplate(type), loaded => template = loaded);
            // Another caller may have created this screen meanwhile.
            if (GetLoadingScreenForType(type) == null && template
                && factory.InstantiateUITransitionScreen<LoadingScreen>(template.Original) is { } created)
                SetLoadingScreen(type, created);
        }

        // Looked up again rather than passed on from above, so that a caller who lost the race
        // gets the screen that the other one stored.
        onComplete?.Invoke(GetLoadingScreenForType(type));
    }

    /// <summary>Sets the screen of a type. If there is one already, an error is logged, and the old screen is kept.</summary>
    public void SetLoadingScreen(LoadingScreenType type, LoadingScreen screen)
    {
        if (GetLoadingScreenForType(type) == null)
            loadingScreenByType[type] = screen;
        else
            Logger.ErrorCh("Loading", 0, $"LoadingScreenController::SetLoadingScreen with loadingScreenType:{type} already exists");
    }

    public void RemoveAndDestroyLoadingScreen(LoadingScreenType type, bool destroy)
    {
        // Without an entry nothing is unloaded either, so a second call for the same type does
        // nothing.
        if (!loadingScreenByType.Remove(type, out var screen)) return;
        if (destroy && screen) screen.Object.Destroy();
        // The template is released even if destroy is false and the screen object lives on.
        if (GetTemplate(type) is not { } template) return;
        vantorFactory.UnloadObject<Template>(template);
        Assets.Forget<Template>(template.id);
    }
}

/// <summary>Provides a loading screen for every type.</summary>
public sealed class DefaultLoadingScreenProvider : LoadingScreenProvider
{
    [Inject(Optional = true)] readonly ConfigHandle<GameConfig>? gameConfigHandle = null;
    [Inject(Optional = true)] readonly ConfigHandle<AudioConfig>? audioConfigHandle = null;

    public override int Priority => 0;
    public override bool CanShowLoadingScreenForType(LoadingScreenType type) => true;
    public override bool ShouldShowLoadingScreen(LoadingScreenType type, LoadingScreenDataProvider data) => true;

    protected override VantorAsset? GetTemplate(LoadingScreenType type)
    {
        var config = gameConfigHandle?.Data.UIConfig;
        // A missing special screen falls back to the default one: RhythmGame without its own asset
        // yields Default. LoadingTitle instead tries the audio settings, then the general screens,
        // and may end as null.
        return type switch
        {
            LoadingScreenType.IntroQuestionnaire => config?.LoadingScreens?.IntroQuestionnaire ?? config?.LoadingScreens?.Default,
            LoadingScreenType.RhythmGame => config?.LoadingScreens?.RhythmGame ?? config?.LoadingScreens?.Default,
            LoadingScreenType.LoadingTitle => audioConfigHandle?.Data.Settings?.LoadingScreenTitle ?? config?.Screens?.LoadingScreenTitle,
            _ => config?.LoadingScreens?.Default,
        };
    }
}
