namespace Kestrine.Play.Hud;

/// <summary>A step of an animation that fades in the intro's notes, lets them flash, or allows the song to begin.</summary>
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
