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
    [Inject] readonly PlaySongScreenController playSongScreenController = null!;

    [Authored] ShopItemElement offer = null!;
    [Authored] SeasonElement passElement = null!;
    [Authored] TamberText description = null!;
    [Authored] ScrollView scrollRect = null!;
    [Authored] RewardElement rewardTemplate = null!;
    [Authored] SceneObject reachedRewardsHolder = null!, futureRewardsHolder = null!;
    /// <summary>Say what follows.</summary>
    [Authored] SceneObject reachedTitle = null!, futureTitle = null!;
    [Authored] UIButton[] closeButtons = [];

    readonly List<RewardElement> spawnedRewards = [];

    [Inject]
    void Listen()
    {
        rewardTemplate.Object.Active = false;
        offer.Decided += TryClose;
        AddExits(closeButtons);
    }

    public void Setup(PremiumSeasonPassShopItem pass)
    {
        offer.Setup(pass);
        passElement.Refresh();
        description.SetLoc(seasonsFrontEnd.CreateSeasonTranslator(seasonSettings.premiumPassRewardDescription));
        foreach (var element in spawnedRewards) element.Object.Destroy();
        spawnedRewards.Clear();
        // Bonus levels are a bonus.
        var regular = userSeasons.ActivePassLevels.Take(userSeasons.FirstBonusLevel - 1 ?? int.MaxValue).ToList();
        Show(regular.Take(userSeasons.LevelIndex + 1), reachedRewardsHolder, reachedTitle);
        Show(regular.Skip(userSeasons.LevelIndex + 1), futureRewardsHolder, futureTitle);
        scrollRect.NormalizedPosition = Vector2.UnitY;
    }

    void Show(IEnumerable<LiveOpsSeasonLevel> levels, SceneObject holder, SceneObject title)
    {
        List<RewardTemplateWrapper> stacks = [];
        foreach (var reward in levels.Select(static level => level.premiumReward))
            if (reward != null && userSeasons.CanClaimReward(reward, includeReplacement: true)) reward.AddToWrappers(stacks, collate: true);
        holder.Active = title.Active = stacks.Count > 0;
        foreach (var stack in stacks)
        {
            var element = vantorFactory.InstantiateFromPrefab(rewardTemplate, holder)!;
            element.Object.Active = true;
            element.Setup(stack);
            var button = element.Get<UIButton>()!;
            button.Interactable = stack.FirstReward is SeasonSongRewardTemplate;
            button.AddListener(() => screenManager!.RequestDialog<SeasonBoxDetailsDialog>());
            spawnedRewards.Add(element);
        }
    }

    protected override void OnTransitionOutComplete()
    {
        base.OnTransitionOutComplete();
        playSongScreenController.PlayCurrentSong();
    }

    protected override void OnUpdate()
    {
        // The season may end while somebody thinks about it.
        if (State == ScreenState.Active && offer.Offer?.Item.ExpiryTime <= userSeasons.ExecutionTimestampWithOffset) Close();
    }
}
