namespace Kestrine.Play.Hud;

/// <summary>Lets an animation fade in or flash the notes of the intro, and open the way into the song.</summary>
public sealed class GameControllerAnimAction : UIAnimCustomActionComponent
{
    [Inject(Optional = true)] readonly IIntroNotes? notes = null;

    [Authored] IntroInteractionSpecifier IntroTileSpecifier = IntroInteractionSpecifier.ALL;
    [Authored] bool IntroTileAlpha = false, IntroTileFlash = false, AllowGameStart = false;

    public override void ResetToCache() { }
    public override void PrepareState() { }

    public override void PerformAction(float easedValue)
    {
        if (IntroTileAlpha) notes?.SetIntroInteractionAlpha(easedValue);
        if (IntroTileFlash) notes?.SetIntroInteractionFlash(IntroTileSpecifier, easedValue);
        if (AllowGameStart) notes?.AllowGameStart();
    }
}
