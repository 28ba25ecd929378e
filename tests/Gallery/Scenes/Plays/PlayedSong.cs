using Kestrine.Screens.Shell;

namespace Gallery.Scenes.Plays;

/// <summary>The real game, in which a bot plays a song from its intro on.</summary>
public class PlayedSong : GalleryScene
{
    protected Bot Bot = null!;

    public override float Duration => 16;

    public override void Build()
    {
        GameStart.PlaySong("glass_tides");
        var isThere = false;
        AppContext.Instance.Container.Resolve<EventBus>()!.AddListener<GameControllerStateChangedEvent>(_ => isThere = true);
        Await(() => isThere);
        Bot = new(DiSceneContext.Current!.Container);
    }

    public override void Update(float time) => Bot.Play();
}

/// <summary>The moment in which the intro ends and the song begins, in small steps.</summary>
public sealed class SongBegins : PlayedSong
{
    public override float Duration => 0.8f;

    public override void Build()
    {
        base.Build();
        Await(() =>
        {
            Bot.Play();
            return Bot.Controller.CurrentState is not (GameControllerState.TutorialPopups or GameControllerState.SongIntro);
        });
    }
}
