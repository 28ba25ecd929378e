namespace Kestrine.Play.Hud;

public enum IntroInteractionSpecifier { ALL, LEFT, RIGHT }

/// <summary>The two notes that the player holds to begin a song. The intro's animation shows them.</summary>
public interface IIntroNotes
{
    void SetIntroInteractionAlpha(float value);
    void SetIntroInteractionFlash(IntroInteractionSpecifier which, float value);
    /// <summary>Lets the song begin as soon as the player holds the intro notes.</summary>
    void AllowGameStart();
}
