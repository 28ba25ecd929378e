using System.Collections;
using Kestrine.Game.News;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.News;

/// <summary>All stories, the most important on top and large.</summary>
public sealed class SocialScreen : UIAnimationScreen, IBackButtonHandler
{
    [Inject] readonly LiveopsNewsController newsController = null!;
    [Inject] readonly MainMenuController mainMenuController = null!;

    [Authored] ScrollView scrollRect = null!;
    [Authored] SceneObject stories = null!;
    [Authored] Template firstPrefab = null!, elementPrefab = null!;

    public override string AnalayticsTrackingName => "SocialScreen";

    [Inject]
    void Listen(Signal<NewsContentChanged> newsChanged) => newsChanged.Add(_ =>
    {
        if (State == ScreenState.Active) ShowStories();
    }, this);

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
