using System.Collections;
using Kestrine.Screens.Home;
using Kestrine.Screens.Payments;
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
    [Inject] readonly Signal<ShopItemDetailsDialogEvent> detailsChanged = null!;

    [Authored] ShopItemElement? offer = null;
    [Authored] SeasonElement? passElement = null;
    /// <summary>The pass as the configuration lets it look.</summary>
    [Authored] Season_PremiumPassElement? seasonPremiumPassElement = null;
    [Authored] TamberText? description = null;
    /// <summary>Praises the pass, once for each line that the configuration has.</summary>
    [Authored] SeasonRewardHilightElement? highlightTemplate = null;
    /// <summary>Out of sight for who only wants to know what the pass gives.</summary>
    [Authored] SceneObject? buyButton = null;
    [Authored] ScrollView? scrollRect = null;
    [Authored] RewardWithButtonElement? rewardTemplate = null;
    [Authored] SceneObject? reachedRewardsHolder = null, futureRewardsHolder = null;
    /// <summary>A promise to who thinks about buying; who has the pass has those rewards, too.</summary>
    [Authored] TamberText? reachedRewardsTitle = null;
    /// <summary>Come and go with those rewards, as their titles do.</summary>
    [Authored] SceneObject[] hasReachedRewardGOs = [], hasFutureRewardGOs = [];
    /// <summary>The songs that the pass gives, to be heard one by one, and what stands around them.</summary>
    [Authored] ShopSongListElement? seasonSongs = null;
    [Authored] SceneObject? seasonSongsArea = null;
    /// <summary>For all that it gives, bonus levels included, whatever the player has reached. It may hold a title, too.</summary>
    [Authored] SceneObject? rewardsArea = null;
    [Authored] UIButton[] closeButtons = [];

    /// <summary>Lines and rewards of the season that runs.</summary>
    readonly List<Component> spawned = [];
    PremiumSeasonPassShopItem? pass;
    IAPTrafficSource trafficSource;
    bool isSetUp;

    /// <summary>On this visit.</summary>
    public bool WasPurchased => pass != null && userSeasons.PremiumPassActive;

    /// <summary>Whose songs are heard.</summary>
    SeasonElement? Season => passElement || !seasonPremiumPassElement ? passElement : seasonPremiumPassElement.SeasonElement;
    /// <summary>Without a holder they lie beside their template, unless that is there for all rewards.</summary>
    SceneObject? ReachedRewardsPlace =>
        reachedRewardsHolder || rewardsArea || !rewardTemplate ? reachedRewardsHolder : rewardTemplate.Object.Parent;

    [Inject]
    void Listen()
    {
        if (highlightTemplate) highlightTemplate.Object.Active = false;
        if (rewardTemplate) rewardTemplate.Object.Active = false;
        // The offer's own details may lie above it.
        detailsChanged.Add(change =>
        {
            if (State == ScreenState.Active && Season) Season.PauseCarouselBehaviour(change.Opened || seasonSongs);
        }, this);
        // Whoever has come for the pass goes back to the season; an offer that came to them waits for an answer.
        if (offer) offer.Decided += isSettled =>
        {
            if (isSettled || trafficSource != IAPTrafficSource.Season_Upsell) TryClose();
        };
        AddExits(closeButtons);
    }

    void ShowHighlights()
    {
        if (!highlightTemplate) return;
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
        (this.pass, this.trafficSource, isSetUp) = (pass, trafficSource, true);
        // To the shop these are the pass's details: its songs wait until they have gone.
        detailsChanged.Dispatch(new(Opened: true, FromBuying: false));
        if (offer) offer.TrafficSource = trafficSource;
        if (offer && pass != null) offer.Setup(pass);
        else if (offer && offer.Object != Object) offer.Object.Active = false;
        GameObjectUtils.SetActiveIfExists(buyButton, pass != null && (!offer || offer.Offer != null));
        if (passElement) passElement.Refresh();
        if (seasonPremiumPassElement) seasonPremiumPassElement.Refresh();
        UIUtils.TrySetLoc(description, seasonsFrontEnd.CreatePassTranslator());
        foreach (var element in spawned) element.Object.Destroy();
        spawned.Clear();
        ShowHighlights();
        UIUtils.TrySetLoc(reachedRewardsTitle, userSeasons.PremiumPassActive ? "season-pass-yours" : "season-pass-at-once");
        // Bonus levels are a bonus.
        var regular = Enumerable.Range(0, Math.Min(userSeasons.ActivePassLevels.Length, userSeasons.FirstBonusLevel - 1 ?? int.MaxValue))
            .ToList();
        Show(regular.Take(userSeasons.LevelIndex + 1), ReachedRewardsPlace, hasReachedRewardGOs);
        Show(regular.Skip(userSeasons.LevelIndex + 1), futureRewardsHolder, hasFutureRewardGOs);
        ShowAllRewards();
        if (scrollRect) scrollRect.NormalizedPosition = Vector2.UnitY;
    }

    void ShowAllRewards()
    {
        var all = userSeasons.SeasonRewards;
        var holdsTemplate = rewardsArea && rewardTemplate && rewardTemplate.Object.IsChildOf(rewardsArea);
        Spawn(all.premiumCollatedRewards, holdsTemplate ? rewardTemplate!.Object.Parent : rewardsArea);
        GameObjectUtils.SetActiveIfExists(rewardsArea, all.premiumCollatedRewards.Count > 0);
        GameObjectUtils.SetActiveIfExists(seasonSongsArea, all.premiumBeatmapsRewarded.Beatmaps.Any());
        // The list decides what is heard.
        if (Season) Season.PauseCarouselBehaviour(seasonSongs);
        if (seasonSongs) seasonSongs.Setup(all.premiumBeatmapsRewarded.Beatmaps);
    }

    /// <summary>Nobody pays for what they have: what comes in its place is shown, and of a claimed level what it gave.</summary>
    void Show(IEnumerable<int> levels, SceneObject? holder, SceneObject[] decorations)
    {
        List<RewardTemplateWrapper> stacks = [];
        foreach (var level in levels)
            seasonsFrontEnd.FindRewardToShow(userSeasons.CreateRewardPointer(level, UserSeasons.RewardType.Premium))
                ?.AddToWrappers(stacks, collate: true);
        foreach (var decoration in decorations) decoration.Active = holder && stacks.Count > 0;
        Spawn(stacks, holder);
    }

    void Spawn(List<RewardTemplateWrapper> stacks, SceneObject? holder)
    {
        if (!holder || !rewardTemplate) return;
        // What merely has the template in it may have anything else in it, too.
        if (holder == reachedRewardsHolder || holder == futureRewardsHolder) holder.Active = stacks.Count > 0;
        foreach (var stack in stacks)
        {
            var element = vantorFactory.InstantiateFromPrefab(rewardTemplate, holder)!;
            element.Object.Active = true;
            element.Setup(stack);
            spawned.Add(element);
            if (!element.Button) continue;
            element.Button.Interactable = stack.FirstReward is SeasonSongRewardTemplate;
            element.Button.AddListener(ShowSeasonBox);
        }
    }

    void ShowSeasonBox()
    {
        // Beside a list of songs, the season's carousel is to stay paused afterwards.
        if (Season && !seasonSongs) Season.OnSeasonBoxButtonClicked();
        else screenManager!.RequestDialog<SeasonBoxDetailsDialog>();
    }

    protected override void OnTransitionInComplete()
    {
        base.OnTransitionInComplete();
        if (pass != null || trafficSource != IAPTrafficSource.Season_Upsell) return;
        Logger.Warn("SeasonPurchasePremiumPassUpsellDialog was shown without any season premium shop item available to buy."
            + " we have force closed the dialog.");
        Close();
    }

    protected override void OnTransitionOutComplete()
    {
        base.OnTransitionOutComplete();
        playSongScreenController.PlayCurrentSong();
        detailsChanged.Dispatch(new(Opened: false, FromBuying: WasPurchased));
    }

    protected override void OnUpdate()
    {
        // The season may end while somebody thinks about it.
        if (State == ScreenState.Active
            && (pass?.ExpiryTime ?? userSeasons.ActiveSeasonEndTime) <= userSeasons.ExecutionTimestampWithOffset) Close();
    }
}
