using System.Collections;
using Kestrine.Screens.Home;
using Kestrine.Screens.Rewards;
using Kestrine.Screens.Shop;

namespace Kestrine.Screens.Season;

/// <summary>Sells the season's pass: what the player has reached already and gets at once, and what still lies ahead.</summary>
public sealed class SeasonPurchasePremiumPassDialog : UIDialog
{
    [Inject] readonly UserSeasons userSeasons = null!;
    [Inject] readonly SeasonSettingsTemplate seasonSettings = null!;
    [Inject] readonly SeasonsFrontEnd seasonsFrontEnd = null!;
    [Inject] readonly PremiumSeasonPassShopSystem premiumSeasonPassShopSystem = null!;
    [Inject] readonly PlaySongScreenController playSongScreenController = null!;

    [Authored] ShopItemElement offer = null!;
    [Authored] SeasonElement passElement = null!;
    [Authored] TamberText description = null!;
    /// <summary>Praises the pass, once for each line that the configuration has.</summary>
    [Authored] SeasonRewardHilightElement highlightTemplate = null!;
    /// <summary>Out of sight for who only wants to know what the pass gives.</summary>
    [Authored] SceneObject buyButton = null!;
    [Authored] ScrollView scrollRect = null!;
    [Authored] RewardElement rewardTemplate = null!;
    [Authored] SceneObject reachedRewardsHolder = null!, futureRewardsHolder = null!;
    /// <summary>Say what follows.</summary>
    [Authored] SceneObject reachedTitle = null!, futureTitle = null!;
    /// <summary>The songs that the pass gives, to be heard one by one, and what stands around them.</summary>
    [Authored] ShopSongListElement? seasonSongs = null;
    [Authored] SceneObject? seasonSongsArea = null;
    /// <summary>For all that it gives, bonus levels included, whatever the player has reached.</summary>
    [Authored] SceneObject? rewardsArea = null;
    [Authored] UIButton[] closeButtons = [];

    /// <summary>Lines and rewards of the season that runs.</summary>
    readonly List<Component> spawned = [];
    PremiumSeasonPassShopItem? pass;
    bool isSetUp;

    [Inject]
    void Listen()
    {
        highlightTemplate.Object.Active = rewardTemplate.Object.Active = false;
        // Whoever has come for the pass goes back to the season; an offer that came to them waits for an answer.
        offer.Decided += isSettled =>
        {
            if (isSettled || offer.TrafficSource != IAPTrafficSource.Season_Upsell) TryClose();
        };
        AddExits(closeButtons);
    }

    void ShowHighlights()
    {
        foreach (var line in seasonSettings.premiumPassSeasonRewardHighlights.OfType<Translation>())
        {
            var element = vantorFactory.InstantiateFromPrefab(highlightTemplate, highlightTemplate.Object.Parent)!;
            element.Object.Active = true;
            element.Setup(line);
            spawned.Add(element);
        }
    }

    /// <summary>A lesson may open it as it is: then it sells what is on offer.</summary>
    protected override IEnumerator TransitionIn()
    {
        if (!isSetUp) Setup(premiumSeasonPassShopSystem.GetActiveShopItem(), IAPTrafficSource.Season_Upsell);
        isSetUp = false;
        return base.TransitionIn();
    }

    /// <param name="pass">None for who has it, or can't buy it now.</param>
    public void Setup(PremiumSeasonPassShopItem? pass, IAPTrafficSource trafficSource = IAPTrafficSource.Season)
    {
        offer.TrafficSource = trafficSource;
        (this.pass, isSetUp) = (pass, true);
        if (pass != null) offer.Setup(pass);
        buyButton.Active = pass != null;
        passElement.Refresh();
        description.SetLoc(seasonsFrontEnd.CreateSeasonTranslator(seasonSettings.premiumPassRewardDescription));
        foreach (var element in spawned) element.Object.Destroy();
        spawned.Clear();
        ShowHighlights();
        // Bonus levels are a bonus.
        var regular = userSeasons.ActivePassLevels.Take(userSeasons.FirstBonusLevel - 1 ?? int.MaxValue).ToList();
        Show(regular.Take(userSeasons.LevelIndex + 1), reachedRewardsHolder, reachedTitle);
        Show(regular.Skip(userSeasons.LevelIndex + 1), futureRewardsHolder, futureTitle);
        ShowAllRewards();
        scrollRect.NormalizedPosition = Vector2.UnitY;
    }

    void ShowAllRewards()
    {
        var all = userSeasons.SeasonRewards;
        if (rewardsArea) Spawn(all.premiumCollatedRewards, rewardsArea);
        GameObjectUtils.SetActiveIfExists(seasonSongsArea, all.premiumBeatmapsRewarded.Beatmaps.Any());
        // The list decides what is heard.
        passElement.PauseCarouselBehaviour(seasonSongs);
        if (seasonSongs) seasonSongs.Setup(all.premiumBeatmapsRewarded.Beatmaps);
    }

    void Show(IEnumerable<LiveOpsSeasonLevel> levels, SceneObject holder, SceneObject title)
    {
        List<RewardTemplateWrapper> stacks = [];
        foreach (var reward in levels.Select(static level => level.premiumReward))
            if (reward != null && seasonsFrontEnd.CanClaimReward(reward)) reward.AddToWrappers(stacks, collate: true);
        title.Active = stacks.Count > 0;
        Spawn(stacks, holder);
    }

    void Spawn(List<RewardTemplateWrapper> stacks, SceneObject holder)
    {
        holder.Active = stacks.Count > 0;
        foreach (var stack in stacks)
        {
            var element = vantorFactory.InstantiateFromPrefab(rewardTemplate, holder)!;
            element.Object.Active = true;
            element.Setup(stack);
            spawned.Add(element);
            if (element.Get<UIButton>() is not { } button) continue;
            button.Interactable = stack.FirstReward is SeasonSongRewardTemplate;
            button.AddListener(passElement.OnSeasonBoxButtonClicked);
        }
    }

    protected override void OnTransitionInComplete()
    {
        base.OnTransitionInComplete();
        if (pass != null || offer.TrafficSource != IAPTrafficSource.Season_Upsell) return;
        Logger.Warn("SeasonPurchasePremiumPassUpsellDialog was shown without any season premium shop item available to buy."
            + " we have force closed the dialog.");
        Close();
    }

    protected override void OnTransitionOutComplete()
    {
        base.OnTransitionOutComplete();
        playSongScreenController.PlayCurrentSong();
    }

    protected override void OnUpdate()
    {
        // The season may end while somebody thinks about it.
        if (State == ScreenState.Active
            && (pass?.ExpiryTime ?? userSeasons.ActiveSeasonEndTime) <= userSeasons.ExecutionTimestampWithOffset) Close();
    }
}
