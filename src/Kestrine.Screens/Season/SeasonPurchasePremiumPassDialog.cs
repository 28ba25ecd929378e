using System.Collections;
using Kestrine.Screens.Home;
using Kestrine.Screens.Payments;
using Kestrine.Screens.Rewards;
using Kestrine.Screens.Shop;

namespace Kestrine.Screens.Season;

/// <summary>Offers the season's pass, and shows its rewards: those that the player gets at once, and those of later levels.</summary>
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
    /// <summary>Shows the pass with the look that the configuration defines.</summary>
    [Authored] Season_PremiumPassElement? seasonPremiumPassElement = null;
    [Authored] TamberText? description = null;
    /// <summary>Shows one of the pass's advantages. It is copied for each advantage in the configuration.</summary>
    [Authored] SeasonRewardHilightElement? highlightTemplate = null;
    /// <summary>Hidden if the dialog only shows the pass's rewards.</summary>
    [Authored] SceneObject? buyButton = null;
    [Authored] ScrollView? scrollRect = null;
    [Authored] RewardWithButtonElement? rewardTemplate = null;
    [Authored] SceneObject? reachedRewardsHolder = null, futureRewardsHolder = null;
    /// <summary>
    /// The title of the rewards for reached levels. It says whether the player gets them by buying the pass, or already has them.
    /// </summary>
    [Authored] TamberText? reachedRewardsTitle = null;
    /// <summary>
    /// Objects such as titles. <see cref="hasReachedRewardGOs"/> are visible only if there are reached rewards, and
    /// <see cref="hasFutureRewardGOs"/> only if there are future ones.
    /// </summary>
    [Authored] SceneObject[] hasReachedRewardGOs = [], hasFutureRewardGOs = [];
    /// <summary>The list of the season's songs, each of which the player can listen to.</summary>
    [Authored] ShopSongListElement? seasonSongs = null;
    [Authored] SceneObject? seasonSongsArea = null;
    /// <summary>
    /// The area for all rewards of the pass's regular levels, no matter which level the player has reached. It may contain a title, too.
    /// </summary>
    [Authored] SceneObject? rewardsArea = null;
    [Authored] UIButton[] closeButtons = [];

    /// <summary>
    /// The copies of <see cref="highlightTemplate"/> and <see cref="rewardTemplate"/>. They are replaced whenever the dialog is set up.
    /// </summary>
    readonly List<Component> spawned = [];
    PremiumSeasonPassShopItem? pass;
    IAPTrafficSource trafficSource;
    bool isSetUp;

    /// <summary>Whether the pass was bought while the dialog was open.</summary>
    public bool WasPurchased => pass != null && userSeasons.PremiumPassActive;

    /// <summary>The element whose carousel plays the season's songs.</summary>
    SeasonElement? Season => passElement || !seasonPremiumPassElement ? passElement : seasonPremiumPassElement.SeasonElement;
    /// <summary>
    /// The parent of the reached rewards. If the template has neither a holder for them nor a <see cref="rewardsArea"/>, this is the parent
    /// of <see cref="rewardTemplate"/>.
    /// </summary>
    SceneObject? ReachedRewardsPlace =>
        reachedRewardsHolder || rewardsArea || !rewardTemplate ? reachedRewardsHolder : rewardTemplate.Object.Parent;

    [Inject]
    void Listen()
    {
        if (highlightTemplate) highlightTemplate.Object.Active = false;
        if (rewardTemplate) rewardTemplate.Object.Active = false;
        // The carousel pauses while a dialog with the offer's details is open in front of this one.
        detailsChanged.Add(change =>
        {
            if (State == ScreenState.Active && Season) Season.PauseCarouselBehaviour(change.Opened || seasonSongs);
        }, this);
        // If a payment fails, a dialog that appeared by itself stays open. A dialog that the player opened on the season's screen closes.
        if (offer) offer.PurchaseEnded += isSettled =>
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

    /// <summary>Tutorials may open the dialog without calling Setup. Then it offers the pass that is currently on sale.</summary>
    protected override IEnumerator TransitionIn()
    {
        if (!isSetUp) Setup(premiumSeasonPassShopSystem.GetActiveShopItem(), IAPTrafficSource.Season_Upsell);
        isSetUp = false;
        return base.TransitionIn();
    }

    /// <param name="pass">The offer of the pass. Null if the player already has the pass, or can't buy it now.</param>
    public void Setup(PremiumSeasonPassShopItem? pass, IAPTrafficSource trafficSource = IAPTrafficSource.Season)
    {
        this.pass = pass;
        this.trafficSource = trafficSource;
        isSetUp = true;

        // For the shop, this dialog counts as a dialog with an offer's details. So the shop pauses its songs until the dialog has closed.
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
        // Bonus levels aren't included.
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
        // If there is a list of songs, the player chooses there what is played. Then the carousel pauses.
        if (Season) Season.PauseCarouselBehaviour(seasonSongs);
        if (seasonSongs) seasonSongs.Setup(all.premiumBeatmapsRewarded.Beatmaps);
    }

    /// <summary>
    /// Shows the rewards of these levels. If the player already owned a reward, its replacement is shown. If a level has been claimed, the
    /// reward that it really gave is shown.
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
        // Only the holders are hidden if they are empty. The template's parent stays visible, since it may contain other objects.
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
        // The season's element resumes its carousel after it has shown the songs. If this dialog lists the songs, too, the carousel has to
        // stay paused, so the season's songs are shown without that element.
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
