using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Social;
using Kestrine.Game.Widgets.Players;
using Kestrine.Screens.Journey;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Tutorials;

namespace Kestrine.Screens.Customisations;

/// <summary>
/// Four pages of cosmetic items, one at a time. The tab opens with the page that was shown last. When the player leaves the tab, new items
/// on the pages that were opened count as seen.
/// </summary>
public sealed class CustomisationsScreen : UIAnimationScreen, IBackButtonHandler
{
    public enum CustomisationsScreenTab { Invalid = 0, Skins = 1, Avatars = 2, Banners = 3, Emotes = 4 }

    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly TrackSkinSystem trackSkinSystem = null!;
    [Inject] readonly UserRoosters userRoosters = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly MainMenuController mainMenuController = null!;
    [Inject] readonly SocialPlayers socialPlayers = null!;

    [Authored] MenuTabButton skinsTab = null!, avatarsTab = null!, bannersTab = null!, emotesTab = null!;
    [Authored] ProfileElement? profileElement = null;
    [Authored] ProfileScreenTrackSkinsUI? trackSkinsUI = null;
    [Authored] ProfileIconElements? profileIconsUi = null;
    [Authored] ProfileScreenCallingCardElements? callingCardUi = null;
    [Authored] ProfileScreenEmotesElements? emotesUi = null;
    /// <summary>Covers the tab while it is still locked.</summary>
    [Authored] FtueTabsBlurBackground? ftueTabBlur = null;

    readonly HashSet<CustomisationsScreenTab> opened = [];
    CustomisationsScreenTab currentTab = CustomisationsScreenTab.Avatars;

    public override string AnalayticsTrackingName => "CustomisationsScreen";

    (CustomisationsScreenTab Tab, MenuTabButton Button, CosmeticsPicker? Picker)[] Pages => field ??=
    [
        (CustomisationsScreenTab.Skins, skinsTab, trackSkinsUI), (CustomisationsScreenTab.Avatars, avatarsTab, profileIconsUi),
        (CustomisationsScreenTab.Banners, bannersTab, callingCardUi), (CustomisationsScreenTab.Emotes, emotesTab, emotesUi),
    ];

    [Inject]
    void Listen()
    {
        skinsTab.Object.Active = featureFlags.TrackSkinsEnabled;
        foreach (var (tab, button, picker) in Pages)
        {
            GameObjectUtils.SetActiveIfExists(picker, false);
            button.Setup(() =>
            {
                // This callback also runs when the screen itself has switched the button on.
                if (tab != currentTab) GotoTab(tab);
            }, isOn: false);
        }
    }

    public MenuTabButton? GetTabFromTabType(CustomisationsScreenTab tab) => Array.Find(Pages, page => page.Tab == tab).Button;

    /// <summary>Sets the page that is shown when the tab opens.</summary>
    public void SetStartingTab(CustomisationsScreenTab tab)
    {
        if (tab != CustomisationsScreenTab.Skins || featureFlags.TrackSkinsEnabled) currentTab = tab;
    }

    protected override IEnumerator TransitionIn()
    {
        if (trackSkinSystem.ShouldShowTrackSkinFeatureUnlockedFtue())
        {
            SetStartingTab(CustomisationsScreenTab.Skins);
            if (gameConfig!.CosmeticSettings.trackSkinUnlockSeenFlag is { } seen)
                morvicClient.Execute(new SetFtueFlag_MorvicAudit(seen.Root) { Flag = seen, Value = true });
        }
        opened.Clear();
        eventBus.Fire(new SetMainMenuBackgroundEvent(MainMenuBackgroundMode.Darkened));
        if (profileElement) profileElement.Setup(socialPlayers.User, () =>
            screenManager!.RequestDialog<ProfileScreen>(static profile => profile.GotoTab(ProfileScreen.ProfileScreenTab.Stats)));
        ShowCurrentTab(refresh: true);
        return base.TransitionIn();
    }

    protected override void OnTransitionInComplete()
    {
        base.OnTransitionInComplete();
        if (ftueTabBlur) ftueTabBlur.OnMainScreenEnter();
    }

    public void GotoTab(CustomisationsScreenTab next)
    {
        SetStartingTab(next);
        ShowCurrentTab(refresh: false);
    }

    /// <param name="refresh">Whether the page is refreshed even if it is already shown.</param>
    void ShowCurrentTab(bool refresh)
    {
        opened.Add(currentTab);
        foreach (var (tab, button, picker) in Pages)
        {
            var isOpen = tab == currentTab;
            button.IsOn = isOpen;
            if (!picker || picker.Object.Active == isOpen && !(isOpen && refresh)) continue;
            picker.Object.Active = isOpen;
            if (isOpen) picker.TransitionIn();
            else picker.TransitionOut();
        }
        RefreshRoosters();
    }

    void RefreshRoosters()
    {
        foreach (var (tab, button, picker) in Pages)
        {
            var count = opened.Contains(tab) || !picker ? 0 : userRoosters.SearchCount(picker.NewItems);
            button.EnableRooster(count > 0, count);
        }
    }

    public IEnumerator ScrollTabToBottom()
    {
        if (Array.Find(Pages, page => page.Tab == currentTab).Picker is { } picker) yield return picker.ScrollTabToBottom();
    }

    public bool OnBackButton()
    {
        mainMenuController.GoBack();
        return false;
    }

    public override void Close(Action? onComplete = null)
    {
        MarkSeen();
        base.Close(onComplete);
    }

    /// <summary>Marks new items as seen if the game is closed while this screen is open.</summary>
    protected override void OnQuit() => MarkSeen();

    void MarkSeen()
    {
        foreach (var (tab, _, picker) in Pages)
            if (picker && opened.Contains(tab)) picker.MarkRoostersSeen();
        // Items that the player wins from now on stay marked as new until their page is opened again.
        opened.Clear();
    }

    protected override void OnTransitionOutComplete()
    {
        base.OnTransitionOutComplete();
        if (ftueTabBlur) ftueTabBlur.OnMainScreenLeft();
        if (!featureFlags.CleanUpCustomisationTabs) return;
        foreach (var (_, _, picker) in Pages)
        {
            if (!picker || !picker.Object.Active) continue;
            picker.TransitionOut();
            picker.Object.Active = false;
        }
    }
}
