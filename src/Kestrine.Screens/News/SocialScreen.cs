using System.Collections;
using Kestrine.Game.News;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.News;

/// <summary>What goes on around the player: friends, where there are people, and all stories, the most important on top and large.</summary>
public sealed class SocialScreen : UIAnimationScreen, IBackButtonHandler
{
    [Inject] readonly LiveopsNewsController newsController = null!;
    [Inject] readonly MainMenuController mainMenuController = null!;

    [Inject] readonly FeatureFlags featureFlags = null!;

    [Authored] ScrollView scrollRect = null!;
    [Authored] SceneObject stories = null!;
    [Authored] Template firstPrefab = null!, elementPrefab = null!;

    [Authored] UIToggle friendsToggle = null!, newsToggle = null!;
    [Authored] ToggleGroup tabs = null!;
    [Authored] SceneObject friendsPage = null!, newsPage = null!, title = null!;

    public override string AnalayticsTrackingName => "SocialScreen";

    [Inject]
    void Listen(Signal<NewsContentChanged> newsChanged)
    {
        newsChanged.Add(_ =>
        {
            if (State == ScreenState.Active) ShowStories();
        }, this);
        // Alone, the stories need no tab.
        tabs.Object.Active = featureFlags.FriendListEnabled;
        title.Active = !featureFlags.FriendListEnabled;
        newsToggle.IsOn = !featureFlags.FriendListEnabled;
        friendsToggle.IsOn = featureFlags.FriendListEnabled;
        foreach (var toggle in new[] { friendsToggle, newsToggle })
        {
            toggle.SetGroup(tabs);
            toggle.AddToggleChangedEvent(_ => ShowPage());
        }
        ShowPage();
    }

    void ShowPage() => (friendsPage.Active, newsPage.Active) = (friendsToggle.IsOn, !friendsToggle.IsOn);

    protected override IEnumerator TransitionIn()
    {
        ShowStories();
        return base.TransitionIn();
    }

    void ShowStories()
    {
        foreach (var card in stories.Children.ToList()) card.Destroy();
        var prefab = firstPrefab;
        foreach (var story in newsController.ActiveNewsFeedStories)
        {
            vantorFactory.InstantiateFromPrefab<LiveOpsNewsFeedElement>(prefab.Original, stories)!.Setup(story, OpenNewsFeedDialog);
            prefab = elementPrefab;
        }
        scrollRect.NormalizedPosition = Vector2.UnitY;
    }

    void OpenNewsFeedDialog(LiveOpsNewsFeedElement element) => screenManager!.RequestDialog<LiveopsNewsFeedDialog>(dialog =>
    {
        dialog.Setup(element.Story);
        element.RefreshIsNew();
    });

    public bool OnBackButton()
    {
        mainMenuController.Open(MainMenuModel.Tab.Main);
        return false;
    }
}
