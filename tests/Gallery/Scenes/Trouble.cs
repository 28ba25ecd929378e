using System.Collections;
using Kestrine.Screens.Home;
using Kestrine.Screens.Shell;

namespace Gallery.Scenes;

/// <summary>Something fails in the menus: the player is told, and a new session begins.</summary>
public sealed class Trouble : GalleryScene
{
    public override float Duration => 4;

    public override void Build()
    {
        new VantorPlayerPrefsStorage().SetInt("privacyNoticeAccepted", 1);
        GameStart.Open();
        while (SceneObject.FindAll<PlaySongScreen>() is not [var home, ..] || !home.CanClose()) Engine.Frame();
        Routine.Start(Fail());
    }

    static IEnumerator Fail()
    {
        yield return null;
        throw new InvalidOperationException("This is only a test.");
    }
}
