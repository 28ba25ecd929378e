using System.Collections;
using Kestrine.Game.Social;
using Kestrine.Game.UI.Animation.Chains;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Game.Widgets.Players;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Journey;

/// <summary>Shows the player's venue and their stars beside the currency bar.</summary>
public sealed class CurrencyHUDProfileElement : UIScreen, IIgnoresBackButton
{
    [Inject] readonly UserStarMilestones userStarMilestones = null!;
    [Inject] readonly SocialPlayers socialPlayers = null!;
    [Inject] readonly Signal<TransactionStepSeenEvent<VenueUnlockedTransactionStep>> venueUnlockedSeen = null!;
    [Inject] readonly Requirements requirements = null!;

    [Authored] FlowMotion? ShowAnimation = null, HideAnimation = null;
    /// <summary>Brings this element in as a part of a longer sequence.</summary>
    [Authored] public CoroutineChainStep? ShowAnimationStep = null;
    [Authored] StarMilestonesHomescreenTotalizer? normalTotalizer = null;
    /// <summary>The stars' counter for new players, who don't know the star road yet.</summary>
    [Authored] CurrencyTotalizerElement? ftueTotalizer = null;
    [Authored] VenueElement? venueElement = null;
    /// <summary>Leads to the player's own page.</summary>
    [Authored] ProfileElement profileElement = null!;
    /// <summary>A button that leads to the player's own page, for templates in which more than the picture can be tapped.</summary>
    [Authored] UIButton? showProfileButton = null;

    CurrencyHUD? currencyHUD;

    public bool IsVisible { get; private set; } = true;
    /// <summary>The counter that stars fly to.</summary>
    public CurrencyTotalizerElement? ActiveTotalizer { get; private set; }

    [Inject]
    void Listen()
    {
        eventBus.AddListener<SetProfileElementVisibility>(request => SetVisible(request.Visible, request.SkipAnimation), Object);
        showProfileButton.TryAddListener(ShowProfile);
        venueUnlockedSeen.Add(_ => Setup(), this);
        MotionPair.Connect(ShowAnimationStep, ShowAnimation, HideAnimation);
    }

    protected override void OnStarted() => screenManager!.UseScreen<CurrencyHUD>(this, hud =>
    {
        currencyHUD = hud;
        ShowCounter();
    });

    protected override void OnDestroyed()
    {
        if (currencyHUD) currencyHUD.UnregisterTotalizer(ActiveTotalizer);
    }

    void ShowCounter()
    {
        var isKnown = requirements.IsRequirementsMet(gameConfig!.FtueConfig.showProfileElementRequirement);
        var counter = isKnown ? normalTotalizer : ftueTotalizer;
        GameObjectUtils.SetActiveIfExists(normalTotalizer, isKnown);
        GameObjectUtils.SetActiveIfExists(ftueTotalizer, !isKnown);
        if (!currencyHUD || counter == ActiveTotalizer) return;
        if (ActiveTotalizer) currencyHUD.UnregisterTotalizer(ActiveTotalizer);
        ActiveTotalizer = counter;
        if (counter) currencyHUD.RegisterTotalizer(counter.Currency, counter);
    }

    protected override IEnumerator TransitionIn()
    {
        Setup();
        yield break;
    }

    /// <summary>Shows the player's venue. A new venue appears here only after the player has seen it open.</summary>
    public void Setup()
    {
        ShowCounter();
        profileElement.Setup(socialPlayers.User, ShowProfile);
        if (!venueElement) return;
        venueElement.Setup(userStarMilestones.SortedVenues
            .Take(userStarMilestones.SortedVenues.ToList().IndexOf(userStarMilestones.CurrentVenue!) + 1)
            .LastOrDefault(userStarMilestones.HasSeenVenueReward));
    }

    void ShowProfile()
    {
        if (IsVisible) screenManager!.RequestDialog<ProfileScreen>(static profile => profile.GotoTab(ProfileScreen.ProfileScreenTab.Stats));
    }

    public void SetVisible(bool visible, bool instant)
    {
        if (IsVisible == visible) return;
        IsVisible = visible;
        if (visible)
        {
            // The player may have learned about the star road in the meantime, which changes the counter.
            ShowCounter();
            MotionPair.Play(ShowAnimation, HideAnimation, instant);
        }
        else MotionPair.Play(HideAnimation, ShowAnimation, instant);
    }

    /// <summary>
    /// Updates the element after a longer sequence has shown it. To be called by sequences that play <see cref="ShowAnimationStep"/>.
    /// </summary>
    public void MarkAsTransitionedIn()
    {
        IsVisible = true;
        ShowCounter();
        RefreshState();
    }

    /// <summary>Updates the mark for rewards that can be claimed on the star road.</summary>
    public void RefreshState()
    {
        if (normalTotalizer) normalTotalizer.RefreshState();
    }
}
