using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.News;
using Kestrine.Game.Social;
using Kestrine.Screens.Accounts;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.News;

/// <summary>The social tab. Also starts the song in which a friend has challenged the player.</summary>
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
    /// <summary>Whether badges draw the player's attention to this tab. Not for new players, who have enough to look at.</summary>
    public bool CallsPlayer => requirements.IsRequirementsMet(gameConfig.FtueConfig.socialUnlockedRequirement);

    /// <summary>Opens the tab on a page, also when the tab is open already.</summary>
    public void Open(SocialScreen.TabState page)
    {
        ChoosePage(page);
        mainMenuController.Open(Tab);
    }

    /// <summary>Chooses the page that is shown when the tab opens, or at once if it is open.</summary>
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

    /// <summary>Updates the tab's badges.</summary>
    protected override void OnLeave() => feedChanged.Dispatch(default);

    /// <summary>
    /// Starts the song of a friend's score, so that the player can try to beat it. The play doesn't belong to an event, since the player
    /// may try as often as they like.
    /// </summary>
    public void ToGame(FriendBragTO brag)
    {
        playSongScreenController.SetSong(brag.beatmap, SongSelectSourceType.BragRevenge, playAudio: true);
        playSongScreenController.TryPlaySong(setup =>
        {
            setup.FriendBrag = brag;
            setup.AssociatedLiveOpsEvent = null;
            setup.PreferExitToPlaySongScreen = false;
        });
    }

    public void HideBrag(FriendBragTO brag)
    {
        morvicClient.Execute(new HideBrag_MorvicAudit(brag.Root) { bragId = brag.id });
        feedData.SocialFeedToDisplay.RemoveAll(shown => shown is Nudge_NotificationHandle nudge && nudge.Notification.id == brag.id);
        feedChanged.Dispatch(default);
    }
}

/// <summary>Counts the stories that the player hasn't read.</summary>
public sealed class NewsBadge(LiveopsNewsController newsController, SocialScreenController socialScreenController) : IMenuTabBadge
{
    public MainMenuModel.Tab Tab => MainMenuModel.Tab.Social;
    public int Count => socialScreenController.CallsPlayer ? newsController.NewStoryCount : 0;
}

/// <summary>A popup at home with a story that is too important to wait in its tab.</summary>
public sealed class NewsPopup(LiveopsNewsController newsController, NewsDialogs newsDialogs) : IHomePopup
{
    public HomePopupOrder Order => HomePopupOrder.News;

    public IEnumerator? TryShow() => newsController.GetNewsFeedToPopup() is { } story ? Show(story) : null;

    IEnumerator Show(INewsFeedStoryInfo story)
    {
        yield return newsDialogs.Show(story);
        // Also marks a story that couldn't be shown. Otherwise the game would try to show it again and again.
        if (story.IsNew) newsController.SetNewsFeedStorySeen(story);
    }
}
