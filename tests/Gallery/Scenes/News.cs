using Kestrine.Game.News;
using Kestrine.Game.Start;
using Kestrine.Rules.Rewards;
using Kestrine.Screens.Menu;
using Kestrine.Screens.News;

namespace Gallery.Scenes;

/// <summary>Stories for somebody who plays on the rooftop, and one of them.</summary>
public class News : Home
{
    int shown;

    public override float Duration => 2;

    public override void Build()
    {
        base.Build();
        Await(() => SceneObject.FindAll<Kestrine.Screens.Home.PlaySongScreen>()[0].CanClose());
        var frontend = SessionContext.Current!.Container.Resolve<ContextHolder>()!.FrontendContext!.Container;
        frontend.Resolve<ICoroutineRunner>()!.StartCoroutine(frontend.Resolve<MainMenuController>()!.StartFlow(MainMenuModel.Tab.Social));
        Await(() => SceneObject.FindAll<SocialScreen>() is [var screen, ..] && screen.CanClose());
    }

    public override void Update(float time)
    {
        if (time < 1 || shown++ > 0) return;
        SceneObject.FindAll<LiveOpsNewsFeedElement>()[0].GetInChildren<UIButton>()!.OnTapped();
    }
}
