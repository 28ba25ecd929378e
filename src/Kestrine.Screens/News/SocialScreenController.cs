using System.Collections;
using Kestrine.Game.News;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.News;

/// <summary>The tab of what goes on around the player.</summary>
public sealed class SocialScreenController(LiveopsNewsController newsController, FeatureFlags featureFlags) : ScreenTab<SocialScreen>
{
    public override MainMenuModel.Tab Tab => MainMenuModel.Tab.Social;
    public override MainMenuState State => MainMenuState.Social;
    public override bool IsAvailable => featureFlags.FriendListEnabled || newsController.ActiveNewsFeedStories.Count > 0;
    protected override bool ShowsCurrencies => false;
}

/// <summary>Stories that the player hasn't read. A new player isn't called to them.</summary>
public sealed class NewsBadge(LiveopsNewsController newsController, Requirements requirements, GameConfig gameConfig) : IMenuTabBadge
{
    public MainMenuModel.Tab Tab => MainMenuModel.Tab.Social;
    public int Count =>
        requirements.IsRequirementsMet(gameConfig.FtueConfig.socialUnlockedRequirement) ? newsController.NewStoryCount : 0;
}

/// <summary>What is too good to wait in its tab.</summary>
public sealed class NewsPopup(LiveopsNewsController newsController, ScreenManager screenManager) : IHomePopup
{
    public HomePopupOrder Order => HomePopupOrder.News;

    public IEnumerator? TryShow() => newsController.GetNewsFeedToPopup() is { } story ? Show(story) : null;

    IEnumerator Show(INewsFeedStoryInfo story)
    {
        yield return screenManager.ShowDialog<LiveopsNewsFeedDialog>(dialog => dialog.Setup(story));
        // One that can't be shown would come for ever.
        if (story.IsNew) newsController.SetNewsFeedStorySeen(story);
    }
}
