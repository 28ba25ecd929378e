/*
 * Ties a fixed set of loading screens to one session: the coroutine preloads them one after
 * another with the session's factory, and OnDiDestroyed removes the same types through the same
 * controller.
 */
using System.Collections;

namespace Kestrine.Game.UI.Loading;

/// <summary>Preloads a session's loading screens, and destroys them when the session ends.</summary>
public sealed class LoadingScreenControllerSessionContext : IDiDestroyedHandler
{
    /// <summary>
    /// Both loops read this list, so a type added here is also destroyed with the session.
    /// </summary>
    static readonly LoadingScreenType[] types = [LoadingScreenType.Default, LoadingScreenType.RhythmGame,
        LoadingScreenType.IntroQuestionnaire];

    [Inject] readonly LoadingScreenController loadingScreenController = null!;
    [Inject] readonly VantorFactory sessionVantorFactory = null!;

    public IEnumerator SetupSessionContextLoadingScreens()
    {
        foreach (var type in types)
            yield return loadingScreenController.PreloadLoadingScreensForType(type, sessionVantorFactory);
    }

    public void OnDiDestroyed()
    {
        foreach (var type in types)
            loadingScreenController.RemoveAndDestroyLoadingScreen(type);
    }
}
