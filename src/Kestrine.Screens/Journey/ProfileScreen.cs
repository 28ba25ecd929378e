using System.Collections;
using Kestrine.Game.Social;
using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Players;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.PlayerName;
using Kestrine.Screens.Popups;
using Kestrine.Screens.Profile;
using Kestrine.Screens.Shop;
using Quillon.UI.Animation.Controls;
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Screens.Journey;

/// <summary>The player's own profile: on one page their card and what they have done, on the other the star road.</summary>
public sealed class ProfileScreen : UIDialog, IBackButtonHandler
{
    public enum ProfileScreenTab { Invalid, Stats, Journey }

    [Inject] readonly ProfileStatsDataProvider profileDataProvider = null!;
    [Inject] readonly SocialLeaderboards leaderboards = null!;
    [Inject] readonly LeaderboardNaming leaderboardNaming = null!;
    [Inject] readonly SocialPlayers socialPlayers = null!;
    [Inject] readonly KestrineAppAnalytics analytics = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly PlayerNameChangeScreenController playerNameChangeScreenController = null!;
    [Inject] readonly PlayerNameChangeSystem playerNameChangeSystem = null!;
    [Inject] readonly PlayerNameChangeShopSystem playerNameChangeShopSystem = null!;
    [Inject] readonly ShopItemDialogs shopItemDialogs = null!;
    [Inject] readonly PlaySongScreenController playSongScreenController = null!;

    [Authored] MenuTabButton? statsTab = null, journeyTab = null;
    [Authored] SceneObject tabsRoot = null!, statsPage = null!;
    /// <summary>On while the statistics page is open.</summary>
    [Authored] FlowToggle? statsTabToggle = null;
    [Authored] StarMilestonesScreen? milestoneScreen = null;
    [Authored] ProfileElement? profileElement = null;
    [Authored] ProfileStatsElement? statsUi = null;
    /// <summary>All stars that the player has.</summary>
    [Authored] GradeSummaryEntry? starEntry = null;
    [Authored] UIButton copyIdBtn = null!, changeNameButton = null!;
    /// <summary>The animations that hide everything around the page while a new venue opens, and show it again.</summary>
    [Authored] FlowMotion? hideHudAnimation = null, showHudAnimation = null;
    [Authored] UIButton[] closeButtons = [];

    ProfileScreenTab startingTab = ProfileScreenTab.Stats;
    QLLocker.LockToken? playSongScreenShowToken;
    Action? onClose;
    bool playHomescreenSong = true, showingHud = true;

    public StarMilestonesScreen? StartMilestoneScreen => milestoneScreen;

    [Inject]
    void Listen(Signal<EnableTabsEvent> enableTabs, Signal<GradeCountsChangedEvent> gradeCountsChanged)
    {
        // Everything around the page is hidden while new venues open.
        enableTabs.Add(tabs =>
        {
            tabsRoot.Active = tabs.Enable;
            if (tabs.Enable) EnsureHudShown();
            else EnsureHudHidden();
        }, this);
        gradeCountsChanged.Add(_ =>
        {
            if (statsUi && statsPage.Active) statsUi.Setup(profileDataProvider.UpdateUserStatsData());
        }, this);

        statsPage.Active = false;
        GameObjectUtils.SetActiveIfExists(milestoneScreen, false);
        if (statsTab) statsTab.Setup(() => GotoTab(ProfileScreenTab.Stats), isOn: false);
        if (journeyTab) journeyTab.Setup(() => GotoTab(ProfileScreenTab.Journey), isOn: false);

        AddExits(() =>
        {
            if (showingHud) TryClose();
        }, closeButtons);
        copyIdBtn.AddListener(CopyTag);
        socialPlayers.User.Changed.Add(_ => ShowButtons(), this);
        changeNameButton.AddListener(ChangeName);
    }

    public void EnsureHudHidden() => ShowHud(false);

    /// <summary>Shows everything around the page. If it is shown already, the animation is skipped to its end.</summary>
    public void EnsureHudShown()
    {
        if (!showingHud) ShowHud(true);
        else if (showHudAnimation && !showHudAnimation.IsPlaying)
        {
            showHudAnimation.PlayFromStart();
            showHudAnimation.Skip();
        }
    }

    void ShowHud(bool shown)
    {
        if (showingHud == shown) return;
        showingHud = shown;
        var (next, before) = shown ? (showHudAnimation, hideHudAnimation) : (hideHudAnimation, showHudAnimation);
        if (before && before.IsPlaying) before.Skip();
        if (next) next.PlayFromStart();
    }

    /// <summary>Whether the back button closes the profile. Not while the star road shows new venues or rewards.</summary>
    public bool CanCloseByBackButton() =>
        showingHud && !(milestoneScreen && milestoneScreen.IsBusy && milestoneScreen.Object.ActiveInHierarchy);

    public bool OnBackButton()
    {
        if (!CanCloseByBackButton() || !CanClose()) return true;
        Close();
        return false;
    }

    protected override IEnumerator TransitionIn()
    {
        eventBus.Fire(new PostAudioTrigger(gameConfig!.Audio.UIOverlayProfileAppear));
        EnsureHudShown();
        var stats = profileDataProvider.UpdateUserStatsData();
        if (starEntry) starEntry.Setup(null, stats.TotalStars);
        LoadGlobalRanks();
        HandleTabChange();
        return base.TransitionIn();
    }

