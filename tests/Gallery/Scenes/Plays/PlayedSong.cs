using Gallery.Play;
using Kestrine.Screens.Shell;

namespace Gallery.Scenes.Plays;

/// <summary>The game itself with somebody who plays a song, from its intro on.</summary>
public sealed class PlayedSong : GalleryScene
{
    Bot _bot = null!;

    public override float Duration => 16;

    public override void Build()
    {
        GameStart.PlaySong("glass_tides");
        var isThere = false;
        AppContext.Instance.Container.Resolve<EventBus>()!.AddListener<GameControllerStateChangedEvent>(_ => isThere = true);
        Await(() => isThere);
        _bot = new(DiSceneContext.Current!.Container);
    }

    public override void Update(float time) => _bot.Play();
}
