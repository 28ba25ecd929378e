using System.Collections;

namespace Kestrine.Game.UI.Loading;

/// <summary>Shows, switches and hides loading screens. Each call waits until earlier ones are done.</summary>
public sealed class LoadingScreenController
{
    public enum eTransitioningState { NotTransitioning, TransitioningIn, TransitioningOut }

    [Inject] readonly ICoroutineRunner coroutineRunner = null!;

    readonly List<LoadingScreenProvider> loadingScreenProviders = [];
    eTransitioningState transitioningState;

    public LoadingScreen? ActiveLoadingScreen { get; private set; }
    /// <summary>The type of loading screen that was requested last.</summary>
    public LoadingScreenType ActiveLoadingScreenType { get; private set; }
    public bool Showing { get; private set => field = Drawing.DrawsHidden = value; }
    public bool Transitioning => transitioningState != eTransitioningState.NotTransitioning;
    /// <summary>Whether a loading screen is visible or appearing. False as soon as it begins to disappear.</summary>
    public bool Covers => Showing && transitioningState != eTransitioningState.TransitioningOut;
    public bool TransitioningIn => transitioningState == eTransitioningState.TransitioningIn;
    public bool AllowEventSystemForLoadingScreen => ActiveLoadingScreen && ActiveLoadingScreen.AllowEventSystem;

    public void AddLoadingScreenProvider(LoadingScreenProvider provider)
    {
        var behind = loadingScreenProviders.FindIndex(other => other.Priority < provider.Priority);
        loadingScreenProviders.Insert(behind < 0 ? loadingScreenProviders.Count : behind, provider);
    }

    // Showing

    public void Show(
        LoadingScreenType type, Action? onComplete = null, LoadingScreenDataProvider? data = null,
        VantorFactory? overrideVantorFactory = null) =>
        coroutineRunner.StartCoroutine(ShowInternal(type, data, overrideVantorFactory, onComplete));

    public IEnumerator ShowCoroutine(
        LoadingScreenType type, VantorFactory? overrideVantorFactory = null, LoadingScreenDataProvider? data = null) =>
        ShowInternal(type, data, overrideVantorFactory, null);

    IEnumerator ShowInternal(LoadingScreenType type, LoadingScreenDataProvider? data, VantorFactory? factory, Action? onComplete)
    {
        data ??= LoadingScreenDataProvider.Default;
        var isBeingShown = TransitioningIn;
        while (Transitioning)
            yield return null;

        if (!isBeingShown && !Showing)
        {
            transitioningState = eTransitioningState.TransitioningIn;
            Showing = true;
            ActiveLoadingScreenType = type;
            try
            {
                yield return GetLoadingScreenForShowing(type, data, factory, screen => ActiveLoadingScreen = screen);
                if (ActiveLoadingScreen)
                {
                    ActiveLoadingScreen.Setup(data);
                    yield return ActiveLoadingScreen.EnterCoroutine();
                }
            }
            finally
            {
                transitioningState = eTransitioningState.NotTransitioning;
            }
        }

        onComplete?.Invoke();
    }

    /// <summary>
    /// Creates the screen with the first provider that has one for this load. The callback isn't called if there is none.
    /// </summary>
    public IEnumerator GetLoadingScreenForShowing(
        LoadingScreenType type, LoadingScreenDataProvider data, VantorFactory? overrideVantorFactory, Action<LoadingScreen?> onComplete)
    {
        var provider = loadingScreenProviders.Find(
            provider => provider.CanShowLoadingScreenForType(type) && provider.ShouldShowLoadingScreen(type, data));
        if (provider is not null)
            yield return provider.CreateLoadingScreenIfNecessary(type, overrideVantorFactory, onComplete);
    }

