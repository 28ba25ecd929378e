using Kestrine.Screens.Menu;
using Kestrine.Screens.News;

[assembly: Feature<NewsFeature>]

namespace Kestrine.Screens.News;

/// <summary>Stories about the game: for each who comes far enough, when it concerns them.</summary>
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
