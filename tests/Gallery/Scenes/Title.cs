/*
 * Runs the loading screen's entry coroutine while Update raises the progress evenly: it is at half
 * after two seconds, full after four, and stays full for the last one.
 */
using Kestrine.Game.UI.Loading;

namespace Gallery.Scenes;

/// <summary>The first screen, while the game loads.</summary>
public sealed class Title : GalleryScene
{
    LoadingScreen screen = null!;

    public override float Duration => 5;

    public override void Build()
    {
        screen = CanvasFixture.Start().Add("screens/shell/loading_screen_title").Get<LoadingScreen>()!;
        Routine.Start(screen.EnterCoroutine());
    }

    public override void Update(float time) => screen.SetProgress(Math.Min(time / 4, 1));
}
