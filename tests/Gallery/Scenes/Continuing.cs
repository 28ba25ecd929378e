using Kestrine.Screens.Continue;

namespace Gallery.Scenes;

/// <summary>A play was failed at its third checkpoint, and the time to go on runs out.</summary>
public sealed class Continuing : GalleryScene
{
    public override float Duration => 3;

    public override void Build()
    {
        PlayInterface play = new();
        play.AddStage();
        var screen = play.Add<RhythmGameContinueScreen>("screens/results/rhythm_game_continue_screen");
        screen.OnLoaded();
        screen.Setup(null, 2, 1);
        screen.Enter();
    }
}
