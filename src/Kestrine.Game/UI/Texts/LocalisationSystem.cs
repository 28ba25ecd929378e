using System.Collections;
using Kestrine.Game.UI.Loading;
using Kestrine.Online.SignIn;
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Game.UI.Texts;

/// <summary>Changes the language. The session is restarted for that, since many of its objects contain translated texts.</summary>
public sealed class LocalisationSystem
{
    /// <summary>Longest time in seconds to wait for the server before the restart, while the player sees the loading screen.</summary>
    const float LongestFlush = 10;

    [Inject] readonly LocalisedFonts localisedFonts = null!;
    [Inject] readonly Signal<LocalisationChangedEvent> localisationChangedEvent = null!;
    [Inject] readonly Signal<RestartEvent> restartDispatcher = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly DeviceSettings deviceSettings = null!;
    [Inject(Optional = true)] readonly ConfigHandle<GameConfig>? gameConfigHandle = null;
    [Inject(Optional = true)] readonly LangConfigHandle? langConfigHandle = null;
    [Inject(Optional = true)] readonly LoadingScreenController? loadingScreen = null;
    [Inject(Optional = true)] readonly KestrineAppAnalytics? analytics = null;
    [Inject(Optional = true)] readonly AppContextFeatureFlags? appFeatureFlags = null;

    /// <summary>The language in which the labels were last updated.</summary>
    string activeLanguage = "en";

    /// <summary>Applies the chosen language and loads its fonts. Called at the start of every session.</summary>
    public IEnumerator Initialise()
    {
        LabelDebugging.Apply(deviceSettings.Developer);
        ApplyNextLanguage();
        if (appFeatureFlags is { FeatureFlags.HYIDEnabled: true }) HarrowbyId.Language = LocaleKeysMap.GetHarrowbyIdLang();
        yield return localisedFonts.ReinitialiseForSession(Lang.Language, gameConfigHandle, langConfigHandle);
        if (activeLanguage == Lang.Language)
            yield break;
        activeLanguage = Lang.Language;
        DispatchLocalisationChangedEvent();
    }

    /// <summary>Switches to the language that the player has chosen, since its texts are downloaded next.</summary>
    public void OnBeforeCMSDownload() => ApplyNextLanguage();

    void ApplyNextLanguage()
    {
        if (deviceSettings.NextLanguageAfterRestart.Value is not { Length: > 0 } chosen) return;
        Lang.Language = chosen;
        deviceSettings.NextLanguageAfterRestart.Value = "";
    }

    public void SetNewLanguage(string languageId, bool showLoadingScreen = true)
    {
        deviceSettings.NextLanguageAfterRestart.Value = languageId;
        analytics?.TrackEvent(analytics.GetEvent(UserProperties).Add(PlayerLanguage, languageId));
        Logger.LogCh("Localisation", "Setting language: " + languageId);
        coroutineRunner.StartCoroutine(Restart(showLoadingScreen));
    }

    IEnumerator Restart(bool showLoadingScreen)
    {
        if (showLoadingScreen && loadingScreen is not null)
            yield return loadingScreen.ShowCoroutine(LoadingScreenType.Default);
        if (SessionContext.Current is { } session && session && session.Container.Resolve<CommsBootstrap>() is { } comms)
        {
            // The next session begins from the server's state, so all changes are sent first.
            comms.FlushServicesAndComms();
            yield return Routine.WaitUntil(() => !comms.IsBusy, LongestFlush);
            // If the connection broke during the wait, the game has been restarted already.
            if (!session) yield break;
        }
        restartDispatcher.Dispatch(new());
    }

    public void DispatchLocalisationChangedEvent() => localisationChangedEvent.Dispatch(new(localisedFonts));

    public void ResetForRestart() => localisedFonts.ResetForRestart();
}
