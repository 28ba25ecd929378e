using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Developer;
using Kestrine.Game.Tutorials;

namespace Kestrine.Game.Ads;

/// <summary>
/// At the start of a session: who has said how old they are gets their ads ready before the menus. Everybody else is asked at a better moment,
/// which the configuration chooses.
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
        // Films of the game and scripted runs have no use for ads.
        var isPlayer = !AppProfile.IsMarketingBuild && testRuns is not { IsActive: true };
        if (isPlayer) MigrateVideoAdsConsentGiven();
        if (isPlayer && requirements.IsRequirementsMet(gameConfig.MarketingAutoRunner.AppStartUpTypeIsNotMarketing))
        {
            videoAdController.SetupForSession(morvicPlayerData.Clide, gameConfig.UIConfig.Screens?.VideoAdsATTPopupScreen);
            // A question would stand behind the loading screen.
            if (featureFlags.VideoAdsEnabled && videoAdController is { NeedsInitialising: true, InitialisationWillBeSilent: true }
                && requirements.IsRequirementsMet(gameConfig.VideoAdsSettings.newInitialiseNoConsentRequirement))
            {
                Logger.LogCh(Channel, "Video Ads will initialise without consent so initialise during session start");
                yield return actionsSystem.Run(ActionRequest.FromActions([new InitialiseVideoAdsAction(Config.Root)]));
            }
        }
        onComplete?.Invoke();
    }

    /// <summary>Earlier versions kept the answer on the device.</summary>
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
    /// <summary>Seconds. Then the game goes on without ads, and they join it when they come.</summary>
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
            // The player may take their time.
            if (videoAdController.InitialisationState == VideoAdController.InitialisationStateType.WAITING_FOR_CONSENT) start = Time.Unscaled;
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
