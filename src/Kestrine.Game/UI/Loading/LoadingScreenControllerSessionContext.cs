using System.Collections;

namespace Kestrine.Game.UI.Loading;

/// <summary>Has the loading screens of a session ready, and destroys them with it.</summary>
public sealed class LoadingScreenControllerSessionContext : IDiDestroyedHandler
{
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