    /// <summary>
    /// Replaces the visible loading screen with one of another type. If there is no screen of that type, the visible one stays.
    /// </summary>
    public IEnumerator SwitchLoadingScreen(LoadingScreenType type, LoadingScreenDataProvider? data = null)
    {
        data ??= LoadingScreenDataProvider.Default;
        if (ActiveLoadingScreenType == type || Transitioning && !Showing)
            yield break;

        var previous = ActiveLoadingScreen;
        var session = SessionContext.Current;
        var wasShowing = Showing;
        LoadingScreen? next = null;
        yield return GetLoadingScreenForShowing(
            type, data, session ? session.Container.Resolve<VantorFactory>() : null, screen => next = screen);
        // The previous screen may have been hidden meanwhile.
        if (!next || wasShowing && !Showing) yield break;

        ActiveLoadingScreen = next;
        // Set in case there was no previous screen, otherwise the new one could never be hidden.
        Showing = true;
        next.Setup(data);
        yield return next.EnterCoroutine(skipTransitionInAnimation: true);

        // The previous screen may still be entering.
        if (previous) yield return previous.WaitUntilReady();
        if (previous && previous.IsActiveAndEnabled)
            yield return previous.CloseCoroutine(skipTransitionOutAnimation: true);
        DestroyIfForgotten(previous);
        ActiveLoadingScreenType = type;
    }

    /// <summary>Destroys a screen that was removed from its provider while it was shown.</summary>
    void DestroyIfForgotten(LoadingScreen? screen)
    {
        if (screen && !GetAllCreatedLoadingScreensForType(ActiveLoadingScreenType).Contains(screen)) screen.Object.Destroy();
    }

    // Hiding

    public void Hide(Action? onComplete = null) => coroutineRunner.StartCoroutine(HideInternal(onComplete));

    public IEnumerator HideCoroutine()
    {
        if (coroutineRunner.StartCoroutine(HideInternal(null)) is { } hiding)
            yield return hiding;
    }

    IEnumerator HideInternal(Action? onComplete)
    {
        var isBeingHidden = transitioningState == eTransitioningState.TransitioningOut;
        while (Transitioning)
            yield return null;

        if (!isBeingHidden && Showing)
        {
            transitioningState = eTransitioningState.TransitioningOut;
            try
            {
                // A screen that has just replaced another one may still be entering.
                if (ActiveLoadingScreen)
                    yield return ActiveLoadingScreen.WaitUntilReady();
                if (ActiveLoadingScreen)
                    yield return ActiveLoadingScreen.CloseCoroutine();
                DestroyIfForgotten(ActiveLoadingScreen);
            }
            finally
            {
                ActiveLoadingScreen = null;
                transitioningState = eTransitioningState.NotTransitioning;
                Showing = false;
            }
        }

        onComplete?.Invoke();
    }

    // Progress

    public void SetProgress(float percent)
    {
        if (ActiveLoadingScreen)
            ActiveLoadingScreen.SetProgress(percent);
    }

    public IEnumerator WaitForLoadingScreenLoadComplete()
    {
        if (ActiveLoadingScreen)
            yield return ActiveLoadingScreen.WaitForLoadingScreenLoadComplete();
    }

    // Preloading and removing

    public IEnumerator PreloadLoadingScreensForType(LoadingScreenType type, VantorFactory? overrideVantorFactory = null)
    {
        foreach (var provider in loadingScreenProviders.ToArray())
            yield return provider.CreateLoadingScreenIfNecessary(type, overrideVantorFactory, null);
    }

    public List<LoadingScreen> GetAllCreatedLoadingScreensForType(LoadingScreenType type) =>
        [.. loadingScreenProviders.Select(provider => provider.GetLoadingScreenForType(type)).OfType<LoadingScreen>()];

    /// <summary>Removes a loading screen. If it is visible, it isn't destroyed until it is hidden.</summary>
    public void RemoveAndDestroyLoadingScreen(LoadingScreenType type)
    {
        foreach (var provider in loadingScreenProviders)
        {
            var isOnShow = Showing && type == ActiveLoadingScreenType && ActiveLoadingScreen
                && provider.GetLoadingScreenForType(type) == ActiveLoadingScreen;
            provider.RemoveAndDestroyLoadingScreen(type, destroy: !isOnShow);
        }
    }
}
