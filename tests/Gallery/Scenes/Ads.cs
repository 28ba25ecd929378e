using Kestrine.Game.Ads;
using Kestrine.Game.Alone;
using Kestrine.Game.Commands;
using Kestrine.Rules.Ads;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Ads;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.Shell;
using Kestrine.Tests;

namespace Gallery.Scenes;

sealed class HouseAds : LocalServices
{
    public override void BindApp(DiVantorContainer app) => app.Bind<IAdSdk>().From<HouseAdSdk>();

    /// <summary>Makes the player old enough for ads, and initialises the ads.</summary>
    public static void Start(DiContainer session)
    {
        session.Resolve<IMorvicClient>()!.Execute(new SetVideoAdsConsentGiven_MorvicAudit(Config.Root)
        {
            videoAdsConsentGiven = Kestrine.Model.Player.AgeProvidedStateType.ThirteenOrOver,
        });
        session.Resolve<VideoAdController>()!.InitialiseSDK(session.Resolve<LumoraVideoAdController>()!.VideoAdsConsentGiven);
    }
}

/// <summary>The home screen with ads: players can watch them for a song and for cards.</summary>
public class HomeWithAds : Home
{
    readonly IDisposable configuration = MoneyConfiguration.Apply();

    public HomeWithAds()
    {
        GameStart.Services = new HouseAds();
        // The offer to remove ads would cover the home screen.
        Config.GameConfig.PromoInterstitialTemplates[^1].enabled = false;
    }

    protected DiContainer Session { get; private set; } = null!;

    public override void Clean()
    {
        GameStart.Services = new();
        configuration.Dispose();
    }

    protected override void Prepare(DiContainer session)
    {
        Session = session;
        var client = session.Resolve<IMorvicClient>()!;
        foreach (var flag in Config.GameConfig.FtueFlags.Where(static flag => !flag.PerSessionClientOnly))
            client.Execute(new SetFtueFlag_MorvicAudit(Config.Root) { Flag = flag, Value = true });
        HouseAds.Start(session);
        for (var i = 0; i < 6; i++)
            Homecoming.PlayAndSeeRewards(session, session.Resolve<UserBeatmaps>()!.Songs[0].template!, 0.6);
    }

    protected void OpenDialog<T>() where T : UIDialog =>
        DiSceneContext.Current!.Container.Resolve<ScreenManager>()!.RequestDialog<T>();
}

/// <summary>A whole ad, from its beginning to its end.</summary>
public sealed class AdCard : HomeWithAds
{
    public AdCard() => At(1.6f, () => Session.Resolve<IAdSdk>()!.Rewarded.Show("", ""));

    public override float Duration => 14.6f;
}

/// <summary>Cards for watching an ad. The player looks at them, and chooses one kind.</summary>
public sealed class BonusCardsOffered : HomeWithAds
{
    public BonusCardsOffered()
    {
        At(1.6f, () => Routine.Start(DiSceneContext.Current!.Container.Resolve<BonusCards>()!.Show()));
        At(3.4f, static () => SceneObject.FindAll<CardCaseSelectionVisualsElement>()[0].Get<UIButton>()!.OnTapped());
    }

    public override float Duration => 4.2f;

    protected override void Prepare(DiContainer session)
    {
        base.Prepare(session);
        session.Resolve<UserVideoAds>()!.Cmd_SetBonusCardState(
            Kestrine.Model.Player.BonusCardsRewardState.Collectable, resetEverything: false);
    }
}

/// <summary>An ad that shortens the countdown of a record box.</summary>
public sealed class BoxWithAd : HomeWithAds
{
    public BoxWithAd()
    {
        At(1.6f, () => DiSceneContext.Current!.Container.Resolve<CampaignGachaBoxesVisualController>()!.Select(
            Session.Resolve<CampaignGachaBoxesSystem>()!.GetActiveSlots()[0].template!));
        At(2.6f, static () => SceneObject.FindAll<CampaignGachaBoxSlotDialog>()[0].Object.GetAllInChildren<UIButton>()
            .First(static button => button.Name == "Watch").OnTapped());
    }

    public override float Duration => 18;
}

/// <summary>The dialog with offers that also remove the ads that start by themselves.</summary>
public sealed class NoMoreAds : HomeWithAds
{
    public NoMoreAds() => At(1.6f, () =>
    {
        // There is no store here, so the dialog sells items for the game's own currencies.
        Config.GameConfig.VideoAdsSettings.shopItemGroups[0].items =
        [
            .. Config.GameConfig.ShopItems.Where(static item => item.idLabel is "money-changer" or "daily-cards")
                .Select(static item => new DisableInterstitialAds_LegacyShopItemTemplate(item.Root) { shopItemTemplate = item }),
        ];
        var template = Config.GameConfig.PromoInterstitialTemplates[^1];
        Routine.Start(DiSceneContext.Current!.Container.Resolve<VantorFactory>()!.ShowUIDialog<DisableInterstitialAdsDialog>(
            template.prefab, dialog => dialog.Setup(template, static _ => { })));
    });

    public override float Duration => 4;
}

/// <summary>The rewards for watching ads, with a song as the last one. The player has watched three ads.</summary>
public sealed class AdLadder : HomeWithAds
{
    public AdLadder() => At(1.6f, OpenDialog<AdTotaliserDialog>);

    public override float Duration => 4;

    protected override void Prepare(DiContainer session)
    {
        base.Prepare(session);
        for (var i = 0; i < 3; i++) session.Resolve<IMorvicClient>()!.Execute(new WatchAdTotaliserAd_MorvicAudit(Config.Root));
        Homecoming.SeeRewards(session, stars: 0);
    }
}

/// <summary>The results of a song, with the number of songs left until the player can watch an ad to get cards.</summary>
public sealed class ResultsWithCards : OneMoreSong
{
    readonly IDisposable configuration = MoneyConfiguration.Apply();

    public ResultsWithCards() => GameStart.Services = new HouseAds();

    public override void Clean()
    {
        GameStart.Services = new();
        configuration.Dispose();
    }

    protected override void Prepare(DiContainer session)
    {
        HouseAds.Start(session);
        // Disables ads that start by themselves.
        var ads = session.Resolve<UserVideoAds>()!.ActiveVideoAdsProfile!;
        ads.startSongSettings = null;
        ads.resultsSettings = null;
        Homecoming.PlayAndSeeRewards(session, session.Resolve<UserBeatmaps>()!.Songs[0].template!, 0.6);
    }

    public override void Update(float time) { }
}
