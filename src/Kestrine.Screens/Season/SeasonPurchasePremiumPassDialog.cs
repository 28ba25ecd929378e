using System.Collections;
using Kestrine.Screens.Home;
using Kestrine.Screens.Payments;
using Kestrine.Screens.Rewards;
using Kestrine.Screens.Shop;

namespace Kestrine.Screens.Season;

/// <summary>Offers the season's pass, and shows its rewards: those that the player gets at once, and those of the levels ahead.</summary>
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
    /// <summary>Shows the pass with the look that the configuration names.</summary>
    [Authored] Season_PremiumPassElement? seasonPremiumPassElement = null;
    [Authored] TamberText? description = null;
    /// <summary>Praises the pass, once for each line that the configuration has.</summary>
    [Authored] SeasonRewardHilightElement? highlightTemplate = null;
    /// <summary>Hidden when the dialog only shows what the pass gives.</summary>
    [Authored] SceneObject? buyButton = null;
    [Authored] ScrollView? scrollRect = null;
    [Authored] RewardWithButtonElement? rewardTemplate = null;
    [Authored] SceneObject? reachedRewardsHolder = null, futureRewardsHolder = null;
    /// <summary>Says that the player gets these rewards at once with the pass, or that they have them already.</summary>
    [Authored] TamberText? reachedRewardsTitle = null;
    /// <summary>Shown only if there are reached, or future, rewards: their titles, for example.</summary>
    [Authored] SceneObject[] hasReachedRewardGOs = [], hasFutureRewardGOs = [];
    /// <summary>The season's songs, which the player can listen to one by one, and the area around them.</summary>
    [Authored] ShopSongListElement? seasonSongs = null;
    [Authored] SceneObject? seasonSongsArea = null;
    /// <summary>Holds all rewards of the pass's regular levels, whatever level the player has reached. It may hold a title, too.</summary>
    [Authored] SceneObject? rewardsArea = null;
    [Authored] UIButton[] closeButtons = [];

    /// <summary>The clones of both templates. They are replaced whenever the dialog is set up.</summary>
    readonly List<Component> spawned = [];
    PremiumSeasonPassShopItem? pass;
    IAPTrafficSource trafficSource;
    bool isSetUp;

    /// <summary>Whether the pass was bought while the dialog was open.</summary>
    public bool WasPurchased => pass != null && userSeasons.PremiumPassActive;

    /// <summary>The element whose carousel plays the season's songs.</summary>
    SeasonElement? Season => passElement || !seasonPremiumPassElement ? passElement : seasonPremiumPassElement.SeasonElement;
    /// <summary>
    /// The parent of the reached rewards. Without a holder, that is the template's parent, unless the template serves the area of all
    /// rewards.
    /// </summary>
    SceneObject? ReachedRewardsPlace =>
        reachedRewardsHolder || rewardsArea || !rewardTemplate ? reachedRewardsHolder : rewardTemplate.Object.Parent;

    [Inject]
    void Listen()
    {
        if (highlightTemplate) highlightTemplate.Object.Active = false;
        if (rewardTemplate) rewardTemplate.Object.Active = false;
        // The carousel pauses while the offer's details are open above this dialog.
        detailsChanged.Add(change =>
        {
            if (State == ScreenState.Active && Season) Season.PauseCarouselBehaviour(change.Opened || seasonSongs);
        }, this);
        // After a payment that came to nothing, an upsell stays open. A dialog that the player opened from the season closes.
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

    /// <summary>A tutorial may open the dialog without setting it up. Then it offers the pass that is on sale.</summary>
    protected override IEnumerator TransitionIn()
    {
        if (!isSetUp) Setup(premiumSeasonPassShopSystem.GetActiveShopItem(), IAPTrafficSource.Season_Upsell);
        isSetUp = false;
        return base.TransitionIn();
    }

    /// <param name="pass">Null if the player has the pass, or can't buy it now.</param>
    public void Setup(PremiumSeasonPassShopItem? pass, IAPTrafficSource trafficSource = IAPTrafficSource.Season)
    {
        this.pass = pass;
        this.trafficSource = trafficSource;
        isSetUp = true;

        // The shop treats this dialog as the offer's details, and pauses its songs until it has closed.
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
        // Bonus levels aren't advertised.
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
        // If there is a list of songs, the player chooses there what is heard, and the carousel pauses.
        if (Season) Season.PauseCarouselBehaviour(seasonSongs);
        if (seasonSongs) seasonSongs.Setup(all.premiumBeatmapsRewarded.Beatmaps);
    }

    /// <summary>
    /// Shows the levels' rewards. One that the player owns already is shown as its replacement, and a claimed one as what it really gave.
    /// </summary>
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
        // Only the holders are hidden when they are empty: the template's parent may contain other things, too.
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
        // The season's element resumes its carousel after the box. Beside a list of songs, the carousel must stay paused.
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
        // The offer or the season may end while the dialog is open.
        if (State == ScreenState.Active
            && (pass?.ExpiryTime ?? userSeasons.ActiveSeasonEndTime) <= userSeasons.ExecutionTimestampWithOffset) Close();
    }
}
