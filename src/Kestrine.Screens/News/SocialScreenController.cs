using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.News;
using Kestrine.Game.Social;
using Kestrine.Screens.Accounts;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.News;

/// <summary>The tab of what goes on around the player, and the way from a friend's score into its song.</summary>
public sealed class SocialScreenController(
    LiveopsNewsController newsController, FeatureFlags featureFlags, PlaySongScreenController playSongScreenController,
    UserSocialFeedData feedData, IMorvicClient morvicClient, Signal<SocialFeedDisplayListChanged> feedChanged) : ScreenTab<SocialScreen>
{
    [Inject] readonly MainMenuController mainMenuController = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly GameConfig gameConfig = null!;

    SocialScreen.TabState? switchToTab;

    public override MainMenuModel.Tab Tab => MainMenuModel.Tab.Social;
    public override MainMenuState State => MainMenuState.Social;
    public override bool IsAvailable => featureFlags.FriendListEnabled || newsController.ActiveNewsFeedStories.Count > 0;
    protected override bool ShowsCurrencies => false;
    protected override string LogChannel => "SocialFlow";
    /// <summary>Whether badges may: a new player has enough to look at.</summary>
    public bool CallsPlayer => requirements.IsRequirementsMet(gameConfig.FtueConfig.socialUnlockedRequirement);

    /// <summary>On that page, also when the tab is open already.</summary>
    public void Open(SocialScreen.TabState page)
    {
        ChoosePage(page);
        mainMenuController.Open(Tab);
    }

    /// <summary>Shown when the tab opens, or at once when it is open.</summary>
    public void ChoosePage(SocialScreen.TabState page)
    {
        switchToTab = page;
        if (Active && Screen) OnEnter(Screen);
    }

    protected override void OnEnter(SocialScreen screen)
    {
        if (switchToTab is { } page) screen.SelectState(page);
        switchToTab = null;
        SyncFacebookButton.UpdateAllOn(screen);
    }

    /// <summary>Its badges count anew.</summary>
    protected override void OnLeave() => feedChanged.Dispatch(default);

    /// <summary>The player's answer to a score that a friend is proud of. They may try as often as they like, which no event allows.</summary>
    public void ToGame(FriendBragTO brag)
    {
        playSongScreenController.SetSong(brag.beatmap, SongSelectSourceType.BragRevenge, playAudio: true);
        playSongScreenController.TryPlaySong(
            setup => (setup.FriendBrag, setup.AssociatedLiveOpsEvent, setup.PreferExitToPlaySongScreen) = (brag, null, false));
    }

    public void HideBrag(FriendBragTO brag)
    {
        morvicClient.Execute(new HideBrag_MorvicAudit(brag.Root) { bragId = brag.id });
        feedData.SocialFeedToDisplay.RemoveAll(shown => shown is Nudge_NotificationHandle nudge && nudge.Notification.id == brag.id);
        feedChanged.Dispatch(default);
    }
}

/// <summary>Stories that the player hasn't read.</summary>
public sealed class NewsBadge(LiveopsNewsController newsController, SocialScreenController socialScreenController) : IMenuTabBadge
{
    public MainMenuModel.Tab Tab => MainMenuModel.Tab.Social;
    public int Count => socialScreenController.CallsPlayer ? newsController.NewStoryCount : 0;
}

/// <summary>What is too good to wait in its tab.</summary>
public sealed class NewsPopup(LiveopsNewsController newsController, NewsDialogs newsDialogs) : IHomePopup
{
    public HomePopupOrder Order => HomePopupOrder.News;

    public IEnumerator? TryShow() => newsController.GetNewsFeedToPopup() is { } story ? Show(story) : null;

    IEnumerator Show(INewsFeedStoryInfo story)
    {
        yield return newsDialogs.Show(story);
        // One that can't be shown would come for ever.
        if (story.IsNew) newsController.SetNewsFeedStorySeen(story);
    }
}
