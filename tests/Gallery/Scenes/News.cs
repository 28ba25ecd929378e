/*
 * Shows the news in three scenes: the news page with a story opened from it, a story with added
 * pictures, and the home screen with a news widget. The page scenes build the home screen, wait
 * for it to settle, and then start the menu flow for the social tab. Update then taps the first
 * story once. The picture scene changes that story's content after the page is built but before
 * the tap, while the widget scene only changes the game's configuration in Prepare.
 */
using Kestrine.Game.News;
using Kestrine.Game.Start;
using Kestrine.Screens.Menu;
using Kestrine.Screens.News;

namespace Gallery.Scenes;

/// <summary>The news page, and then one of its stories.</summary>
public class News : Home
{
    int shown;

    public override float Duration => 2;

    public override void Build()
    {
        base.Build();
        // Indexing fails if there is no PlaySongScreen, so the base Build must already have
        // created one. The wait below uses a list pattern instead, because the social screen may
        // take some frames to appear.
        Await(() => SceneObject.FindAll<Kestrine.Screens.Home.PlaySongScreen>()[0].CanClose());
        var frontend = SessionContext.Current!.Container.Resolve<ContextHolder>()!.FrontendContext!.Container;
        frontend.Resolve<ICoroutineRunner>()!.StartCoroutine(frontend.Resolve<MainMenuController>()!.StartFlow(MainMenuModel.Tab.Social));
        Await(() => SceneObject.FindAll<SocialScreen>() is [var screen, ..] && screen.CanClose());
    }

    public override void Update(float time)
    {
        // The counter rises only once a second has passed, since the first test ends the condition
        // early. The first call after that sees 0 and taps, and later calls return.
        if (time < 1 || shown++ > 0) return;
        SceneObject.FindAll<LiveOpsNewsFeedElement>()[0].GetInChildren<UIButton>()!.OnTapped();
    }
}

/// <summary>All news stories. The first one has two pictures of different shapes, which are loaded while it is read.</summary>
public sealed class NewsPictures : News
{
    protected override void Prepare(DiContainer session)
    {
        foreach (var story in Config.NewsFeed.NewsFeedStories.OfType<ContentStory>()) story.requirements = [];
    }

    public override void Build()
    {
        base.Build();
        var story = (ContentStory)SessionContext.Current!.Container.Resolve<LiveopsNewsController>()!.ActiveNewsFeedStories[0].Story!;
        StreamableImage whole = new() { id = "journey/theatre" };
        // The rectangle takes a strip of the picture at its full width of 1000, 300 high and
        // starting at 200 of its 720.
        StreamableImage part = new()
        {
            id = "journey/rooftop", width = 1000, height = 720, rect = new() { y = 200, width = 1000, height = 300 },
        };
        // Puts the whole picture before the story's existing content and the strip after it.
        story.bodyContent =
        [
            new StreamableImageNewsFeedStoryContent { image = whole }, .. story.bodyContent,
            new StreamableImageNewsFeedStoryContent { image = part },
        ];
    }
}

/// <summary>The home screen with a widget for an important news story.</summary>
public sealed class HomeStory : Home
{
    protected override void Prepare(DiContainer session)
    {
        var game = Config.GameConfig;
        game.FeatureFlags.NewsFeedHudWidgetEnabled = game.FeatureFlagGroups.First(static group => group.id == "on");
        game.NewsFeedConfig.NewsFeedsToShowOnHUD =
        [
            new(game.Root) { NewsFeedId = Config.NewsFeed.NewsFeedStories[0].id, Title = Lang.Config.GetTranslationById("news-welcome") },
        ];
    }
}
