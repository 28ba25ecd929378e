using Kestrine.Game.UI.Loading;

namespace Gallery.Scenes;

/// <summary>What covers the switch into a song.</summary>
public sealed class Loading : GalleryScene
{
    LoadingScreen _screen = null!;

    public override void Build()
    {
        _screen = GameInterface.Start().Add("loading/default").Get<LoadingScreen>()!;
        Routine.Start(_screen.EnterCoroutine());
    }

    public override void Update(float time) => _screen.SetProgress(Math.Min(time / 2, 1));
}
