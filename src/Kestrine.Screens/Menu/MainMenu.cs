using System.Collections;
using Kestrine.Game.Social;
using Kestrine.Game.Tutorials;
using Kestrine.Game.Widgets.Currencies;

namespace Kestrine.Screens.Menu;

/// <summary>The number of new things in a tab. Features bind their badges as a collection, and the tab shows the sum.</summary>
public interface IMenuTabBadge
{
    MainMenuModel.Tab Tab { get; }
    int Count { get; }
    /// <summary>Whether the new things in the tab are rewards that the player only has to collect.</summary>
    bool CanBeClaimed => false;
}

/// <summary>The menu bar with its tabs and their badges.</summary>
public sealed class MainMenu : UIScreen, IIgnoresBackButton
{
    [Inject] readonly MainMenuModel model = null!;
    [Inject] readonly MainMenuController controller = null!;
    [Inject] readonly DiContainer container = null!;
    [Inject] readonly Signal<PlaySongScreenAnimationStart> homeAnimationStart = null!;
    [Inject] readonly Signal<PlaySongScreenAnimationEnd> homeAnimationEnd = null!;
    [Inject] readonly Signal<TransactionStepUnseenEvent<CurrencyTransactionStep>> currencyGained = null!;
    [Inject] readonly Signal<TransactionStepUnseenEvent<SongAddedTransactionStep>> songAdded = null!;
    [Inject] readonly Signal<SocialFeedDisplayListChanged> friendsChanged = null!;
    [Inject] readonly Signal<FtueStateInvalidatedEvent> ftueStateInvalidated = null!;

    [Authored] MenuTabButton[] tabs = [];
    [Authored] FlowMotion show = null!;
    [Authored] FlowMotion hide = null!;
    [Authored] CanvasGroup? canvasGroup = null;
    /// <summary>Shows the number of gifts in the shop, instead of the badge on its tab.</summary>
    [Authored] Rooster? shop_gemsRooster = null;

    bool visible = true, homescreenAnimating;

    /// <summary>Raised when the badges were refreshed, for other markers on the tabs. Not raised while rewards fly.</summary>
    public event Action? Refreshed;

    IMenuTabBadge[] Badges => field ??= container.Resolve<IMenuTabBadge[]>() ?? [];

    [Inject]
    void PostInjectInitialise()
    {
        foreach (var tab in tabs) tab.Setup(() => controller.Open(tab.Tab), isOn: false);
        model.ActiveTabChanged += HandleTabChanged;
        Object.Destroyed += _ => model.ActiveTabChanged -= HandleTabChanged;
        eventBus.AddListener<UIDialogCloseEvent>(_ => RefreshIfOpen(), Object);
        homeAnimationStart.Add(_ => SetHomescreenAnimating(true), this);
        homeAnimationEnd.Add(_ => SetHomescreenAnimating(false), this);
        currencyGained.Add(_ => RefreshIfOpen(), this);
        songAdded.Add(_ => RefreshIfOpen(), this);
        friendsChanged.Add(_ => RefreshIfOpen(), this);
        ftueStateInvalidated.Add(_ => RefreshIfOpen(), this);
    }

    public bool IsVisible
    {
        get => visible;
        set
        {
            if (visible == value) return;
            visible = value;
            if (value) MotionPair.Play(show, hide, instant: false);
            else MotionPair.Play(hide, show, instant: false);
            if (!canvasGroup) canvasGroup = Object.AddMissingComponent<CanvasGroup>();
            canvasGroup.BlocksTouches = value;
            canvasGroup.Interactable = value;
            if (value) SetBackgroundActive(true);
            else StartRoutine(RestBackground());
        }
    }

    /// <summary>
    /// Hides the background when the bar has gone. The next screen covers the background anyway, so drawing it would be a waste.
    /// </summary>
    IEnumerator RestBackground()
    {
        while (hide && hide.IsPlaying) yield return null;
        if (!visible) SetBackgroundActive(false);
    }

    void SetBackgroundActive(bool isActive) => screenManager!.RequestScreen<FrontendBackgroundScreen>(background =>
    {
        if (background) background.Object.Active = isActive;
    }, lockInput: false);

    public MenuTabButton? FindTab(MainMenuModel.Tab tab) => Array.Find(tabs, candidate => candidate.Tab == tab && candidate.Object.Active);

    public void Setup(bool visible)
    {
        this.visible = visible;
        // A menu bar that hasn't opened yet is hidden during its entrance.
        if (!visible && State != ScreenState.Inactive) MotionPair.Play(hide, show, instant: true);
        HandleTabChanged(model.ActiveTab);
    }

    void HandleTabChanged(MainMenuModel.Tab active)
    {
        RefreshRoostering();
        foreach (var tab in tabs)
            if (tab.IsOn != (tab.Tab == active)) tab.IsOn = tab.Tab == active;
    }

    /// <summary>Refreshes the badges, but not during a play, while the bar is closed.</summary>
    void RefreshIfOpen()
    {
        if (State != ScreenState.Inactive) RefreshRoostering();
    }

    void SetHomescreenAnimating(bool animating)
    {
        homescreenAnimating = animating;
        RefreshRoostering();
    }

    /// <summary>Refreshes the tabs and their badges. The open tab has no badge, and no tab has one while rewards fly.</summary>
    public void RefreshRoostering()
    {
        foreach (var tab in tabs)
        {
            // The open tab stays until another has taken its place.
            tab.Object.Active = tab.Tab == model.ActiveTab || controller.Has(tab.Tab);
            var waiting = homescreenAnimating || tab.Tab == model.ActiveTab
                ? [] : Array.FindAll(Badges, badge => badge.Tab == tab.Tab && badge.Count > 0);
            var count = waiting.Sum(static badge => badge.Count);
            var isClaimable = Array.Exists(waiting, static badge => badge.CanBeClaimed);
            var gifts = tab.Tab == MainMenuModel.Tab.Shop ? shop_gemsRooster : null;
            if (gifts && !homescreenAnimating) gifts.SetAlertRooster(isClaimable, count);
            tab.EnableRooster(count > 0 && !(gifts && isClaimable), count);
            tab.SetLook(controller.IsLocked(tab.Tab), isClaimable);
        }
        if (!homescreenAnimating) Refreshed?.Invoke();
    }

    protected override IEnumerator TransitionIn()
    {
        HandleTabChanged(model.ActiveTab);
        if (visible) show.PlayFromStart();
        else MotionPair.Play(hide, show, instant: true);
        while (visible && show.IsPlaying) yield return null;
    }
}