    protected override void OnTransitionInComplete()
    {
        base.OnTransitionInComplete();
        if (playSongScreenController.Active) playSongScreenShowToken ??= playSongScreenController.HideSongElements();
        if (startingTab == ProfileScreenTab.Journey && milestoneScreen) StartRoutine(milestoneScreen.AnimateIn());
    }

    /// <summary>
    /// Sets a callback for the next time the profile closes, no matter whether the player or the game closes it. It is called only once.
    /// </summary>
    public void SetOnCloseCallback(Action? onClose) => this.onClose = onClose;

    /// <param name="playHomescreenSong">False if something else with its own music follows.</param>
    public void CloseWithSongOption(bool playHomescreenSong, bool callOnClose)
    {
        if (!CanClose()) return;
        this.playHomescreenSong = playHomescreenSong;
        if (!callOnClose) onClose = null;
        Close();
    }

    /// <summary>Opens a tab. Before the profile opens, this sets its first tab: Invalid keeps the tab that was open last.</summary>
    public void GotoTab(ProfileScreenTab tab)
    {
        if (tab != ProfileScreenTab.Invalid) startingTab = tab;
        if (State == ScreenState.Active) HandleTabChange();
    }

    void HandleTabChange()
    {
        var road = startingTab == ProfileScreenTab.Journey ? milestoneScreen : null;
        bool isOnRoad = road;
        if (statsTab) statsTab.IsOn = !isOnRoad;
        if (journeyTab) journeyTab.IsOn = isOnRoad;
        if (statsTabToggle) statsTabToggle.IsOn = !isOnRoad;
        if ((road ? road.Object : statsPage).Active) return;

        // The star road may have played a venue's songs, so the home screen's song is started again.
        if (milestoneScreen && milestoneScreen.Object.Active) playSongScreenController.PlayCurrentSong();
        HidePages();

        if (!road)
        {
            statsPage.Active = true;
            ShowStats();
            return;
        }
        road.Object.Active = true;
        road.Setup();
        if (State == ScreenState.Active) StartRoutine(road.AnimateIn());
    }

    void HidePages()
    {
        statsPage.Active = false;
        if (!milestoneScreen || !milestoneScreen.Object.Active) return;
        milestoneScreen.AnimateOut();
        milestoneScreen.Object.Active = false;
    }

    void ShowStats()
    {
        ShowButtons();
        if (profileElement) profileElement.Setup(socialPlayers.User);
        if (statsUi) statsUi.Setup(profileDataProvider.UpdateUserStatsData());
    }

    public void RefreshGlobalRank()
    {
        if (statsUi && statsPage.Active) statsUi.RefreshGlobalRanks();
    }

    void LoadGlobalRanks()
    {
        foreach (var type in new[] { BeatmapVariantType.Regular, BeatmapVariantType.Promode })
            leaderboards.TryLoadNext(leaderboardNaming.GetGlobalLeaderboardInfo(type, friendsOnly: false), targetTotalListCount: 1, _ =>
            {
                if (this) RefreshGlobalRank();
            });
    }

    protected override IEnumerator TransitionOut()
    {
        ReleaseSongElements();
        eventBus.Fire(new PostAudioTrigger(gameConfig!.Audio.UIOverlayProfileDisappear));
        return base.TransitionOut();
    }

    protected override void OnTransitionOutComplete()
    {
        base.OnTransitionOutComplete();
        HidePages();
        if (playHomescreenSong) playSongScreenController.PlayCurrentSong();
        playHomescreenSong = true;
        var closed = onClose;
        onClose = null;
        closed?.Invoke();
    }

    void ReleaseSongElements()
    {
        playSongScreenShowToken?.Release();
        playSongScreenShowToken = null;
    }

    protected override void OnDestroyed()
    {
        ReleaseSongElements();
        base.OnDestroyed();
    }

    /// <summary>Hides the buttons that the player can't use now, for copying their tag and for changing their name.</summary>
    void ShowButtons()
    {
        copyIdBtn.Object.Active = featureFlags.FriendListEnabled && socialPlayers.User.Name.Length > 0;
        changeNameButton.Object.Active = playerNameChangeScreenController.CanTakeNameNow || NameChangeOffer != null;
    }

    void CopyTag()
    {
        var tag = socialPlayers.User.UniqueName!;
        Clipboard.Text = tag;
        analytics.TrackEvent(analytics.GetEvent(SocialCopyTagEvent).Add(copy_source, "profile"));
        screenManager!.ShowWarning(TamberLang.GetTranslator("menu-profile-copiedtag").Bind("name", tag));
    }

    /// <summary>The offer of a name change. Null if the name can't be changed any more, even if the shop still has the offer.</summary>
    PlayerNameChangeShopItem? NameChangeOffer =>
        playerNameChangeSystem.CanChangeName() ? playerNameChangeShopSystem.GetActiveShopItem() : null;

    /// <summary>Lets the player change their name. If they have no change left, opens the offer for one.</summary>
    void ChangeName()
    {
        if (playerNameChangeScreenController.CanTakeNameNow)
            coroutineRunner.StartCoroutine(playerNameChangeScreenController.ShowCoroutine());
        else if (NameChangeOffer is { } offer)
            shopItemDialogs.Open(offer);
    }
}
