using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Developer;
using Kestrine.Game.Tutorials;

namespace Kestrine.Game.Ads;

/// <summary>
/// Starts the ad library at the start of a session, if the player has stated their age before. Other players are asked later, at a moment
/// that the configuration chooses.
/// </summary>
public sealed class InitialiseVideoAdsWithoutConsentCommand : SignalCommand<InitialiseVideoAdsWithoutConsentEvent>
{
    const string Channel = "VideoAds";

    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly VideoAdController videoAdController = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly ActionsSystem actionsSystem = null!;
    [Inject] readonly IMorvicPlayerData morvicPlayerData = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly UserVideoAds userVideoAds = null!;
    [Inject] readonly DeviceSettings deviceSettings = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject(Optional = true)] readonly ITestRuns? testRuns = null;

    public override void Execute(InitialiseVideoAdsWithoutConsentEvent evt) => coroutineRunner.StartCoroutine(Initialise(evt.OnComplete));

    IEnumerator Initialise(Action? onComplete)
    {
        // Marketing recordings and scripted tests get no ads.
        var isPlayer = !AppProfile.IsMarketingBuild && testRuns is not { IsActive: true };

        if (isPlayer) MigrateVideoAdsConsentGiven();
        if (isPlayer && requirements.IsRequirementsMet(gameConfig.MarketingAutoRunner.AppStartUpTypeIsNotMarketing))
        {
            videoAdController.SetupForSession(morvicPlayerData.Clide, gameConfig.UIConfig.Screens?.VideoAdsATTPopupScreen);
            // The library isn't started if a question has to be asked first, since the question would appear behind the loading screen.
            if (featureFlags.VideoAdsEnabled && videoAdController is { NeedsInitialising: true, InitialisationWillBeSilent: true }
                && requirements.IsRequirementsMet(gameConfig.VideoAdsSettings.newInitialiseNoConsentRequirement))
            {
                Logger.LogCh(Channel, "Video Ads will initialise without consent so initialise during session start");
                yield return actionsSystem.Run(ActionRequest.FromActions([new InitialiseVideoAdsAction(Config.Root)]));
            }
        }

        onComplete?.Invoke();
    }

    /// <summary>Moves the player's stated age to the profile. Earlier versions stored it on the device.</summary>
    void MigrateVideoAdsConsentGiven()
    {
        if (!deviceSettings.AgeConsentPlayerPrefExists()) return;
        var age = deviceSettings.GetAgeConsentPlayerPrefValue();
        if (Enum.IsDefined(age) && age != userVideoAds.AgeProvidedStateType)
            morvicClient.Execute(new SetVideoAdsConsentGiven_MorvicAudit(Config.Root) { videoAdsConsentGiven = age });
        deviceSettings.RemoveAgeConsentPlayerPref();
    }
}

sealed class InitialiseVideoAdsActionRunner(
    VideoAdController videoAdController, LumoraVideoAdController lumoraVideoAdController,
    [Inject(Optional = true)] ITestRuns? testRuns) : BaseActionRunner<InitialiseVideoAdsAction>
{
    /// <summary>
    /// Seconds to wait for the ad library. Then the game continues, and ads are loaded as soon as the library has started.
    /// </summary>
    const double Patience = 10;

    protected override IEnumerator? RunAction(InitialiseVideoAdsAction action, ActionRequest request) =>
        AppProfile.IsMarketingBuild || testRuns is { IsActive: true } ? null : Initialise();

    IEnumerator Initialise()
    {
        var isInitialised = false;
        videoAdController.InitialiseSDK(() =>
        {
            isInitialised = true;
            lumoraVideoAdController.VideoAdsConsentGiven();
        });
        for (var start = Time.Unscaled; !isInitialised && Time.Unscaled - start < Patience;)
        {
            // While the player is asked for consent, the timeout doesn't run.
            if (videoAdController.InitialisationState == VideoAdController.InitialisationStateType.WAITING_FOR_CONSENT)
                start = Time.Unscaled;
            yield return null;
        }
    }
}

public static class AdServices
{
    public static void BindAds(this DiVantorContainer session)
    {
        session.Bind<VideoAdController>();
        session.Bind<LumoraVideoAdController>();
        session.Bind<VideoAdShowHelper>().Lazy();
        session.BindCollection<IActionRunner>().From<InitialiseVideoAdsActionRunner>();
        session.BindCommand<Signal<InitialiseVideoAdsWithoutConsentEvent>, InitialiseVideoAdsWithoutConsentCommand,
            InitialiseVideoAdsWithoutConsentEvent>();
    }
}
