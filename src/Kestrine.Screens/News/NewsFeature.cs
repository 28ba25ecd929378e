using Kestrine.Screens.Menu;
using Kestrine.Screens.News;

[assembly: Feature<NewsFeature>]

namespace Kestrine.Screens.News;

/// <summary>News stories about the game. The configuration defines which players see a story.</summary>
public sealed class NewsFeature : Feature
{
    public override void BindFrontend(DiVantorContainer container)
    {
        container.Bind<NewsDialogs>();
        container.Bind<SocialScreenController>().AndCollection<IMenuTab>();
        container.BindCollection<IMenuTabBadge>().From<NewsBadge>();
        container.BindCollection<IHomePopup>().From<NewsPopup>();
    }

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates)
    {
        screens.Add<SocialScreen>(templates.SocialScreen, ScreenLayer.Top, 0);
        screens.AddDialog<LiveopsNewsFeedDialog>("screens/news/story_dialog");
    }
}
