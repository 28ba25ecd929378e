namespace Kestrine.Play.Hud;

public enum IntroInteractionSpecifier { ALL, LEFT, RIGHT }

/// <summary>The two notes that are held to begin a song; the intro's animation brings them in.</summary>
public interface IIntroNotes
{
    void SetIntroInteractionAlpha(float value);
    void SetIntroInteractionFlash(IntroInteractionSpecifier which, float value);
    /// <summary>From now on the song begins when both notes are held.</summary>
    void AllowGameStart();
}
