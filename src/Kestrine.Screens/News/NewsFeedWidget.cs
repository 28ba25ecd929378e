using Kestrine.Game.News;
using Kestrine.Game.UI.Images;
using Kestrine.Screens.Home;

namespace Kestrine.Screens.News;

/// <summary>Shows a story on the home screen, if the configuration chooses a story for this place.</summary>
public sealed class NewsFeedWidget : AbstractPlaySongScreenAddon
{
    [Inject] readonly LiveopsNewsController newsController = null!;
    [Inject] readonly NewsDialogs newsDialogs = null!;

    [Authored] SceneObject visuals = null!;
    [Authored] UIButton? newsFeedWidgetButton = null;
    [Authored] StreamableImageUI? newsFeedWidgetImage = null;
    [Authored] TamberText? newsFeedWidgetText = null;

    INewsFeedStoryInfo? newsFeedStory;

    [Inject]
    void PostInjectInitialise(Signal<NewsContentChanged> newsContentChanged)
    {
        newsFeedWidgetButton.TryAddListener(NewsFeedWidgetPressed);
        newsContentChanged.Add(_ => Refresh(), this);
        visuals.Active = false;
    }

    public override void OnTransitionInComplete() => Refresh();

    public void NewsFeedWidgetPressed()
    {
        if (newsFeedStory != null) newsDialogs.Open(newsFeedStory);
    }

    public void Refresh()
    {
        newsFeedStory = newsController.ShouldShowNewsFeedHudWidget ? newsController.GetNewsFeedForPlaySongScreenWidget() : null;
        visuals.Active = newsFeedStory != null;
        if (newsFeedStory?.Story is not { } story || newsController.GetHudElementsForNewsStoryId(story.id) is not { } look) return;
        if (newsFeedWidgetImage) newsFeedWidgetImage.Load(look.Image ?? newsFeedStory.FeedImage);
        UIUtils.TrySetLoc(newsFeedWidgetText, look.Title);
    }
}
